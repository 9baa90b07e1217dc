// The host's numbered texts, such as file extensions and default names. AString::loadString returns one.
#pragma once

#include "host/base/AString.h"

// The number of a text must never change.
// X(constant, number, text)
#define HOST_RESOURCES(X)                                  \
    X(IDS_CUT_PATTERN, 482, "Cut")                         \
    X(IDS_PROGRESS_IMPORT, 3355, "Importing")              \
    X(String_Zolvi_IFCXMLExt, 8686, ".ifcXML")             \
    X(String_Zolvi_IFCZIPExt, 8687, ".ifcZIP")             \
    X(IDS_ANNOTATION, 10427, "Annotation")                 \
    X(IDS_DEFAULT, 10544, "Default")                       \
    X(IDS_ROOM, 10660, "Room")                             \
    X(IDS_STRUCTURAL_FRAMING, 10830, "Structural Framing") \
    X(IDS_MATERIAL, 10888, "Material")                     \
    X(IDS_OTHER, 10918, "Other")                           \
    X(IDS_NONE_IN_BRACKETS, 11153, "(none)")               \
    X(IDS_AXIS, 13332, "Axis")                             \
    X(IDS_BOUNDARY, 13333, "Boundary")                     \
    X(IDS_DOORS, 32772, "Door")                            \
    X(IDS_WINDOWS, 32773, "Window")                        \
    X(IDS_COLUMNS, 32918, "Column")                        \
    X(IDS_GENERIC_MODEL, 38537, "Generic Models")          \
    X(IDS_DEFAULT_FAM_TYPE_NAME, 38741, "Standard")        \
    X(IDS_FIRST_LEVEL_NAME_NEW, 39043, "Level 1")          \
    X(IDS_OPENING, 39426, "Opening")                       \
    X(IDS_IFC_OPENING_ELEMENTS, 39427, "Openings")         \
    X(IDS_STRUCTURAL_COLUMNS, 39970, "Structural Column")  \
    X(IDS_MATERIAL_SET_CUSTOM, 46296, "By Category")

enum ResourceId : int {
#define X(constant, number, text) constant = number,
    HOST_RESOURCES(X)
#undef X
};

// Replaces a text. An empty text restores the original.
void setResourceText(int resourceId, const AString& text);
