#include "module/import/shapes/looks/ImportLooks.h"

#include "EDMModel.h"
#include "host/base/Diagnostics.h"

namespace {

template <class Value>
Value find(const std::unordered_map<int, Value>& values, int styleId, Value missing) {
    const auto found = values.find(styleId);
    return found == values.end() ? missing : found->second;
}

}    // namespace

void ImportLooks::readStyledItems(const EDMModel& file) {
    std::vector<IFCAnyHandle> styledItems;
    file.getEntityList(IFCEntityType::IfcStyledItem, styledItems, IFCSubtypes::Include);
    for (const IFCAnyHandle& styledItem : styledItems) {
        const IFCAnyHandle item = styledItem.get("Item");    // materials have none
        if (!item.hasValue()) continue;
        IFCAnyHandle& first = styledItems_.try_emplace(item.stepId(), styledItem).first->second;
        first = std::min(first, styledItem);
    }
}

IFCAnyHandle ImportLooks::getStyledItem(const IFCAnyHandle& item) const {
    return find(styledItems_, item.stepId(), IFCAnyHandle());
}

ElementId ImportLooks::findStyle(int styleId) const { return find(styles_, styleId, ElementId()); }
ElementId ImportLooks::findLineStyle(int styleId) const { return find(lineStyles_, styleId, ElementId()); }
unsigned long ImportLooks::getColorForStyle(int styleId) const { return find(colors_, styleId, kNoColor); }

void ImportLooks::setStyle(int styleId, ElementId gStyle) {
    if (const auto [entry, isNew] = styles_.emplace(styleId, gStyle); !isNew)
        dbgWarn("IFC: GStyle %d already created for style #%d", entry->second.asInt(), styleId);
}

void ImportLooks::setLineStyle(int styleId, ElementId linePattern) {
    if (const auto [entry, isNew] = lineStyles_.emplace(styleId, linePattern); !isNew)
        dbgWarn("IFC: LinePattern %d already created for style #%d", entry->second.asInt(), styleId);
}

void ImportLooks::setColorForStyle(int styleId, unsigned long color) {
    if (!colors_.emplace(styleId, color).second) dbgWarn("IFC: Color already set for style #%d", styleId);
}
