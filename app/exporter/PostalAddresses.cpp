#include "app/exporter/PostalAddresses.h"

#include <algorithm>

#include "app/exporter/ElementParameters.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/ProjectInfo.h"
#include "host/elements/terrain/GeoLocation.h"

namespace {

// A part of the address that users see. An import takes it from the building's address or, if that lacks it, from the
// site's.
struct AddressPart {
    AString (*get)(const PostalAddress&);
    void (*change)(PostalAddress&, const AString&);
};

std::vector<AString> splitLines(const AString& text) {
    std::vector<AString> lines;
    for (std::size_t from = 0; from < text.size();) {
        const std::size_t end = std::min(text.find(u'\n', from), text.size());
        lines.push_back(text.mid(from, end - from));
        from = end + 1;
    }
    return lines;
}

constexpr AddressPart kLines{
    [](const PostalAddress& address) { return address.getLinesAndPostalBox(); },
    [](PostalAddress& address, const AString& text) { address.lines = splitLines(text), address.postalBox.clear(); }};
constexpr AddressPart kPostalCode{[](const PostalAddress& address) { return address.postalCode; },
                                  [](PostalAddress& address, const AString& text) { address.postalCode = text; }};
constexpr AddressPart kPlace{[](const PostalAddress& address) { return address.getPlaceName(); },
                             [](PostalAddress& address, const AString& text) {
                                 address.town = text, address.region.clear(), address.country.clear();
                             }};

void applyChange(const AddressPart& part, const AString& shownText, PostalAddress& building, PostalAddress& site) {
    const bool isOfSite = part.get(building).empty() && !part.get(site).empty();
    PostalAddress& changed = isOfSite ? site : building;
    if (part.get(changed) != shownText) part.change(changed, shownText);
}

}    // namespace

void writeAddress(IFCFileOwner& file, const IFCAnyHandle& siteOrBuilding, const char* attribute,
                  const PostalAddress& address) {
    if (address.isEmpty()) return;
    constexpr auto toLabel = IFCLabel::unlessEmpty;
    const std::vector<IFCLabel> lines(address.lines.begin(), address.lines.end());
    const IFCAnyHandle addressEntity = file.createPostalAddress(
        IFCAddressType::None, toLabel(address.description), toLabel(address.userDefinedPurpose),
        toLabel(address.internalLocation), lines, toLabel(address.postalBox), toLabel(address.town),
        toLabel(address.region), toLabel(address.postalCode), toLabel(address.country));
    if (!address.purpose.empty()) addressEntity.setEnum("Purpose", address.purpose);
    siteOrBuilding.set(attribute, addressEntity);
}

void writeAddresses(const ADocument& document, const ProjectInfo& project, ExporterIFC& session) {
    PostalAddress building = project.getBuildingAddress(), site = project.getSiteAddress();
    const GeoLocation* const location = GeoLocation::getActiveLocation(document);
    applyChange(kLines, getText(project, PROJECT_ADDRESS), building, site);
    applyChange(kPostalCode, getText(project, PROJECT_POSTAL_CODE), building, site);
    applyChange(kPlace, location ? location->getGeoSite().placeName : AString(), building, site);
    writeAddress(session.getFileOwner(), session.getBuilding(), "BuildingAddress", building);
    writeAddress(session.getFileOwner(), session.getSite(), "SiteAddress", site);
}
