// Builds what is in a family, for callers outside the module.
//
//   ElementId pane, width;
//   if (Err err = document.setOwnerFamilyId(window.getId())) return err;    // the family that is being edited
//   if (Err err = KIVDataAPI::createExtrusion(&document, plane, kSolid, {outline}, 0.02, &pane)) return err;
//   if (Err err = KIVDataAPI::addParameter(&document, {.name = "Width", .type = ParamType::Value}, &width)) return err;
//   return document.setOwnerFamilyId({});         // the family's symbols are ready to be placed
//
// examples/WindowFamily.cpp builds a whole window and puts it into a wall.
//
// Lengths are in feet, angles in radians. The caller holds the transaction. Results go where their pointer points, and
// may be left out. After a failure the document is as it was, and the result says why, with a code of host/base/Err.h.
#pragma once

#include "KIVDataRecords.h"
#include "QuorbinApi.h"
#include "host/document/model/DocumentHistory.h"
#include "host/elements/components/FamilyOperations.h"

enum class ControlIconType : int;    // host/elements/annotation/ControlIcon.h
struct FamilyTypePair;

// A form of a family is a body, or takes something out of others.
inline constexpr bool kSolid = false, kVoid = true;

class QUORBIN_API KIVDataAPI {
public:
    static void reset() {}    // nothing is kept from one call to the next

    // --- what belongs to the family ---
    static bool canPerformFamilyOperation(const Family* family, FamilyOperationType operation);
    static Err addElementToFamily(ADocument* document, ElementId element, const ZUDVisibilityParams& visibility);
    // From now on the voids cut the solids. Combinations among the elements become one.
    static Err combineFamilyElements(ADocument* document, const Arr<ElementId>& elements, ElementId* combination);
    static Err uncombineFamilyElements(ADocument* document, const Arr<ElementId>& elements, ElementId* combination);

    // --- solids and voids: Solids.cpp ---
    // The loops lie along the sketch plane: outlines side by side, such as the leaves of a door, and holes in them.
    // With a negative depth it goes down from the plane.
    static Err createExtrusion(ADocument* document, ElementId sketchPlane, bool isVoid, const Arr<CurveLoop>& loops,
                               double depth, ElementId* made);
    // From one loop straight to another in a parallel plane. Without connections, the nearest corners belong together.
    static Err createBlend(ADocument* document, ElementId sketchPlane, bool isVoid, const CurveLoop& bottom,
                           const CurveLoop& top, ElementId* made, const ZUDVtxConnections& connections = {});
    static Err createRevolve(ADocument* document, ElementId sketchPlane, bool isVoid, const Arr<CurveLoop>& loops,
                             const GLine& axis, const ZUDRevolveEndParams& ends, ElementId* made);
    // The path is drawn on the sketch plane, or consists of edges and curves that are there already. The profile is
    // drawn across one of its curves.
    static Err createSweep(ADocument* document, ElementId sketchPlane, bool isVoid, const ZUDProfileCreateData& profile,
                           const CurveLoop& path, const ZUDSegmentedSweepParameters* segments, ElementId* made,
                           int profileCurve = 0, PositionAlongCurve position = PositionAlongCurve::Middle);
    static Err createSweep(ADocument* document, bool isVoid, const ZUDProfileCreateData& profile,
                           const Arr<GeomRef>& path, const ZUDSegmentedSweepParameters* segments, ElementId* made,
                           int profileCurve = 0, PositionAlongCurve position = PositionAlongCurve::Middle);
    // From a profile at the start of a curve to another one at its end.
    static Err createSweptBlend(ADocument* document, ElementId sketchPlane, bool isVoid,
                                const ZUDProfileCreateData& start, const ZUDProfileCreateData& end, const GCurve& path,
                                ElementId* made, const ZUDVtxConnections& connections = {});
    static Err createSweptBlend(ADocument* document, bool isVoid, const ZUDProfileCreateData& start,
                                const ZUDProfileCreateData& end, const GeomRef& path, ElementId* made,
                                const ZUDVtxConnections& connections = {});

    // --- types: Types.cpp ---
    // The pair holds until types are added or deleted.
    static Err getCurrentFamilyType(const ADocument* document, const FamilyTypePair** type, int& index);
    static Err getCurrentFamilyTypeForWrite(ADocument* document, FamilyTypePair** type, int& index);
    // Whatever is bound to the family's parameters takes the type's values.
    static Err setCurrentFamilyType(ADocument* document, const FamilyTypePair& type);
    // The index counts when there is no type of that name.
    static Err getFamilyType(const ADocument* document, const AString& name, int index, const FamilyTypePair** type);
    static Err getFamilyTypeForWrite(ADocument* document, const AString& name, int index, FamilyTypePair** type);
    // With the values of the current type. The new one is the current type from now on.
    static Err createNewFamilyType(ADocument* document, const AString& name, FamilyTypePair** type);
    static Err deleteCurrentFamilyType(ADocument* document);    // the last one stays
    static Err renameCurrentFamilyType(ADocument* document, const AString& name);

    // --- parameters: Parameters.cpp ---
    static bool isDuplicatedParameterName(const AString& name, const ADocument* document, const Family* family);
    static Err addParameter(ADocument* document, const ZUDParameterDefinition& definition, ElementId* parameter);
    // Each type keeps the value of the old parameter where the new one can hold it.
    static Err replaceParameter(ADocument* document, ElementId old, const ZUDParameterDefinition& definition,
                                ElementId* parameter);
    static Err replaceParameter(ADocument* document, ElementId old, const Guid& guid, const ParamStorage* value,
                                const ZUDExternalParameterDefinition& definition, ElementId* parameter);
    // What the GUID stands for must be known to the document.
    static Err addExternalParameter(ADocument* document, const Guid& guid, const ParamStorage* value,
                                    const ZUDExternalParameterDefinition& definition, ElementId* parameter,
                                    bool addToFamily = true);
    // A new parameter that an element's own follows from now on: FAMILY_WIDTH_PARAM or FAMILY_HEIGHT_PARAM of a form,
    // an opening or a line in plans, MATERIAL_ID_PARAM of a solid. Others can be bound to the same one with
    // Family::bindProp.
    // Of a width both sides move equally far, so that leaves which share one have to be outlines of one form; of a
    // height the top moves.
    static Err addExternallyBoundParameterToFamily(ADocument* document, const ZUDParameterDefinition& definition,
                                                   const ParamStorage& value, ElementId element,
                                                   ElementId elementParameter, ElementId* parameter);
    // A parameter of the project, for all elements of a category.
    static Err demoAddParameterToFamily(ADocument* document, ElementId category,
                                        const ZUDParameterDefinition& definition, ElementId* parameter);
    // Makes it when there is none of that name.
    static ElementId findElectricalLoadClassificationId(ADocument* document, const AString& name);

    // --- dimensions and alignments: Dimensions.cpp ---
    // Types are DimensionStyles, and getMeasure tells what a dimension measures: host/elements/annotation/Dimensions.h.
    // Measures along the direction, between references across it. Drawn at the position, in the plane of the normal.
    static Err createNewLinearDimension(ADocument* document, ElementId dimensionType, const XYZ& position,
                                        const XYZ& direction, const XYZ& normal, ElementId view,
                                        const Arr<GeomRef>& references, ElementId* made);
    // Drawn along the arc, whose centre is where the two references meet.
    static Err createNewAngularDimension(ADocument* document, ElementId dimensionType, ElementId view, const GArc& arc,
                                         const GeomRef& first, const GeomRef& second, ElementId* made);
    static Err createNewArcLengthDimension(ADocument* document, ElementId dimensionType, ElementId view,
                                           const GArc& arc, const GeomRef& measured, const GeomRef& first,
                                           const GeomRef& second, ElementId* made);
    static Err createNewRadialDimension(ADocument* document, ElementId dimensionType, ElementId view,
                                        const XYZ& position, const GeomRef& measured, const XYZ& normal,
                                        ElementId* made);
    // Also in a project, where no family is being edited.
    static Err createNewAlignment(ADocument* document, ElementId view, const GeomRef& first, const GeomRef& second,
                                  ElementId* made);

    // --- openings, texts, curves and symbols: Annotations.cpp ---
    // A family around a body that users can't edit.
    static Err createBRepFamily(const ZUDFamilyCreationParameters& parameters, ZUDFamilyOutput& made);
    // Cut through a wall, floor or roof of the family along the sketch plane's normal.
    static Err createOpening(ADocument* document, ElementId host, ElementId sketchPlane, const CurveLoop& loop,
                             ElementId* made);
    static Err createNewModelText(ADocument* document, double height, const AString& text, ElementId textType,
                                  const XYZ& position, ElementId sketchPlane, int alignment, ElementId* made);
    // A curve that is seen in the view alone, or in plans when it lies on a sketch plane.
    static Err createSymbolicCurve(ADocument* document, const GCurve& curve, ElementId viewOrSketchPlane,
                                   ElementId* made);
    // An arrow by which users flip instances.
    static Err createNewControl(ADocument* document, ElementId view, ControlIconType type, const XYZ& position,
                                ElementId* made);
    static Err createSubcategory(ADocument* document, ElementId parent, const AString& name, ElementId* made);

    // --- connectors: Connectors.cpp ---
    static Err addConnectorElemToFamily(ADocument* document, const ZUDConnectorElemParams& parameters, ElementId* made);
    // Former links of both end.
    static Err linkConnectors(ADocument* document, ElementId first, ElementId second);
};
