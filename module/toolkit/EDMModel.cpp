#include "EDMModel.h"

#include <string>

#include "module/toolkit/ToolkitErrors.h"
#include "module/toolkit/ToolkitMemory.h"

namespace {

bool warnIfFailed(const char* toolkitCall, const char* operation) {
    if (!checkEDMError()) return false;
    dbgWarn("IFC: EDM: Error in %s in %s.", toolkitCall, operation);
    return true;
}

// Calls action(extent, count) with the instances of the type and, unless they are excluded, with those of each subtype.
// Stops at the first failure.
template <class Action>
void visitExtents(SdaiModel model, SdaiInstance typeDefinition, IFCSubtypes subtypes, const char* operation,
                  const Action& action) {
    const auto visit = [&](SdaiInstance exactType) {
        const SdaiAggregate extent = sdaiGetEntityExtent(model, exactType);
        if (warnIfFailed("sdaiGetEntityExtent", operation)) return false;
        const int count = sdaiGetMemberCount(extent);
        if (warnIfFailed("sdaiGetMemberCount", operation)) return false;
        action(extent, count);
        return true;
    };
    if (!visit(typeDefinition) || subtypes == IFCSubtypes::Exclude) return;

    int count = 0;
    EDMAllocated<SdaiInstance> subtypeIds;
    edmiGetSubtypes(typeDefinition, 0x400, &count, &subtypeIds.data);
    if (warnIfFailed("edmiGetSubtypes", operation)) return;
    for (int i = 0; i < count && visit(subtypeIds.data[i]); ++i) {}
}

}    // namespace

int EDMModel::getEntityCount(IFCEntityType type, IFCSubtypes subtypes) const {
    const SdaiInstance typeDefinition = sdaiGetEntity(model_, getIFCEntityName(type));
    if (warnIfFailed("sdaiGetEntity", "getEntityCount")) return 0;
    int total = 0;
    visitExtents(model_, typeDefinition, subtypes, "getEntityCount", [&](SdaiAggregate, int count) { total += count; });
    return total;
}

void EDMModel::getEntityList(IFCEntityType type, std::vector<IFCAnyHandle>& entities, IFCSubtypes subtypes) const {
    const SdaiInstance typeDefinition = sdaiGetEntity(model_, getIFCEntityName(type));
    // Older schemas lack some of the types that the import asks for.
    if (queryEDMError() == sdaiNoSuchType || warnIfFailed("sdaiGetEntity", "getEntityList")) return;
    visitExtents(model_, typeDefinition, subtypes, "getEntityList", [&](SdaiAggregate extent, int count) {
        for (int i = 0; i < count; ++i) {
            SdaiInstance instance = 0;
            edmiGetAggrElement(extent, i, sdaiINSTANCE, &instance);
            if (warnIfFailed("edmiGetAggrElement", "getEntityList")) return;
            entities.push_back(IFCAnyHandle(instance));
        }
    });
}
