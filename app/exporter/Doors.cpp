#include "app/exporter/Doors.h"

#include "app/exporter/ProductWriters.h"
#include "host/base/Numbers.h"
#include "host/elements/components/FamilyInstance.h"

bool isDoorOrWindow(const Element& element, const ElementClass& kind) {
    return dynamic_cast<const FamilyInstance*>(&element) && (kind.name.compareNoCase("IfcDoor") == 0 || kind.name.compareNoCase("IfcWindow") == 0);
}

// In feet. Nothing for what has no size.
static void writeOverallSize(const ExporterIFC& session, const IFCAnyHandle& insert, double height, double width) {
    if (!(height > 0 && width > 0)) return;
    insert.set("OverallHeight", roundMeasure(height * session.getLinearScale()));
    insert.set("OverallWidth", roundMeasure(width * session.getLinearScale()));
}

void writeSizes(ExporterIFC& session, const IFCAnyHandle& insert, const Element& element) {
    const auto* const instance = dynamic_cast<const FamilyInstance*>(&element);
    const FamilySymbol* const symbol = instance ? instance->getComputedSymbol() : nullptr;
    EDMReal height, width;
    insert.get("OverallHeight", height);
    if (symbol && !height.hasValue())
        writeOverallSize(session, insert, ExporterIFCUtils::getMinSymbolHeight(symbol), ExporterIFCUtils::getMinSymbolWidth(symbol));
    insert.get("OverallHeight", height);
    insert.get("OverallWidth", width);
    if (session.getExportQTO() && height.hasValue() && width.hasValue())
        ExporterIFCUtils::createDoorWindowBaseQuantities(session, insert, height.value, width.value);
}

IFCAnyHandle writeDoorOrWindow(Output& output, const Element& element, const ElementClass& kind, ProductScope& scope) {
    const auto& door = dynamic_cast<const FamilyInstance&>(element);
    const HostObj* const host = door.getCutHost();
    const FamilySymbol* const symbol = door.getComputedSymbol();
    if (!host || !symbol) return writeAnyProduct(output, door, kind, scope);
    ExporterIFC& session = output.session;
    IFCFileOwner& file = session.getFileOwner();
    ElementId level;
    const auto createInfo = kind.name.compareNoCase("IfcDoor") == 0 ? &IFCDoorWindowInfo::createDoorInfo : &IFCDoorWindowInfo::createWindowInfo;
    IFCDoorWindowInfo info = createInfo(session, const_cast<FamilyInstance*>(&door), symbol, host, level, door.getTrf());
    IFCAnyHandle product = writeAnyProduct(output, door, kind, scope);
    if (!product.hasValue()) return {};
    EDMReal own;    // of one that shares its opening
    product.get("OverallHeight", own);
    if (!own.hasValue()) writeOverallSize(session, product, info.openingHeight, info.openingWidth);
    if (info.getOpeningHandle().hasValue()) {
        file.createRelFillsElement(ExporterIFCUtils::createGUID(product, "fills"), session.getOwnerHistoryHndForAPI(), {}, {},
                                   info.getOpeningHandle(), product);
        // Where its wall is moved, it goes along.
        const Trf inOpening = ExporterIFCUtils::getRelativeLocalPlacementOffsetTransform(product.get("ObjectPlacement"), info.getLocalPlacement());
        product.set("ObjectPlacement", file.createLocalPlacement(info.getLocalPlacement(), file.createAxis2Placement3D(inOpening)));
    } else if (info.setDelayedFamilyInstance(product, product.get("ObjectPlacement"), level)) session.addNeedUpdateOpening(info);
    else if (info.needOpening) session.registerIdForNeedUpdateOpening(door.getId(), product);
    return product;
}
