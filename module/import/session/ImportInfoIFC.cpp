#include "module/import/session/ImportInfoIFC.h"

#include "EDMModel.h"
#include "ImporterIFC.h"
#include "host/base/Diagnostics.h"
#include "module/common/IFCImportTrfScope.h"

namespace {

template <class Value>
Value find(const std::unordered_map<int, Value>& values, int styleId, Value missing) {
    const auto found = values.find(styleId);
    return found == values.end() ? missing : found->second;
}

}  // namespace

ImportInfoIFC::~ImportInfoIFC() = default;

void ImportInfoIFC::reset(bool flag) {
    ItfImportInfo::reset(flag);
    viewScale_ = 1;
    setSite({}, {});
    styledItems_.clear();
    styles_.clear();
    lineStyles_.clear();
    colors_.clear();
    takenOver_.clear();
    nameless_ = {};
    fillPatterns_.clear();
    textTypes_ = {};
    // The first pen is the host's own for thin lines.
    availablePens_.set().reset(0).reset(1);
}

void ImportInfoIFC::readStyledItems(const EDMModel& file) {
    Arr<IFCAnyHandle> styledItems;
    file.getEntityList(IFCEntityType::IfcStyledItem, styledItems, IFCSubtypes::Include);
    for (const IFCAnyHandle& styledItem : styledItems) {
        const IFCAnyHandle item = styledItem.get("Item");    // materials have none
        if (!item.hasValue()) continue;
        IFCAnyHandle& first = styledItems_.try_emplace(item.stepId(), styledItem).first->second;
        first = std::min(first, styledItem);
    }
}

IFCAnyHandle ImportInfoIFC::getStyledItem(const IFCAnyHandle& item) const { return find(styledItems_, item.stepId(), IFCAnyHandle()); }

ElementId ImportInfoIFC::findStyle(int styleId) const { return find(styles_, styleId, ElementId()); }
ElementId ImportInfoIFC::findLineStyle(int styleId) const { return find(lineStyles_, styleId, ElementId()); }
unsigned long ImportInfoIFC::getColorForStyle(int styleId) const { return find(colors_, styleId, kNoColor); }

void ImportInfoIFC::setStyle(int styleId, ElementId gStyle) {
    if (const auto [entry, isNew] = styles_.emplace(styleId, gStyle); !isNew)
        dbgWarn("IFC: GStyle %d already created for style #%d", entry->second.asInt(), styleId);
}

void ImportInfoIFC::setLineStyle(int styleId, ElementId linePattern) {
    if (const auto [entry, isNew] = lineStyles_.emplace(styleId, linePattern); !isNew)
        dbgWarn("IFC: LinePattern %d already created for style #%d", entry->second.asInt(), styleId);
}

void ImportInfoIFC::setColorForStyle(int styleId, unsigned long color) {
    if (!colors_.emplace(styleId, color).second) dbgWarn("IFC: Color already set for style #%d", styleId);
}

IFCImportTrfScope::IFCImportTrfScope(ImporterIFC& importer, const XYZ& axisScales)
    : IFCImportTrfScope(importer.getImportInfo(), 1, importer.getImportInfoIFC().getContextTol(), axisScales) {}
