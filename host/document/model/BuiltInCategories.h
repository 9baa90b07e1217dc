// The built-in categories. Subcategories that users or imports add are stored as elements of the document.
#pragma once

#include "host/base/ElementId.h"

enum class CategoryType { Model = 1, Annotation = 2, Internal = 3 };

// The id of a category must never change, because extensions are compiled with it. A new category gets the id below the
// lowest.
// X(constant, id, name, type, whether it has a style for cut elements)
#define BUILT_IN_CATEGORIES(X)                                                    \
    X(OST_AirTerminals, -2000036, "Air Terminals", Model, false)                  \
    X(OST_Areas, -2000037, "Areas", Model, false)                                 \
    X(OST_Assemblies, -2000001, "Assemblies", Model, false)                       \
    X(OST_BeamAnalytical, -2000002, "Analytical Beams", Model, false)             \
    X(OST_CableTrays, -2000038, "Cable Trays", Model, false)                      \
    X(OST_Ceilings, -2000003, "Ceilings", Model, true)                            \
    X(OST_ColumnAnalytical, -2000004, "Analytical Columns", Model, false)         \
    X(OST_Columns, -2000005, "Columns", Model, true)                              \
    X(OST_Conduits, -2000039, "Conduits", Model, false)                           \
    X(OST_Cornices, -2000006, "Wall Sweeps", Model, true)                         \
    X(OST_CurtainWallMullions, -2000007, "Curtain Wall Mullions", Model, true)    \
    X(OST_CurtainWallPanels, -2000008, "Curtain Panels", Model, true)             \
    X(OST_DetailItems, -2000040, "Detail Items", Annotation, false)               \
    X(OST_Doors, -2000009, "Doors", Model, true)                                  \
    X(OST_DuctAccessories, -2000041, "Duct Accessories", Model, false)            \
    X(OST_DuctFittings, -2000042, "Duct Fittings", Model, false)                  \
    X(OST_Ducts, -2000043, "Ducts", Model, false)                                 \
    X(OST_ElectricalEquipment, -2000044, "Electrical Equipment", Model, false)    \
    X(OST_ElectricalFixtures, -2000045, "Electrical Fixtures", Model, false)      \
    X(OST_FireAlarms, -2000046, "Fire Alarms", Model, false)                      \
    X(OST_Floors, -2000010, "Floors", Model, true)                                \
    X(OST_Furniture, -2000011, "Furniture", Model, false)                         \
    X(OST_FurnitureSystems, -2000047, "Furniture Systems", Model, false)          \
    X(OST_GenericAnnotation, -2000012, "Generic Annotations", Annotation, false)  \
    X(OST_GenericModel, -2000013, "Generic Models", Model, true)                  \
    X(OST_Grids, -2000014, "Grids", Annotation, false)                            \
    X(OST_ImportObjectStyles, -2000015, "Imports in Families", Model, false)      \
    X(OST_Levels, -2000016, "Levels", Annotation, false)                          \
    X(OST_Lighting, -2000048, "Lighting Fixtures", Model, false)                  \
    X(OST_Lines, -2000017, "Lines", Model, false)                                 \
    X(OST_Mass, -2000018, "Mass", Model, true)                                    \
    X(OST_MechanicalEquipment, -2000049, "Mechanical Equipment", Model, false)    \
    X(OST_Parts, -2000019, "Parts", Model, true)                                  \
    X(OST_PipeAccessories, -2000050, "Pipe Accessories", Model, false)            \
    X(OST_PipeFittings, -2000051, "Pipe Fittings", Model, false)                  \
    X(OST_Pipes, -2000052, "Pipes", Model, false)                                 \
    X(OST_Plumbing, -2000053, "Plumbing Fixtures", Model, false)                  \
    X(OST_ProjectInformation, -2000020, "Project Information", Internal, false)   \
    X(OST_Railings, -2000021, "Railings", Model, true)                            \
    X(OST_Ramps, -2000022, "Ramps", Model, true)                                  \
    X(OST_Reinforcement, -2000054, "Structural Reinforcement", Model, false)      \
    X(OST_Roofs, -2000023, "Roofs", Model, true)                                  \
    X(OST_Rooms, -2000024, "Rooms", Model, true)                                  \
    X(OST_RoomTags, -2000025, "Room Tags", Annotation, false)                     \
    X(OST_Site, -2000026, "Site", Model, true)                                    \
    X(OST_Sprinklers, -2000055, "Sprinklers", Model, false)                       \
    X(OST_Stairs, -2000027, "Stairs", Model, true)                                \
    X(OST_StairsOutlines, -2000028, "Stair Outlines", Model, false)               \
    X(OST_StairsRailing, -2000029, "Stair Railings", Model, true)                 \
    X(OST_StructuralColumns, -2000030, "Structural Columns", Model, true)         \
    X(OST_StructuralFoundations, -2000056, "Structural Foundations", Model, true) \
    X(OST_StructuralFraming, -2000031, "Structural Framing", Model, true)         \
    X(OST_TextNotes, -2000032, "Text Notes", Annotation, false)                   \
    X(OST_TransportEquipment, -2000057, "Lifts and Conveyors", Model, false)      \
    X(OST_Views, -2000033, "Views", Internal, false)                              \
    X(OST_Walls, -2000034, "Walls", Model, true)                                  \
    X(OST_Windows, -2000035, "Windows", Model, true)

#define X(constant, id, ...) inline constexpr ElementId constant{id};
BUILT_IN_CATEGORIES(X)
#undef X
