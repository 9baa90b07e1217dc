// The parameters that the host itself defines.
#pragma once

#include "host/document/model/ParameterGroups.h"

// The id of a parameter must never change, because extensions are compiled with it.
// X(constant, id, name, type, unit, group)
#define BUILT_IN_PARAMETERS(X)                                                                           \
    X(ALL_MODEL_INSTANCE_COMMENTS, -1000001, "Comments", Text, Number, PG_IDENTITY_DATA)                 \
    X(ALL_MODEL_TYPE_COMMENTS, -1000002, "Type Comments", Text, Number, PG_IDENTITY_DATA)                \
    X(DOOR_OPERATION_TYPE, -1000003, "Operation", Text, Number, PG_IFC)                                  \
    X(FAMILY_BASE_LEVEL_OFFSET_PARAM, -1000004, "Base Offset", Value, Length, PG_CONSTRAINTS)            \
    X(FAMILY_HEIGHT_PARAM, -1000005, "Height", Value, Length, PG_GEOMETRY)                               \
    X(FAMILY_TOP_LEVEL_OFFSET_PARAM, -1000006, "Top Offset", Value, Length, PG_CONSTRAINTS)              \
    X(FAMILY_WIDTH_PARAM, -1000007, "Width", Value, Length, PG_GEOMETRY)                                 \
    X(FIRE_RATING, -1001206, "Fire Rating", Text, Number, PG_IDENTITY_DATA)                              \
    X(FLOOR_HEIGHTABOVELEVEL_PARAM, -1000008, "Height Offset From Level", Value, Length, PG_CONSTRAINTS) \
    X(HOST_AREA_COMPUTED, -1000009, "Area", Value, Area, PG_GEOMETRY)                                    \
    X(HOST_VOLUME_COMPUTED, -1000010, "Volume", Value, Volume, PG_GEOMETRY)                              \
    X(IFC_BUILDING_GUID, -1000011, "IfcBuilding GUID", Text, Number, PG_IFC)                             \
    X(IFC_GUID, -1000012, "IfcGUID", Text, Number, PG_IFC)                                               \
    X(IFC_PROJECT_GUID, -1000013, "IfcProject GUID", Text, Number, PG_IFC)                               \
    X(IFC_SITE_GUID, -1000014, "IfcSite GUID", Text, Number, PG_IFC)                                     \
    X(IFC_TYPE_GUID, -1000015, "Type IfcGUID", Text, Number, PG_IFC)                                     \
    X(LINE_COLOR, -1000016, "Color", Integer, Number, PG_GRAPHICS)                                       \
    X(LINE_PEN, -1000017, "Line Weight", Integer, Number, PG_GRAPHICS)                                   \
    X(MATERIAL_ID_PARAM, -1000018, "Material", Material, Number, PG_MATERIALS)                           \
    X(PROFILE_ANGLE, -1000019, "Angle", Value, Angle, PG_CONSTRAINTS)                                    \
    X(PROFILE_FAM_TYPE_PLUS_NONE, -1000020, "Profile", FamilyType, Number, PG_CONSTRAINTS)               \
    X(PROFILE_FLIPPED_HOR, -1000021, "Profile Is Flipped", YesNo, Number, PG_CONSTRAINTS)                \
    X(PROFILE_OFFSET_X, -1000022, "Horizontal Profile Offset", Value, Length, PG_CONSTRAINTS)            \
    X(PROFILE_OFFSET_Y, -1000023, "Vertical Profile Offset", Value, Length, PG_CONSTRAINTS)              \
    X(PROJECT_ADDRESS, -1000024, "Project Address", Text, Number, PG_IDENTITY_DATA)                      \
    X(PROJECT_POSTAL_CODE, -1000025, "Postal Code", Text, Number, PG_IDENTITY_DATA)                      \
    X(RAMP_ATTR_SHAPE, -1000026, "Shape", Integer, Number, PG_GEOMETRY)                                  \
    X(RAMP_ATTR_THICKNESS, -1000027, "Thickness", Value, Length, PG_GEOMETRY)                            \
    X(ROOF_LEVEL_OFFSET_PARAM, -1000028, "Base Offset From Level", Value, Length, PG_CONSTRAINTS)        \
    X(ROOM_FINISH_CEILING, -1000029, "Ceiling Finish", Text, Number, PG_IDENTITY_DATA)                   \
    X(ROOM_FINISH_FLOOR, -1000030, "Floor Finish", Text, Number, PG_IDENTITY_DATA)                       \
    X(ROOM_FINISH_WALL, -1000031, "Wall Finish", Text, Number, PG_IDENTITY_DATA)                         \
    X(ROOM_NAME, -1000032, "Name", Text, Number, PG_IDENTITY_DATA)                                       \
    X(ROOM_NUMBER, -1000033, "Number", Text, Number, PG_IDENTITY_DATA)                                   \
    X(ROOM_PERIMETER, -1000034, "Perimeter", Value, Length, PG_GEOMETRY)                                 \
    X(ROOM_VOLUME, -1000035, "Room Volume", Value, Volume, PG_GEOMETRY)                                  \
    X(STRUCTURAL_MATERIAL_PARAM, -1000036, "Structural Material", Material, Number, PG_MATERIALS)        \
    X(STRUCT_CONNECTION_COLUMN_BASE, -1000037, "Base Connection", FamilyType, Number, PG_STRUCTURAL)     \
    X(STRUCT_CONNECTION_COLUMN_TOP, -1000038, "Top Connection", FamilyType, Number, PG_STRUCTURAL)       \
    X(TEXT_FONT, -1000039, "Text Font", Text, Number, PG_TEXT)                                           \
    X(TEXT_SIZE, -1000040, "Text Size", Value, Length, PG_TEXT)                                          \
    X(WINDOW_OPERATION_TYPE, -1000041, "Window Operation", Text, Number, PG_IFC)                         \
    X(PROJECT_NAME, -1000042, "Project Name", Text, Number, PG_IDENTITY_DATA)                            \
    X(PROJECT_BUILDING_NAME, -1000043, "Building Name", Text, Number, PG_IDENTITY_DATA)                  \
    X(PROJECT_SITE_NAME, -1000044, "Site Name", Text, Number, PG_IDENTITY_DATA)                          \
    X(CONSTRUCTION_TYPE, -1000045, "Construction", Text, Number, PG_IFC)                                 \
    X(WALL_IS_BEARING, -1000046, "Structural", YesNo, Number, PG_STRUCTURAL)                             \
    X(WALL_IS_ATTACHED_AT_TOP, -1000047, "Top Is Attached", YesNo, Number, PG_CONSTRAINTS)               \
    X(WALL_TYPE_IS_EXTERIOR, -1000048, "Exterior", YesNo, Number, PG_IDENTITY_DATA)                      \
    X(ELEMENT_TYPE, -1000049, "Type", FamilyType, Number, PG_IDENTITY_DATA)                              \
    X(ELEMENT_FAMILY_AND_TYPE, -1000050, "Family and Type", FamilyType, Number, PG_IDENTITY_DATA)        \
    X(REBAR_BAR_DIAMETER, -1000051, "Bar Diameter", Value, Length, PG_GEOMETRY)

#define X(constant, id, ...) inline constexpr ElementId constant{id};
BUILT_IN_PARAMETERS(X)
#undef X
