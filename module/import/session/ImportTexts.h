// The messages that users read after an import. Each has a number. If the host has a text with the same number, such as
// a translation, users read that instead.
//
//   warnings.addNumber(IDS_IFC_CUT_AWAY, wall.stepId());
//   warnings.add(IDS_IFC_NO_SEGMENTS, curve.stepId());
#pragma once

#include "host/base/AString.h"

// Never change a number or the order of arguments, because the host's texts depend on them. A new text gets the number
// above the highest. A Loss reports that something important is missing or unreadable, such as a product, and scripts
// can detect it. A Note reports anything else.
//
//   X(constant, number, Loss or Note, text)
#define IMPORT_TEXTS(X)                                                                                                \
    X(IDS_IFC_POLYLINE_SELFINTERSECT, 43232, Note, "Lines that cross themselves were left out:")                       \
    X(IDS_IFC_OUTLINE_UNTANGLED, 43300, Note,                                                                          \
      "Outlines that cross or touch themselves were reduced to the area they enclose:")                                \
    X(IDS_IFC_HOLE_LEFT_OUT, 43301, Loss, "Holes without a valid closed outline were ignored:")                        \
    X(IDS_IFC_HOLE_MISSING, 43302, Loss,                                                                               \
      "Elements with missing openings, because cutting these failed or took too long:")                                \
    X(IDS_IFC_POLYLINE_DEGENERATE, 43233, Note, "The line #%d has no length and was left out.")                        \
    X(IDS_IFC_CIRCLE_TOO_SMALL, 43235, Note, "The circle #%d is too small to be drawn. Its radius is %g.")             \
    X(IDS_IFC_SHORT_CURVES, 43236, Note, "The outline of #%d consists of edges that are too short.")                   \
    X(IDS_IFC_SPACE_OUTSIDE_STOREY, 43237, Note,                                                                       \
      "The space #%d belongs to no storey. It was put on the default level.")                                          \
    X(IDS_IFC_EXTRUSION_NO_LOOP, 43238, Loss, "The body #%d has no outline and was left out.")                         \
    X(IDS_IFC_EXTRUSION_FLAT, 43239, Loss, "The body #%d is extruded parallel to its own profile and was left out.")   \
    X(IDS_IFC_SKETCH_REFUSED, 43240, Loss, "The outline of the body #%d can't be drawn. The body was left out.")       \
    X(IDS_IFC_SKETCH_CROSSES, 43241, Loss, "The outline of the body #%d crosses itself. The body was left out.")       \
    X(IDS_IFC_SKETCH_OPEN, 43242, Loss, "The outline of the body #%d isn't closed. The body was left out.")            \
    X(IDS_IFC_POLYLOOP_TOOFEWPOINTS, 43243, Note, "A face with only %d points was left out: #%d.")                     \
    X(IDS_IFC_POLYLOOP_TOOFEWPOINTS_AFTER_DUPS, 43247, Note,                                                           \
      "Faces with fewer than three different points were left out:")                                                   \
    X(IDS_IFC_NO_IFCREPRESENTATION, 43249, Loss, "The file holds shapes of a kind that can't be read.")                \
    X(IDS_IFC_TEXT_ALIGNMENT, 43250, Note,                                                                             \
      "The text alignment \"%s\" isn't supported. These texts were aligned top left instead:")                         \
    X(IDS_IFC_NOT_IN_ITS_OPENING, 43251, Note,                                                                         \
      "The door or window #%d lies outside the opening that it fills in #%d.")                                         \
    X(IDS_IFC_POLYLINE_OPEN, 43252, Note,                                                                              \
      "The first point #%d and the last point #%d of the outline #%d were connected to close it.")                     \
    X(IDS_IFC_TRIMS_EQUAL, 43253, Note, "The curve #%d starts where it ends and was left out.")                        \
    X(IDS_IFC_TRIMS_FULL_TURN, 43254, Note, "The curve #%d covers more than a full turn and was shortened to one.")    \
    X(IDS_IFC_NO_SEGMENTS, 43256, Note, "The curve #%d has no segments and was left out.")                             \
    X(IDS_IFC_SEGMENTS_DEGENERATE, 43257, Note, "The curve #%d consists of segments of zero length and was left out.") \
    X(IDS_IFC_GEOM_IS_EMPTY, 43261, Note, "The shape #%d is empty.")                                                   \
    X(IDS_IFC_GEOM_IS_EMPTY_BECAUSE, 43262, Loss, "%s The reason: %s")                                                 \
    X(IDS_IFC_GEOM_IS_EMPTY_NOT_SURE, 43263, Loss, "%s Parts of it may be of a kind that can't be imported.")          \
    X(IDS_IFC_SWEEP_FAILED, 43264, Loss, "The swept body #%d can't be built and was left out.")                        \
    X(IDS_IFC_REFERENCE_NO_USAGE, 43265, Note, "The reference property #%d has no usage name and was left out.")       \
    X(IDS_IFC_SECOND_BODY, 43266, Loss, "The second body #%d of the product #%d was left out.")                        \
    X(IDS_IFC_BOOLEAN_FAILED, 43268, Loss, "%s #%d can't be combined with %s #%d.")                                    \
    X(IDS_IFC_SKETCH_SHORT_EDGE, 43269, Loss,                                                                          \
      "The outline of the body #%d has an edge that is too short. The body was left out.")                             \
    X(IDS_IFC_NO_BUILDING_ELEMENTS, 43273, Note, "The file holds no part of a building that can be imported.")         \
    X(IDS_IFC_ETC, 43274, Note, "…")                                                                                   \
    X(IDS_IFC_KIND_NOT_IMPORTED, 43275, Loss, "%s can't be imported and was left out:")                                \
    X(IDS_IFC_ENDLESS, 43276, Loss, "Left out because they refer to themselves or are nested too deeply:")             \
    X(IDS_IFC_NOT_CREATED, 43277, Loss, "Elements that couldn't be created from the data in the file:")                \
    X(IDS_IFC_MATERIAL_CHANGED, 43278, Note, "Materials of the document that were changed to match the file: %d")      \
    X(IDS_IFC_CUT_AWAY, 43279, Note, "Elements whose openings or clippings leave nothing visible:")                    \
    X(IDS_IFC_OPENING_MISSES, 43280, Note, "Openings that don't intersect their element:")                             \
    X(IDS_IFC_STYLE_CHANGED, 43285, Note,                                                                              \
      "Line styles, line patterns and pens of the document that were changed to match the file: %d")                   \
    X(IDS_IFC_STYLE_NOT_SHOWN, 43286, Note,                                                                            \
      "Colours, hatches and line styles that can't be shown as defined in the file:")                                  \
    X(IDS_IFC_OTHER_DRAWINGS, 43287, Note,                                                                             \
      "Annotations with several representations, of which only one was imported:")                                     \
    X(IDS_IFC_PROPERTY_LOST, 43288, Note, "Properties whose values can't be imported:")                                \
    X(IDS_IFC_PROPERTY_TWICE, 43304, Note,                                                                             \
      "Properties that were replaced by another one with the same name in the same set: %d")                           \
    X(IDS_IFC_POSITION_UNREADABLE, 43295, Loss,                                                                        \
      "The position of the project or its site couldn't be read, so it was placed at the origin:")                     \
    X(IDS_IFC_OTHER_SITE, 43303, Note,                                                                                 \
      "The project already has a site. Elements on the site in the file were imported, but not its own data:")         \
    X(IDS_IFC_FAR_AWAY, 43306, Note,                                                                                   \
      "The imported model lies about %.1f km from the rest of the project. They probably use different origins.")      \
    X(IDS_IFC_DATA_NOT_IMPORTED, 43305, Note, "Not imported: %s (%d)")                                                 \
    X(IDS_IFC_GROUND_POINTS, 43307, Note, "Survey points that don't form a terrain surface were left out:")            \
    X(IDS_IFC_LENGTH_UNIT_UNREADABLE, 43296, Loss, "The unit of length can't be read. Metres were assumed:")           \
    X(IDS_IFC_NO_SOLID_KERNEL, 43297, Loss,                                                                            \
      "The program solid-kernel can't be started. Without it, cuts through curved shapes are less precise or missing.")

enum ImportText : int {
#define X(constant, number, severity, text) constant = number,
    IMPORT_TEXTS(X)
#undef X
};
bool isLoss(ImportText text);

AString loadAndFormatResourceString(ImportText text);
template <class... Arguments>
AString loadAndFormatResourceString(ImportText text, const Arguments&... arguments) {
    return AString::format(loadAndFormatResourceString(text), arguments...);
}
