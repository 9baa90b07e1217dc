// Imports annotations, such as texts, lines and filled areas in plans.
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/AnnotationElementCreators.h"
#include "module/import/creation/CurveElementCreator.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/products/ProductImport.h"
#include "module/import/products/ProductImporters.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/ImportSession.h"
#include "module/import/session/ImportTexts.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/RepresentationChoice.h"
#include "module/import/shapes/RepresentationReader.h"

namespace {

// Returns only one representation, because others may show the same drawing at another scale. Warns the user if there
// are any.
IFCAnyHandle chooseDrawing(const IFCAnyHandle& annotation, ImportSession& session) {
    const IFCHandles representations = getRepresentations(annotation);
    IFCAnyHandle chosen = getAnnotationRepresentation(annotation);
    if (!chosen.hasValue() && !representations.empty()) chosen = representations.front();
    if (representations.size() > 1) session.getWarnings().addNumber(IDS_IFC_OTHER_DRAWINGS, annotation.stepId());
    return chosen;
}

// Returns the plane of the first curve that lies in only one. If there is none, as with straight lines, returns the xy
// plane of the annotation, moved to the start of the first curve.
Plane findPlane(const std::vector<CurveLoop>& curves, const Trf& placement) {
    Plane plane;
    bool notUnique = false;
    for (const CurveLoop& curve : curves)
        if (curve.getPlane(plane, &notUnique) == 0 && !notUnique) return plane;
    return {placement.x, placement.y, placement.z, curves.front().first()->getEnd(0)};
}

class AnnotationBuilder {
public:
    AnnotationBuilder(AnnotationElementCreator& annotation, ElementCreatorSet& set, ElementCreatorId level,
                      IFCPropertyMap containerProperties)
        : annotation_(annotation), set_(set), level_(level), containerProperties_(std::move(containerProperties)) {}

    template <class Creator>
    void add(std::unique_ptr<Creator> part) {
        part->setLevelCreatorId(level_);
        part->getProperties() = containerProperties_;
        annotation_.addPart(set_.addCreator(newCreatorId, std::move(part)));
    }

    void addCurves(const std::vector<CurveLoop>& curves, const Trf& placement) {
        if (curves.empty()) return;
        const Plane plane = findPlane(curves, placement);
        const bool isOnLevel = level_ != defaultLevelCreatorId && almostEqual(std::abs(plane.getNorm().z), 1) &&
                               almostEqual(plane.getOrigin().z, set_.getElevationForLevel(level_));
        const ElementCreatorId sketchPlane =
            isOnLevel ? invalidCreatorId
                      : set_.addCreator(newCreatorId, std::make_unique<SketchPlaneElementCreator>(plane));
        for (const CurveLoop& loop : curves)
            for (const GCurve& curve : loop) {
                if (curve.isTooShort()) continue;
                auto creator = std::make_unique<CurveElementCreator>(curve, CurveElementCreator::Place::PlanView);
                creator->setSketchPlaneCreatorId(sketchPlane);
                add(std::move(creator));
            }
    }

private:
    AnnotationElementCreator& annotation_;
    ElementCreatorSet& set_;
    ElementCreatorId level_;
    IFCPropertyMap containerProperties_;
};

}    // namespace

Err processIFCAnnotation(const ObjectInFile& annotation, ImportSession& session, const ProductImportOptions& options) {
    IFCImportTrfScope scope(session);
    if (Err err = processIFCObjectPlacement(getObjectPlacement(annotation), session, scope)) return err;
    IFCImportCurveFillTextData drawing;
    GGroup otherGraphics;
    const IFCAnyHandle representation = chooseDrawing(annotation, session);
    if (Err err = processIFCRepresentation(representation, session, {.group = &otherGraphics, .record = &drawing}))
        return err;

    IFCPropertyMap properties;
    if (Err err = processIFCPropertyDefinitions(session, annotation, properties)) return err;
    auto creator = std::make_unique<AnnotationElementCreator>(session.getGlobalId(annotation), std::move(properties));
    creator->setName(annotation.getString("Name"));
    creator->setLevelCreatorId(options.level);
    creator->setOtherGraphics(std::move(otherGraphics));
    IFCPropertyMap containerProperties;
    keepContainer(annotation, options, containerProperties);
    AnnotationBuilder builder(*creator, session.getElemCreatorSet(), options.level, std::move(containerProperties));
    for (IFCImportTextData& text : drawing.texts) builder.add(std::make_unique<TextElementCreator>(std::move(text)));
    for (std::unique_ptr<Geometry>& area : drawing.fills)
        builder.add(std::make_unique<FilledRegionElementCreator>(std::move(area)));
    builder.addCurves(drawing.curves, scope.getTrf());
    session.getElemCreatorSet().addCreator(annotation.stepId(), std::move(creator));
    return 0;
}
