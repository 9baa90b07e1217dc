#include "module/toolkit/IFCInverseManager.h"

#include "module/toolkit/ModuleRoots.h"
#include "module/toolkit/ToolkitErrors.h"
#include "sdai/sdai.h"

namespace {

// Calls found(id) for each referring instance, in ascending order.
template <class Found>
int visitReferrers(const IFCAnyHandle& instance, const IFCName& inverseAttribute, const Found& found) {
    SdaiAggregate referrers = 0;
    sdaiGetAttrBN(instance.id(), inverseAttribute.text(), sdaiAGGR, &referrers);
    if (const int code = queryEDMError()) return code == sdaiValueUnset ? 0 : code;

    const int count = sdaiGetMemberCount(referrers);
    for (int i = 0; i < count; ++i) {
        SdaiInstance referrer = 0;
        edmiGetAggrElement(referrers, i, sdaiINSTANCE, &referrer);
        if (const int code = queryEDMError()) return code;
        found(referrer);
    }
    return 0;
}

}  // namespace

int IFCInverseManager::getInverse(const IFCAnyHandle& instance, const IFCName& inverseAttribute,
                                  std::set<IFCAnyHandle>& referring) const {
    if (userControlled_) return 0;
    return visitReferrers(instance, inverseAttribute, [&](SdaiInstance id) { referring.insert(IFCAnyHandle(id)); });
}

IFCReferrers IFCInverseManager::getInverseAggregate(const IFCAnyHandle& instance, const IFCName& inverseAttribute) const {
    if (userControlled_) return nullptr;
    auto referrers = std::make_shared<std::set<std::uint32_t>>();
    visitReferrers(instance, inverseAttribute, [&](SdaiInstance id) { referrers->insert(id); });
    if (referrers->empty()) return nullptr;
    return referrers;
}

IFCInverseManager& getIFCInverseManager() {
    static constinit DllBasedSingleton<IFCInverseManager>* manager = nullptr;
    return getSingleton(manager, moduleRoots);
}
