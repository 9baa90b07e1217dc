// Quantities of walls and ceilings. Gross means as if doors, windows and openings weren't there: others subtract these themselves.
#include "ExporterIFC.h"
#include "ExporterIFCUtils.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Transaction.h"
#include "host/elements/shells/VWall.h"
#include "module/export/products/HostCuts.h"
#include "module/export/properties/Quantities.h"
#include "module/toolkit/PublicCall.h"

using enum IFCQuantityType;

// For as long as the caller's transaction lasts. What a roof has cut off stays away.
static void closeOpenings(const HostObj& host) {
    for (const WrittenCut& cut : readCuts(host))
        if (cut.kind != WrittenCut::Clip) const_cast<HostObj&>(host).removeCutter(cut.step.elementId);
}

void ExporterIFCUtils::createWallBaseQuantities(ExporterIFC& exporterIFC, const IFCAnyHandle& handle, const VWall* wall, double height) {
    requireArgument(wall, "pElem");
    const Transaction trial(*wall->getDocument());    // never committed
    closeOpenings(*wall);
    const double scale = exporterIFC.getLinearScale();
    Quantities quantities(exporterIFC.getSession());
    if (std::abs(height) > kTolerance) quantities.add(Length, "Height", height);
    quantities.addIfAny(Length, "Length", wall->getTrimmedCurve()->approxLength() * scale);
    quantities.addIfAny(Length, "Width", wall->getWidth() * scale);
    quantities.add(Area, "GrossSideArea", *wall, HOST_AREA_COMPUTED);
    if (double area = 0; wall->getGrossFootprintArea(area) == 0) quantities.add(Area, "GrossFootprintArea", area * scale * scale);
    quantities.add(Volume, "GrossVolume", *wall, HOST_VOLUME_COMPUTED);
    quantities.relateTo(handle);
}

void ExporterIFCUtils::createCeilingBaseQuantities(ExporterIFC& exporterIFC, const IFCAnyHandle& covering, const Element* element) {
    if (!element || !exporterIFC.getExportQTO()) return;
    const Transaction trial(*element->getDocument());    // never committed
    if (const auto* const ceiling = dynamic_cast<const HostObj*>(element)) closeOpenings(*ceiling);
    Quantities quantities(exporterIFC.getSession());
    quantities.add(Area, "GrossCeilingArea", *element, HOST_AREA_COMPUTED);
    quantities.relateTo(covering);
}
