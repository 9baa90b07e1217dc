#include "module/export/products/ComponentOpenings.h"

#include <sstream>

#include "ExporterIFCUtils.h"
#include "IFCKeptParameters.h"
#include "IFCProductWrapper.h"
#include "host/elements/components/FamilyInstance.h"
#include "module/common/ElementParameters.h"
#include "module/common/GlobalId.h"
#include "module/export/products/Fillings.h"
#include "module/export/products/OpeningElements.h"
#include "module/export/products/ProductNames.h"
#include "module/toolkit/PublicCall.h"

// As their file had them, in the order of their ids.
static std::vector<IFCLabel> getNamesOfOpenings(const FamilyInstance& component, std::size_t count) {
    std::vector<IFCLabel> names(count);
    std::istringstream kept(getTextOutsideSets(&component, nullptr, IFCKept::OpeningNames).value_or(AString()).toUtf8());
    std::string line;
    for (IFCLabel& name : names)
        if (std::getline(kept, line) && !line.empty()) name = IFCLabel(AString(line));
    return names;
}

void exportOpenings(ExportSession& session, const FamilyInstance& component, const IFCAnyHandle& handle, IFCProductWrapper& wrapper, IFCLevelInfo* storey) {
    const std::vector<AString> ids = getIdsOfOpenings(component);
    const std::vector<IFCLabel> names = getNamesOfOpenings(component, ids.size());
    for (const FamilyInstance::Opening& own : component.getOpenings()) {
        if (own.isOfWhole) continue;
        const bool isOfBody = own.number >= 0 && !own.isMoved;
        const Element* const filling = own.fillings.empty() ? nullptr : component.getDocument()->getElement(own.fillings[0]);
        const Element* const cutter = isOfBody ? nullptr : filling;
        const bool isOfFile = own.number >= 0 && own.number < std::ssize(ids);
        const AString id = isOfFile ? ids[static_cast<std::size_t>(own.number)] : AString();
        const IFCLabel name = isOfFile ? names[static_cast<std::size_t>(own.number)] : getOpeningName(component, filling);
        const OpeningAttributes attributes{cutter ? getOpeningIFCGUID(*cutter) : takeOrMakeIFCGUID(id), name,
                                           getTagOf(cutter ? *cutter : component), own.isRecess ? WrittenCut::Recess : WrittenCut::Opening};
        const WrittenOpening opening = writeOpening(session, component, handle, own.cuts, attributes);
        if (!opening.handle.hasValue()) continue;
        wrapper.addElement(opening.handle, storey, nullptr, true);
        if (isOfBody) registerFillings(session, component, id, opening);
        else registerOpening(session, cutter->getId(), {.handle = opening.handle});
    }
}

OwnerReturn<GRep> ExporterIFCUtils::getGraphicsWithoutOpenings(const Element* element) {
    requireArgument(element, "element");
    const auto* const component = dynamic_cast<const FamilyInstance*>(element);
    return component ? component->drawWithoutOpenings() : nullptr;
}
