#include "EDMModel.h"

#include <string>

#include "module/toolkit/ToolkitErrors.h"
#include "module/toolkit/ToolkitMemory.h"

namespace {

bool failed(const char* toolkitCall, const char* operation) {
    if (!checkEDMError()) return false;
    dbgWarn("IFC: EDM: Error in %s in %s.", toolkitCall, operation);
    return true;
}

// Calls take(extent, count) with the instances of the type and, unless they are excluded, with those of each subtype.
// Stops at the first failure.
template <class Take>
void visitExtents(SdaiModel model, SdaiInstance entity, IFCSubtypes subtypes, const char* operation, const Take& take) {
    const auto visit = [&](SdaiInstance exactType) {
        const SdaiAggregate extent = sdaiGetEntityExtent(model, exactType);
        if (failed("sdaiGetEntityExtent", operation)) return false;
        const int count = sdaiGetMemberCount(extent);
        if (failed("sdaiGetMemberCount", operation)) return false;
        take(extent, count);
        return true;
    };
    if (!visit(entity) || subtypes == IFCSubtypes::Exclude) return;

    int count = 0;
    EDMOwned<SdaiInstance> found;
    edmiGetSubtypes(entity, 0x400, &count, &found.data);
    if (failed("edmiGetSubtypes", operation)) return;
    for (int i = 0; i < count && visit(found.data[i]); ++i) {}
}

}    // namespace

int EDMModel::getEntityCount(IFCEntityType type, IFCSubtypes subtypes) const {
    const SdaiInstance entity = sdaiGetEntity(model_, getIFCEntityName(type));
    if (failed("sdaiGetEntity", "getEntityCount")) return 0;
    int total = 0;
    visitExtents(model_, entity, subtypes, "getEntityCount", [&](SdaiAggregate, int count) { total += count; });
    return total;
}

void EDMModel::getEntityList(IFCEntityType type, std::vector<IFCAnyHandle>& entities, IFCSubtypes subtypes) const {
    const SdaiInstance entity = sdaiGetEntity(model_, getIFCEntityName(type));
    // Older schemas lack some of the types that the import asks for.
    if (queryEDMError() == sdaiNoSuchType || failed("sdaiGetEntity", "getEntityList")) return;
    visitExtents(model_, entity, subtypes, "getEntityList", [&](SdaiAggregate extent, int count) {
        for (int i = 0; i < count; ++i) {
            SdaiInstance instance = 0;
            edmiGetAggrElement(extent, i, sdaiINSTANCE, &instance);
            if (failed("edmiGetAggrElement", "getEntityList")) return;
            entities.push_back(IFCAnyHandle(instance));
        }
    });
}
