// Functions for external exporters. They look up an element's class and predefined type in the export table, and write
// the body of an element of any class.
#include "ExporterIFC.h"
#include "ExporterIFCUtils.h"
#include "IFCExportBodyParams.h"
#include "module/common/ElementCategories.h"
#include "module/export/geometry/Bodies.h"
#include "module/export/geometry/ExtrudedBodies.h"
#include "module/toolkit/PublicCall.h"

AString ExporterIFCUtils::getIFCClassName(const Element* element, const ExporterIFC& exporterIFC) {
    requireArgument(element, "element");
    const auto row =
        getIFCClassAndTypeFromExportTable(exporterIFC.getSession().getCurrentExporter(), *element, IfNotInTable::Quiet);
    return row ? row->className : AString();
}

AString ExporterIFCUtils::getIFCType(const Element* element, const ExporterIFC& exporterIFC) {
    requireArgument(element, "element");
    const auto row =
        getIFCClassAndTypeFromExportTable(exporterIFC.getSession().getCurrentExporter(), *element, IfNotInTable::Quiet);
    return row ? row->predefinedType : AString();
}

IFCAnyHandle ExporterIFCUtils::createBodyRepresentation(ExporterIFC& exporterIFC, const Element* element,
                                                        const GNode* graphics, IFCExportBodyParams* measures,
                                                        const IFCRange* heights, const AString& className) {
    requireArgument(element, "element");
    requireArgument(graphics, "graphics");
    requireArgument(measures, "measures");
    ExportSession& session = exporterIFC.getSession();
    ElementShape shape =
        (heights ? getSolidsAndMeshesFromGRep : getShapeWithRepeatedParts)(*graphics, session.getCurrentExporter(), {});
    const IFCExportType kind = getExportTypeForMeasuring(session.getCurrentExporter(), *element, className);
    const std::optional<Bar> bar = heights ? findBar(shape, kind) : std::nullopt;
    if (heights && clipToRange(shape, *heights)) return {};
    const IFCAnyHandle body = exportBodyFromGNodes(session, *element, shape, {.kind = kind}, measures);
    if (bar && body.hasValue()) measureBar(*bar, *heights, session.getLinearScale(), *measures);
    return body;
}
