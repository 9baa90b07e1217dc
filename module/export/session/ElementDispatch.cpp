// The elements that the module writes by itself when the host offers them one by one. All others are the external
// exporter's, which sees the whole document.
#include "ExporterIFC.h"
#include "host/base/Diagnostics.h"
#include "host/document/model/Element.h"
#include "module/export/session/ElementFilter.h"
#include "module/export/session/ExportSession.h"

Err ExporterIFC::exportElement(Exporter*, Element* element, const GRep*) {
    if (!element || !shouldElementBeExported(*session_, *element)) return 0;
    dbgWarn(DbgSeverity::Serious, "IFC: Element of type %s should be handled by .NET code.", element->getClassName());
    return 1;
}
