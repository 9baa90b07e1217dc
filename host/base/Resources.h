// The host's texts by number: extensions, default names and what users read. AString::loadString gives one.
#pragma once

#include "host/base/AString.h"

// A number stays with its text for good. Places for arguments are those of AString::format, in a fixed order.
// X(constant, number, text)
#define HOST_RESOURCES(X)                                                                                                                   \
    /* names */                                                                                                                             \
    X(IDS_CUT_PATTERN,                          482,   "Cut")                                                                               \
    X(IDS_PROGRESS_IMPORT,                      3355,  "Importing")                                                                         \
    X(String_Zolvi_IFCXMLExt,                   8686,  ".ifcXML")                                                                           \
    X(String_Zolvi_IFCZIPExt,                   8687,  ".ifcZIP")                                                                           \
    X(IDS_ANNOTATION,                           10427, "Annotation")                                                                        \
    X(IDS_DEFAULT,                              10544, "Default")                                                                           \
    X(IDS_ROOM,                                 10660, "Room")                                                                              \
    X(IDS_STRUCTURAL_FRAMING,                   10830, "Structural Framing")                                                                \
    X(IDS_MATERIAL,                             10888, "Material")                                                                          \
    X(IDS_OTHER,                                10918, "Other")                                                                             \
    X(IDS_NONE_IN_BRACKETS,                     11153, "(none)")                                                                            \
    X(IDS_AXIS,                                 13332, "Axis")                                                                              \
    X(IDS_BOUNDARY,                             13333, "Boundary")                                                                          \
    X(IDS_DOORS,                                32772, "Door")                                                                              \
    X(IDS_WINDOWS,                              32773, "Window")                                                                            \
    X(IDS_COLUMNS,                              32918, "Column")                                                                            \
    X(IDS_GENERIC_MODEL,                        38537, "Generic Models")                                                                    \
    X(IDS_DEFAULT_FAM_TYPE_NAME,                38741, "Standard")                                                                          \
    X(IDS_FIRST_LEVEL_NAME_NEW,                 39043, "Level 1")                                                                           \
    X(IDS_OPENING,                              39426, "Opening")                                                                           \
    X(IDS_IFC_OPENING_ELEMENTS,                 39427, "Openings")                                                                          \
    X(IDS_STRUCTURAL_COLUMNS,                   39970, "Structural Column")                                                                 \
    X(IDS_MATERIAL_SET_CUSTOM,                  46296, "By Category")                                                                       \
    /* what users are told of an import */                                                                                                  \
    X(IDS_IFC_POLYLINE_SELFINTERSECT,           43232, "Lines that cross themselves were left out:")                                        \
    X(IDS_IFC_POLYLINE_DEGENERATE,              43233, "The line #%d has no length and was left out.")                                      \
    X(IDS_IFC_CIRCLE_TOO_SMALL,                 43235, "The circle #%d is too small to be drawn. Its radius is %g.")                        \
    X(IDS_IFC_SHORT_CURVES,                     43236, "The outline of #%d consists of edges that are too short.")                          \
    X(IDS_IFC_SPACE_OUTSIDE_STOREY,             43237, "The space #%d belongs to no storey. It was put on the default level.")              \
    X(IDS_IFC_EXTRUSION_NO_LOOP,                43238, "The body #%d has no outline and was left out.")                                     \
    X(IDS_IFC_EXTRUSION_FLAT,                   43239, "The body #%d is extruded along its own outline and was left out.")                  \
    X(IDS_IFC_SKETCH_REFUSED,                   43240, "The outline of the body #%d can't be drawn. The body was left out.")                \
    X(IDS_IFC_SKETCH_CROSSES,                   43241, "The outline of the body #%d crosses itself. The body was left out.")                \
    X(IDS_IFC_SKETCH_OPEN,                      43242, "The outline of the body #%d isn't closed. The body was left out.")                  \
    X(IDS_IFC_POLYLOOP_TOOFEWPOINTS,            43243, "A face with only %d points was left out: #%d.")                                     \
    X(IDS_IFC_POLYLOOP_TOOFEWPOINTS_AFTER_DUPS, 43247, "Faces with fewer than three different points were left out:")                       \
    X(IDS_IFC_NO_IFCREPRESENTATION,             43249, "The file holds shapes of a kind that can't be read.")                               \
    X(IDS_IFC_TEXT_ALIGNMENT,                   43250, "The alignment \"%s\" isn't known. The top left corner of these texts is at their point:") \
    X(IDS_IFC_POLYLINE_OPEN,                    43252, "Outlines that lacked their last side, and got it: %d")                              \
    X(IDS_IFC_TRIMS_EQUAL,                      43253, "The curve #%d starts where it ends and was left out.")                              \
    X(IDS_IFC_TRIMS_FULL_TURN,                  43254, "The curve #%d goes round more than once. It was cut to a full turn.")               \
    X(IDS_IFC_NO_SEGMENTS,                      43256, "The curve #%d has no segments and was left out.")                                   \
    X(IDS_IFC_SEGMENTS_DEGENERATE,              43257, "The curve #%d has only segments without length and was left out.")                  \
    X(IDS_IFC_GEOM_IS_EMPTY,                    43261, "The shape #%d is empty.")                                                           \
    X(IDS_IFC_GEOM_IS_EMPTY_BECAUSE,            43262, "%s The reason: %s")                                                                 \
    X(IDS_IFC_GEOM_IS_EMPTY_NOT_SURE,           43263, "%s Parts of it may be of a kind that can't be imported.")                           \
    X(IDS_IFC_SWEEP_FAILED,                     43264, "The swept body #%d can't be built and was left out.")                               \
    X(IDS_IFC_REFERENCE_NO_USAGE,               43265, "The property #%d doesn't say what it refers to.")                                   \
    X(IDS_IFC_SECOND_BODY,                      43266, "The second body #%d of the product shape #%d was left out.")                        \
    X(IDS_IFC_BOOLEAN_FAILED,                   43268, "%s #%d can't be combined with %s #%d.")                                             \
    X(IDS_IFC_CURVE_REFUSED,                    43269, "The outline of the body #%d has an edge that is too short. The body was left out.") \
    X(IDS_IFC_NO_BUILDING_ELEMENTS,             43273, "The file holds no part of a building that can be imported.")                        \
    X(IDS_IFC_ETC,                              43274, "…")                                                                                 \
    X(IDS_IFC_KIND_NOT_IMPORTED,                43275, "%s can't be imported and was left out:")                                            \
    X(IDS_IFC_ENDLESS,                          43276, "Left out because they refer to themselves, or to each other without end:")          \
    X(IDS_IFC_NOT_CREATED,                      43277, "Couldn't be created from what the file says:")                                      \
    X(IDS_IFC_MATERIAL_CHANGED,                 43278, "Materials of the document that were changed to look as in the file: %d")            \
    X(IDS_IFC_CUT_AWAY,                         43279, "Cut away completely, so that nothing can be seen of them:")                         \
    X(IDS_IFC_OPENING_MISSES,                   43280, "Holes that miss the element that they belong to:")                                  \
    X(IDS_IFC_STYLE_CHANGED,                    43285, "Line styles, line patterns and pens of the document that were changed to look as in the file: %d") \
    X(IDS_IFC_STYLE_NOT_SHOWN,                  43286, "Colours, hatches and line styles that can't be shown as the file has them:")        \
    X(IDS_IFC_OTHER_DRAWINGS,                   43287, "Annotations that the file has drawn in several ways, of which one was taken:")

enum ResourceId : int {
#define X(constant, number, text) constant = number,
    HOST_RESOURCES(X)
#undef X
};

// Replaces a text, for translations and tests; the empty text restores the host's own.
void setResourceText(int resourceId, const AString& text);
