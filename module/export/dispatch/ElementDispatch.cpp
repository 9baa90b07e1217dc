// Writes a single element that the host passes to the module, if the module can export its kind. Other kinds are left
// to the external exporter.
#include "ExporterIFC.h"
#include "ExporterIFCUtils.h"
#include "IFCProductWrapper.h"
#include "IFCTransaction.h"
#include "host/base/Diagnostics.h"
#include "host/base/Exceptions.h"
#include "host/document/model/Transaction.h"
#include "host/elements/annotation/FilledRegion.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/shells/CurtainElements.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"
#include "host/elements/spaces/RoomElem.h"
#include "module/export/session/ElementFilter.h"
#include "module/export/session/ElementScope.h"

static Err exportByKind(ExporterIFC& exporterIFC, const Element& element, IFCAPIProductWrapper& wrapper) {
    if (const auto* const instance = dynamic_cast<const FamilyInstance*>(&element))
        return ExporterIFCUtils::exportFamilyInstanceElement(exporterIFC, instance, &wrapper);
    if (const auto* const curtain = dynamic_cast<const CurtainElement*>(&element))
        return ExporterIFCUtils::exportCurtainElement(exporterIFC, curtain, &wrapper);
    if (const auto* const region = dynamic_cast<const FilledRegion*>(&element))
        return ExporterIFCUtils::exportFilledRegionElement(exporterIFC, region, &wrapper);
    // Some kinds of elements, such as levels and rooms, are reported even if they have no graphics.
    if (element.getGRep() || isAnyOf<Level, RoomElem, CurveElem, HostObj>(element))
        dbgWarn(DbgSeverity::Serious, "IFC: Element of type %s should be handled by .NET code.",
                element.getClassName());
    return 1;
}

static Err exportElementInternal(ExporterIFC& exporterIFC, const Element& element, IFCAPIProductWrapper& wrapper) {
    try {
        return exportByKind(exporterIFC, element, wrapper);
    } catch (const ApplicationException& exception) {
        dbgWarn(DbgSeverity::Serious, "IFC: Element %d can't be written. %s", element.getId().asInt(),
                exception.message());
        return 1;
    }
}

Err ExporterIFC::exportElement(Exporter* exporter, Element* element, const GRep*) {
    if (!element) return 0;
    if (session_->calcDoorStyleOperation && !dynamic_cast<const FamilyInstance*>(element)) return 0;
    if (!ExporterIFCUtils::shouldElementBeExported(*this, *element)) return 0;
    // Undoes all changes to the document, except when door operations are computed and stored in it.
    Transaction changes(session_->getDocument());
    IFCAPIProductWrapper wrapper(*session_, true);    // its destructor counts what was exported
    IFCTransaction transaction(getFileOwner());
    const ElementScope scope(*session_, *element, element->getGRep(), exporter);
    const Err err = exportElementInternal(*this, *element, wrapper);
    if (!err && !wrapper.getNumObjects()) dbgWarn("exportElement returned success but did not create an object.");
    if (!err && isExcludedByTable(session_->getCurrentExporter(), *element)) dbgWarn("Expected nothing to export.");
    if (!err) transaction.commit();
    if (session_->calcDoorStyleOperation) changes.commit();
    return err;
}
