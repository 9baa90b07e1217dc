#include "module/export/styles/ItemStyles.h"

#include "ExporterIFC.h"
#include "IFCLabel.h"
#include "host/base/Diagnostics.h"
#include "module/common/EntityRows.h"
#include "module/common/PaperScale.h"
#include "module/toolkit/PublicCall.h"

// The kinds of style that items of a class have.
struct ItemKind {
    IFCEntityType type;
    bool hasMaterial, hasLines, hasFill;
};
// clang-format off
static constexpr ItemKind kItemKinds[] = {
    // type                                    material  lines  fill
    {IFCEntityType::IfcSolidModel,             true,     false, false},
    {IFCEntityType::IfcFaceBasedSurfaceModel,  true,     false, false},
    {IFCEntityType::IfcShellBasedSurfaceModel, true,     false, false},
    {IFCEntityType::IfcSurface,                true,     false, false},
    {IFCEntityType::IfcGeometricSet,           false,    true,  false},
    {IFCEntityType::IfcAnnotationFillArea,     false,    true,  true},
};
// clang-format on

IFCAnyHandle setStyleForRepresentationItem(ExportSession& session, const ItemStyle& style, const IFCAnyHandle& item) {
    if (!item.hasValue() || !session.getSchema().writesDrawings) return {};
    const ItemKind* const kind = findRow(kItemKinds, item);
    if (!kind) {
        dbgWarn("IFC: Attempting to set surface/curve/fill style for unknown item.");
        return {};
    }

    const Exporter& exporter = session.getCurrentExporter();
    const IFCAnyHandle lineStyle =
        kind->hasLines ? session.getOrCreateGStyle(style.lineStyle.isValid() ? style.lineStyle : exporter.gStyleId)
                       : IFCAnyHandle();
    std::set<IFCAnyHandle> styles{lineStyle};
    if (kind->hasMaterial) styles.insert(session.getOrCreateMaterialStyle(exporter.materialId));
    if (kind->hasFill)
        styles.insert(session.getOrCreateFillPattern(style.pattern, style.colour, kDefaultScaleDenominator,
                                                     style.patternRotation, style.isPatternMirrored));
    styles.erase(IFCAnyHandle());
    if (styles.empty()) return {};
    IFCFileOwner& file = session.getFileOwner();
    file.createStyledItem(item, {file.createPresentationStyleAssignment(styles)}, {});
    return lineStyle;
}

IFCAnyHandle IFCFileOwner::createStyle(ExporterIFC& exporterIFC, const IFCAnyHandle* item) {
    return createStyle(exporterIFC, item, 0, kNoElement);
}

IFCAnyHandle IFCFileOwner::createStyle(ExporterIFC& exporterIFC, const IFCAnyHandle* item, std::uint32_t colour,
                                       const ElementId& fillPatternId) {
    requireArgument(item, "repItem");
    requireTransaction(isTransactionStarted());
    return publicCall([&] {
        return setStyleForRepresentationItem(exporterIFC.getSession(), {fillPatternId, colour}, *item);
    });
}
