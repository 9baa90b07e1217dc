#include "module/import/geometry/RepresentationChoice.h"

#include "ImporterIFC.h"
#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportDiagnostics.h"

namespace {

struct Row {
    const char* identifier;
    RepresentationPurpose purpose;
};

constexpr Row kPurposes[] = {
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

RepresentationPurpose getPurpose(const IFCAnyHandle& representation, bool isOnlyOne) {
    if (isOnlyOne && getRepresentationIdentifierLabel(representation).empty()) return kBodyShape;
    for (const Row& row : kPurposes)
        if (isNamed(representation, row.identifier)) return row.purpose;
    return kOtherShapes;
}

}  // namespace

IFCAnyHandle getIFCRepresentationByIdentifier(const IFCAnyHandle& product, const char* identifier) {
    const IFCHandles all = getRepresentations(product);
    for (const IFCAnyHandle& representation : all)
        if (isNamed(representation, identifier)) return representation;
    const bool isBody = AString(identifier).compareNoCase("Body") == 0;
    return isBody && all.size() == 1 && getPurpose(all[0], true) == kBodyShape ? all[0] : IFCAnyHandle();
}

IFCAnyHandle getAnnotationRepresentation(const IFCAnyHandle& product) {
    const IFCAnyHandle annotation = getIFCRepresentationByIdentifier(product, "Annotation");
    return annotation.hasValue() ? annotation : getIFCRepresentationByIdentifier(product, "Plan");
}

void getIFCRepresentationsByIdentifier(const IFCAnyHandle& product, ImporterIFC& importer, Arr<IFCAnyHandle>& representations) {
    representations.assign(kOtherShapes, {});
    const IFCHandles all = getRepresentations(product);
    for (const IFCAnyHandle& representation : all) {
        const RepresentationPurpose purpose = getPurpose(representation, all.size() == 1);
        if (purpose != kOtherShapes && !representations[purpose].hasValue()) representations[purpose] = representation;
        else if (purpose != kBodyShape) representations.push_back(representation);
        else importer.addUserWarning(loadAndFormatResourceString(IDS_IFC_SECOND_BODY, representation.stepId(), product.stepId()));
    }
}
