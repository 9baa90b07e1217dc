#include "module/import/geometry/RepresentationChoice.h"

#include "ImporterIFC.h"
#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportDiagnostics.h"

namespace {

struct Row {
    const char* identifier;
    RepresentationKind kind;
};

constexpr Row kKinds[] = {
    {"Body",       kBodyShape},
    {"Axis",       kAxisShape},
    {"Annotation", kPlanShape},
    {"Plan",       kPlanShape},
    {"Boundary",   kBoundaryShape},
    {"FootPrint",  kBoundaryShape},
};

bool isNamed(const IFCAnyHandle& representation, const char* identifier) {
    return getRepresentationIdentifierLabel(representation).compareNoCase(identifier) == 0;
}

RepresentationKind getKind(const IFCAnyHandle& representation, bool isOnlyOne) {
    if (isOnlyOne && getRepresentationIdentifierLabel(representation).empty()) return kBodyShape;
    for (const Row& row : kKinds)
        if (isNamed(representation, row.identifier)) return row.kind;
    return kOtherShapes;
}

}  // namespace

IFCAnyHandle getIFCRepresentationByIdentifier(const IFCAnyHandle& product, const char* identifier) {
    const IFCHandles all = getRepresentations(product);
    for (const IFCAnyHandle& representation : all)
        if (isNamed(representation, identifier)) return representation;
    const bool isBody = AString(identifier).compareNoCase("Body") == 0;
    return isBody && all.size() == 1 && getKind(all[0], true) == kBodyShape ? all[0] : IFCAnyHandle();
}

IFCAnyHandle getAnnotationRepresentation(const IFCAnyHandle& product) {
    const IFCAnyHandle annotation = getIFCRepresentationByIdentifier(product, "Annotation");
    return annotation.hasValue() ? annotation : getIFCRepresentationByIdentifier(product, "Plan");
}

void getIFCRepresentationsByIdentifier(const IFCAnyHandle& product, ImporterIFC& importer, Arr<IFCAnyHandle>& representations) {
    representations.assign(kOtherShapes, {});
    const IFCHandles all = getRepresentations(product);
    for (const IFCAnyHandle& representation : all) {
        const RepresentationKind kind = getKind(representation, all.size() == 1);
        if (kind != kOtherShapes && !representations[kind].hasValue()) representations[kind] = representation;
        else if (kind != kBodyShape) representations.push_back(representation);
        else importer.addUserWarning(loadAndFormatResourceString(IDS_IFC_SECOND_BODY, representation.stepId(), product.stepId()));
    }
}
