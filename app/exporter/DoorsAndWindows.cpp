#include "app/exporter/DoorsAndWindows.h"

#include "app/exporter/ProductWriters.h"
#include "host/base/Numbers.h"
#include "host/elements/components/FamilyInstance.h"

bool isDoorOrWindow(const Element& element, const ElementClass& kind) {
    return dynamic_cast<const FamilyInstance*>(&element) &&
           (kind.name.compareNoCase("IfcDoor") == 0 || kind.name.compareNoCase("IfcWindow") == 0);
}

// Writes the height and width, converted from feet, if both are positive.
static void writeOverallSize(const ExporterIFC& session, const IFCAnyHandle& doorOrWindow, double height,
                             double width) {
    if (!(height > 0 && width > 0)) return;
    doorOrWindow.set("OverallHeight", roundMeasure(height * session.getLinearScale()));
    doorOrWindow.set("OverallWidth", roundMeasure(width * session.getLinearScale()));
}

void writeSizes(ExporterIFC& session, const IFCAnyHandle& doorOrWindow, const Element& element) {
    const auto* const instance = dynamic_cast<const FamilyInstance*>(&element);
    const FamilySymbol* const symbol = instance ? instance->getComputedSymbol() : nullptr;
    EDMReal height, width;
    doorOrWindow.get("OverallHeight", height);
    if (symbol && !height.hasValue())
        writeOverallSize(session, doorOrWindow, ExporterIFCUtils::getMinSymbolHeight(symbol),
                         ExporterIFCUtils::getMinSymbolWidth(symbol));
    doorOrWindow.get("OverallHeight", height);
    doorOrWindow.get("OverallWidth", width);
    if (session.getExportQTO() && height.hasValue() && width.hasValue())
        ExporterIFCUtils::createDoorWindowBaseQuantities(session, doorOrWindow, height.value, width.value);
}

IFCAnyHandle writeDoorOrWindow(Output& output, const Element& element, const ElementClass& kind, ProductScope& scope) {
    const auto& insert = dynamic_cast<const FamilyInstance&>(element);
    const HostObj* const host = insert.getCutHost();
    const FamilySymbol* const symbol = insert.getComputedSymbol();
    if (!host || !symbol) return writeAnyProduct(output, insert, kind, scope);
    ExporterIFC& session = output.session;
    ElementId ignoredLevel;
    const auto createInfo = kind.name.compareNoCase("IfcDoor") == 0 ? &IFCDoorWindowInfo::createDoorInfo
                                                                    : &IFCDoorWindowInfo::createWindowInfo;
    const IFCDoorWindowInfo info =
        createInfo(session, const_cast<FamilyInstance*>(&insert), symbol, host, ignoredLevel, insert.getTrf());
    const IFCAnyHandle product = writeAnyProduct(output, insert, kind, scope);
    if (!product.hasValue()) return {};
    EDMReal heightFromFile;    // has a value if the import has kept the height from the file
    product.get("OverallHeight", heightFromFile);
    if (!heightFromFile.hasValue()) writeOverallSize(session, product, info.openingHeight, info.openingWidth);
    ExporterIFCUtils::putIntoOpening(session, &insert, product);
    return product;
}
