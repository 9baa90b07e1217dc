// Functions that build the contents of a family, for callers outside the module.
//
//   ElementId pane, width;
//   if (Err err = document.setOwnerFamilyId(window.getId())) return err;    // the family that is being edited
//   if (Err err = KIVDataAPI::createExtrusion(&document, plane, kSolid, {outline}, 0.02, &pane)) return err;
//   if (Err err = KIVDataAPI::addParameter(&document, {.name = "Width", .type = ParamType::Value}, &width)) return err;
//   return document.setOwnerFamilyId({});         // the family's symbols are ready to be placed
//
// examples/WindowFamily.cpp builds a whole window and puts it into a wall.
//
// Lengths are in feet, angles in radians. Changes belong to the caller's transaction, if there is one. Pointers for new
// ids may be null. On failure the document is unchanged, and the result is a code from host/base/Err.h.
#pragma once

#include "KIVDataRecords.h"
#include "QuorbinApi.h"
#include "host/document/model/DocumentHistory.h"
#include "host/elements/components/FamilyOperations.h"

enum class ControlIconType : int;    // host/elements/annotation/ControlIcon.h
struct FamilyTypePair;

// Values of `isVoid`: a form is a solid, or a void that is subtracted from solids.
inline constexpr bool kSolid = false, kVoid = true;

class QUORBIN_API KIVDataAPI {
public:
    static void reset() {}    // does nothing: no state is kept between calls

    // --- elements of the family: Contents.cpp ---
    static bool canPerformFamilyOperation(const Family* family, FamilyOperationType operation);
    static Err addElementToFamily(ADocument* document, ElementId element, const ZUDVisibilityParams& visibility);
    // Lets the voids cut the solids. Combinations among the elements are merged.
    static Err combineFamilyElements(ADocument* document, const Arr<ElementId>& elements, ElementId* combination);
    // Takes solids out of their combinations, so that voids no longer cut them. `combination` receives one of these
    // combinations.
    static Err uncombineFamilyElements(ADocument* document, const Arr<ElementId>& elements, ElementId* combination);

    // --- solids and voids: Solids.cpp ---
    // Extrudes outlines, for example of two door leaves, with their holes. The loops must be parallel to the sketch
    // plane. A negative depth extrudes against the plane's normal.
    static Err createExtrusion(ADocument* document, ElementId sketchPlane, bool isVoid, const Arr<CurveLoop>& loops,
                               double depth, ElementId* made);
    // Joins two loops in parallel planes with straight lines. Without connections, loops with the same number of curves
    // are joined curve by curve, and others at their nearest corners.
    static Err createBlend(ADocument* document, ElementId sketchPlane, bool isVoid, const CurveLoop& bottom,
                           const CurveLoop& top, ElementId* made, const ZUDVtxConnections& connections = {});
    static Err createRevolve(ADocument* document, ElementId sketchPlane, bool isVoid, const Arr<CurveLoop>& loops,
                             const GLine& axis, const ZUDRevolveEndParams& ends, ElementId* made);
    // Sweeps a profile along a path that is drawn on the sketch plane, or consists of existing edges and curves. The
    // profile is drawn perpendicular to the path, at `position` on the curve `pathCurveIndex`, or at the start if the
    // path isn't planar.
    static Err createSweep(ADocument* document, ElementId sketchPlane, bool isVoid, const ZUDProfileCreateData& profile,
                           const CurveLoop& path, const ZUDSegmentedSweepParameters* segmentation, ElementId* made,
                           int pathCurveIndex = 0, PositionAlongCurve position = PositionAlongCurve::Middle);
    static Err createSweep(ADocument* document, bool isVoid, const ZUDProfileCreateData& profile,
                           const Arr<GeomRef>& path, const ZUDSegmentedSweepParameters* segmentation, ElementId* made,
                           int pathCurveIndex = 0, PositionAlongCurve position = PositionAlongCurve::Middle);
    // Sweeps a profile that changes along the path from `start` to `end`.
    static Err createSweptBlend(ADocument* document, ElementId sketchPlane, bool isVoid,
                                const ZUDProfileCreateData& start, const ZUDProfileCreateData& end, const GCurve& path,
                                ElementId* made, const ZUDVtxConnections& connections = {});
    static Err createSweptBlend(ADocument* document, bool isVoid, const ZUDProfileCreateData& start,
                                const ZUDProfileCreateData& end, const GeomRef& path, ElementId* made,
                                const ZUDVtxConnections& connections = {});

    // --- types: Types.cpp ---
    // The returned type is valid until types are added or deleted.
    static Err getCurrentFamilyType(const ADocument* document, const FamilyTypePair** type, int& index);
    static Err getCurrentFamilyTypeForWrite(ADocument* document, FamilyTypePair** type, int& index);
    // Makes the type with this name the current one, and applies the given values to everything that is bound to the
    // family's parameters.
    static Err setCurrentFamilyType(ADocument* document, const FamilyTypePair& type);
    // Finds a type by its name or, if none has that name, by its index.
    static Err getFamilyType(const ADocument* document, const AString& name, int index, const FamilyTypePair** type);
    static Err getFamilyTypeForWrite(ADocument* document, const AString& name, int index, FamilyTypePair** type);
    // Adds a type, and makes it the current one. It gets the values of the type that was current before or, if it is
    // the first type, those of the family.
    static Err createNewFamilyType(ADocument* document, const AString& name, FamilyTypePair** type);
    static Err deleteCurrentFamilyType(ADocument* document);    // fails if there is no other
    static Err renameCurrentFamilyType(ADocument* document, const AString& name);

    // --- parameters: Parameters.cpp ---
    static bool isDuplicatedParameterName(const AString& name, const ADocument* document, const Family* family);
    static Err addParameter(ADocument* document, const ZUDParameterDefinition& definition, ElementId* parameter);
    // Replaces a parameter. Types and instances keep their values if the new parameter can hold them.
    static Err replaceParameter(ADocument* document, ElementId old, const ZUDParameterDefinition& definition,
                                ElementId* parameter);
    static Err replaceParameter(ADocument* document, ElementId old, const Guid& guid, const ParamStorage* value,
                                const ZUDExternalParameterDefinition& definition, ElementId* parameter);
    // Fails if the GUID is neither shared (see ExternalParameters.h) nor known to the document, or if the family
    // already has a parameter of the same name.
    static Err addExternalParameter(ADocument* document, const Guid& guid, const ParamStorage* value,
                                    const ZUDExternalParameterDefinition& definition, ElementId* parameter,
                                    bool addToFamily = true);
    // Adds a parameter to the family, and makes a parameter of one of its elements follow it, such as the
    // FAMILY_WIDTH_PARAM of a form or opening, or the MATERIAL_ID_PARAM of a solid. Use Family::bindProp to bind more
    // elements. A width grows equally on both sides, so adjacent door leaves that share it must be outlines of one
    // form, or they would overlap.
    static Err addExternallyBoundParameterToFamily(ADocument* document, const ZUDParameterDefinition& definition,
                                                   const ParamStorage& value, ElementId element,
                                                   ElementId elementParameter, ElementId* parameter);
    // Adds a project parameter for all elements of a category or, if `definition.isInstance` is false, for their types.
    static Err demoAddParameterToFamily(ADocument* document, ElementId category,
                                        const ZUDParameterDefinition& definition, ElementId* parameter);
    // Creates the classification if there is none with that name.
    static ElementId findElectricalLoadClassificationId(ADocument* document, const AString& name);

    // --- dimensions and alignments: Dimensions.cpp ---
    // `dimensionType` is a DimensionStyle.

    // Measures the distance along the direction, between references perpendicular to it. The dimension is drawn at the
    // position, in a plane with the normal.
    static Err createNewLinearDimension(ADocument* document, ElementId dimensionType, const XYZ& position,
                                        const XYZ& direction, const XYZ& normal, ElementId view,
                                        const Arr<GeomRef>& references, ElementId* made);
    // The dimension is drawn along the arc, which should be centred where the two references intersect.
    static Err createNewAngularDimension(ADocument* document, ElementId dimensionType, ElementId view, const GArc& arc,
                                         const GeomRef& first, const GeomRef& second, ElementId* made);
    static Err createNewArcLengthDimension(ADocument* document, ElementId dimensionType, ElementId view,
                                           const GArc& arc, const GeomRef& measured, const GeomRef& first,
                                           const GeomRef& second, ElementId* made);
    static Err createNewRadialDimension(ADocument* document, ElementId dimensionType, ElementId view,
                                        const XYZ& position, const GeomRef& measured, const XYZ& normal,
                                        ElementId* made);
    // The references must already be aligned. Unlike dimensions, alignments can also be created in projects, when no
    // family is being edited.
    static Err createNewAlignment(ADocument* document, ElementId view, const GeomRef& first, const GeomRef& second,
                                  ElementId* made);

    // --- openings, texts, curves and symbols: OtherElements.cpp ---
    // Adds a body to the family in `made`, or to a new one if that id is -1. Users can't edit the body.
    static Err createBRepFamily(const ZUDFamilyCreationParameters& parameters, ZUDFamilyOutput& made);
    // Cuts an opening through a wall, floor or roof of the family, along the sketch plane's normal.
    static Err createOpening(ADocument* document, ElementId host, ElementId sketchPlane, const CurveLoop& loop,
                             ElementId* made);
    static Err createNewModelText(ADocument* document, double height, const AString& text, ElementId textType,
                                  const XYZ& position, ElementId sketchPlane, int textAlign, ElementId* made);
    // A curve that is only visible in plans, such as the swing of a door.
    static Err createSymbolicCurve(ADocument* document, const GCurve& curve, ElementId viewOrSketchPlane,
                                   ElementId* made);
    // An arrow with which users flip instances.
    static Err createNewControl(ADocument* document, ElementId view, ControlIconType type, const XYZ& position,
                                ElementId* made);
    static Err createSubcategory(ADocument* document, ElementId parent, const AString& name, ElementId* made);

    // --- connectors: Connectors.cpp ---
    static Err addConnectorElemToFamily(ADocument* document, const ZUDConnectorElemParams& parameters, ElementId* made);
    // Links two connectors, and removes their previous links.
    static Err linkConnectors(ADocument* document, ElementId first, ElementId second);
};
