#include "module/import/shapes/styles/ImportStyles.h"

#include "EDMModel.h"
#include "host/base/Diagnostics.h"

namespace {

template <class Value>
Value find(const std::unordered_map<int, Value>& values, int stepId, Value defaultValue) {
    const auto found = values.find(stepId);
    return found == values.end() ? defaultValue : found->second;
}

}    // namespace

void ImportStyles::readStyledItems(const EDMModel& file) {
    std::vector<IFCAnyHandle> styledItems;
    file.getEntityList(IFCEntityType::IfcStyledItem, styledItems, IFCSubtypes::Include);
    for (const IFCAnyHandle& styledItem : styledItems) {
        const IFCAnyHandle item = styledItem.get("Item");    // has no value for styles of materials
        if (!item.hasValue()) continue;
        IFCAnyHandle& first = styledItems_.try_emplace(item.stepId(), styledItem).first->second;
        first = std::min(first, styledItem);
    }
}

IFCAnyHandle ImportStyles::getStyledItem(const IFCAnyHandle& item) const {
    return find(styledItems_, item.stepId(), IFCAnyHandle());
}

ElementId ImportStyles::findStyle(int styleId) const { return find(styles_, styleId, ElementId()); }
ElementId ImportStyles::findLineStyle(int fontId) const { return find(linePatterns_, fontId, ElementId()); }
unsigned long ImportStyles::getColorForStyle(int styleId) const { return find(colors_, styleId, kNoColor); }

void ImportStyles::setStyle(int styleId, ElementId documentStyle) {
    if (const auto [entry, isNew] = styles_.emplace(styleId, documentStyle); !isNew)
        dbgWarn("IFC: GStyle %d already created for style #%d", entry->second.asInt(), styleId);
}

void ImportStyles::setLineStyle(int fontId, ElementId linePattern) {
    if (const auto [entry, isNew] = linePatterns_.emplace(fontId, linePattern); !isNew)
        dbgWarn("IFC: LinePattern %d already created for style #%d", entry->second.asInt(), fontId);
}

void ImportStyles::setColorForStyle(int styleId, unsigned long color) {
    if (!colors_.emplace(styleId, color).second) dbgWarn("IFC: Color already set for style #%d", styleId);
}
