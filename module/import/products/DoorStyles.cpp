#include "module/import/products/DoorStyles.h"

#include "module/common/IFCDiagnostics.h"
#include "module/import/session/Relations.h"

namespace {

// A frame that is thinner than 1/32 inch is none.
constexpr double kThinnestFrame = 1. / 384;

struct Frame {
    double depth = 0, thickness = 0;
};

Frame getFrame(const IFCAnyHandle& properties, const char* depth, const char* thickness, double lengthScale) {
    const Frame frame{getMeasure(properties, depth, lengthScale), getMeasure(properties, thickness, lengthScale)};
    return frame.depth < kThinnestFrame || frame.thickness < kThinnestFrame ? Frame() : frame;
}

std::vector<IFCAnyHandle> getProperties(const IFCAnyHandle& style, IFCEntityType type, std::size_t most) {
    std::set<IFCAnyHandle> all;
    style.get("HasPropertySets", all);
    std::vector<IFCAnyHandle> found;
    for (const IFCAnyHandle& properties : all)
        if (properties.isType(type)) found.push_back(properties);
    if (found.size() > most) {
        dbgWarn("IFC: Can't handle more than %d %s per door, ignoring.", static_cast<int>(most), found[0].getTypeName());
        found.resize(most);
    }
    return found;
}

// --- doors -----------------------------------------------------------------------------------------------------------

// Of two leaves the widths count only when they make up the whole door. Files round them.
void settleWidths(std::vector<DoorPanel>& panels) {
    constexpr double kRounding = 1e-4;
    if (panels.size() == 1) panels[0].width = 1;
    if (panels.size() != 2) return;
    const double first = panels[0].width, second = panels[1].width;
    if (first <= kTolerance || second <= kTolerance || std::abs(first + second - 1) > kRounding) panels[0].width = panels[1].width = 0.5;
}

std::vector<DoorPanel> getDoorPanelProperties(const IFCAnyHandle& style, double lengthScale) {
    std::vector<IFCAnyHandle> found = getProperties(style, IFCEntityType::IfcDoorPanelProperties, 2);
    // From left to right, which is the order of the alphabet, too.
    std::ranges::stable_sort(found, {}, [](const IFCAnyHandle& panel) { return panel.getEnum("PanelPosition"); });
    std::vector<DoorPanel> panels;
    for (const IFCAnyHandle& panel : found)
        panels.push_back({getMeasure(panel, "PanelDepth", lengthScale), panel.getReal("PanelWidth", IFCAnyHandle::IfUnset::Quiet)});
    settleWidths(panels);
    return panels;
}

// --- windows ---------------------------------------------------------------------------------------------------------

Frame getWindowLiningProperties(const IFCAnyHandle& style, double lengthScale) {
    const std::vector<IFCAnyHandle> found = getProperties(style, IFCEntityType::IfcWindowLiningProperties, 1);
    return found.empty() ? Frame() : getFrame(found[0], "LiningDepth", "LiningThickness", lengthScale);
}

std::vector<WindowPanel> getWindowPanelProperties(const IFCAnyHandle& style, double lengthScale) {
    std::vector<WindowPanel> panels;
    for (const IFCAnyHandle& panel : getProperties(style, IFCEntityType::IfcWindowPanelProperties, 3)) {
        const Frame frame = getFrame(panel, "FrameDepth", "FrameThickness", lengthScale);
        panels.push_back({frame.depth, frame.thickness});
    }
    return panels;
}

}  // namespace

double getMeasure(const IFCAnyHandle& entity, const char* name, double lengthScale) {
    const double measure = entity.getReal(name, IFCAnyHandle::IfUnset::Quiet) * lengthScale;
    return std::isfinite(measure) && measure > 0 ? measure : 0;
}

IFCAnyHandle getDoorOrWindowStyle(const IFCAnyHandle& product) {
    const IFCEntityType type = product.isType(IFCEntityType::IfcDoor) ? IFCEntityType::IfcDoorStyle : IFCEntityType::IfcWindowStyle;
    const IFCAnyHandle style = getTypeObject(product);
    return style.isType(type) ? style : IFCAnyHandle();
}

void readDoorOrWindowStyle(const IFCAnyHandle& style, double lengthScale, DoorWindowData& data) {
    data.globalId = style.getString("GlobalId");
    data.operationType = style.getEnum("OperationType");
    data.constructionType = style.getEnum("ConstructionType");
    if (style.isType(IFCEntityType::IfcDoorStyle)) {
        data.doorPanels = getDoorPanelProperties(style, lengthScale);
    } else {
        const Frame lining = getWindowLiningProperties(style, lengthScale);
        data.liningDepth = lining.depth, data.liningThickness = lining.thickness;
        data.windowPanels = getWindowPanelProperties(style, lengthScale);
    }
}
