#include "module/export/products/Coverings.h"

#include "ExporterIFC.h"
#include "ExporterIFCUtils.h"
#include "IFCPlacementSetter.h"
#include "IFCProductWrapper.h"
#include "host/elements/components/FamilyInstance.h"
#include "module/common/GlobalId.h"
#include "module/common/PredefinedTypes.h"
#include "module/export/geometry/Bodies.h"
#include "module/export/geometry/RecordSolids.h"
#include "module/export/products/ProductNames.h"

Err exportCoveringElement(ExporterIFC& exporterIFC, const FamilyInstance& instance, const AString& predefinedType, IFCProductWrapper& wrapper) {
    ExportSession& session = exporterIFC.getSession();
    IFCFileOwner& file = session.getFileOwner();
    const Exporter& exporter = session.getCurrentExporter();
    const IFCPlacementSetter setter(session, instance);
    IFCExportBodyParams measures(setter.getPlacement());
    // As solids, where it has any: surfaces alone would cost it its volume.
    IFCAnyHandleOwner body;
    IFCAnyHandle shape;
    const GRep* const graphics = session.getGraphics(instance);
    if (graphics && exportBodyFromGNodes(session, instance, instance.getCategoryId(), getSolidsAndMeshesFromGRep(*graphics, exporter),
                                         {.separateOpenings = true, .kind = IFCExportType::IfcCovering}, &measures, body) == 0)
        shape = file.createProductDefinitionShape({}, {}, {body.relinquish()});
    const ProductNames names(exporter, instance);
    const IFCAnyHandle covering =
        file.createCovering(getIFCGUID(instance), session.getOwnerHistoryHnd(), names.name, names.description, names.objectType,
                            measures.getLocalPlacement(), shape, names.tag,
                            getIFCCoveringType(predefinedType, &instance, instance.getComputedSymbol()));
    IFCAPIProductWrapper own(wrapper, wrapper.relatesToLevels());
    own.addElement(covering, setter.getLevelInfo(), &measures, true);
    ExporterIFCUtils::createCoveringPropertySet(exporterIFC, &instance, &own);
    std::vector<IFCExtrusionData> openings = measures.getOpenings();
    measures.clearOpenings();
    createExtrusionOpeningElements(session, covering, instance, openings, measures.getLocalPlacement(), setter.getLevelInfo(), own);
    ExporterIFCUtils::createCeilingBaseQuantities(exporterIFC, covering, &instance);
    return 0;
}
