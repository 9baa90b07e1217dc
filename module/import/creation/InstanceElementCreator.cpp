#include "module/import/creation/InstanceElementCreator.h"

#include "host/model/Transaction.h"
#include "host/sketch/DatumPlane.h"
#include "module/common/IFCDiagnostics.h"
#include "module/import/creation/ElementCreatorSet.h"

InstanceElementCreator::~InstanceElementCreator() = default;

bool InstanceElementCreator::isValid() const {
    bool isMirrored = false;
    double scale = 0;
    return family_ != invalidCreatorId && vecIsFinite(trf_.origin) && trf_.isConformal(&isMirrored, &scale) && !isMirrored &&
           almostEqual(scale, 1);
}

Err InstanceElementCreator::createInternal(ElementCreatorSet& set, ADocument& document, ElementCreatorId id) {
    const auto* symbol = document.getElementAs<FamilySymbol>(set.getElementIdForCreator(document, family_));
    const auto* family = set.getCreatorAs<FamilyElementCreator>(family_);
    if (!symbol || !family) return 1;
    // These stay when the instance doesn't.
    const ElementId level = level_ == defaultLevelCreatorId ? ElementId() : set.getElementIdForCreator(document, level_);
    const auto* host = document.getElementAs<HostObj>(set.getElementIdForCreator(document, host_));

    Transaction transaction(document, "Place a component");
    FamilyInstance& instance = FamilyInstance::create(document, *symbol, Trf::concatTrf(trf_, family->getTrfToProduct()), level);
    if (!name_.empty()) instance.setName(name_);
    if (structuralType_ != StructuralType::None) instance.setStructType(structuralType_);
    if (host && instance.setHostId(host->getId())) dbgWarn("IFC: #%d isn't beside its host.", id);
    if (const auto* storey = document.getElementAs<Level>(level); storey && top_)
        if (instance.setTop({level, *top_ - storey->getElevation()})) dbgWarn("IFC: The column #%d has no height.", id);
    transaction.commit();
    setElementId(instance.getId());
    return 0;
}
