#include "module/export/products/MaterialLayers.h"

#include "ExporterIFC.h"
#include "ExporterIFCUtils.h"
#include "IFCKeptParameters.h"
#include "IFCProductWrapper.h"
#include "host/elements/shells/Slabs.h"
#include "host/elements/shells/VWall.h"
#include "module/common/ElementCategories.h"
#include "module/common/ElementLabels.h"
#include "module/common/ElementParameters.h"
#include "module/common/NamedAttributes.h"
#include "module/export/session/ExportSession.h"
#include "module/toolkit/EntityCache.h"
#include "module/toolkit/PublicCall.h"

namespace {

bool isFinish(MaterialFunctionAssignment function) {
    return function == MaterialFunctionAssignment::Finish1 || function == MaterialFunctionAssignment::Finish2;
}

// Membranes have no width, and a file no layers without one.
bool isWritten(const CompoundStructureLayer& layer) { return layer.width >= 1e-9; }

IFCAnyHandle getMaterial(ExportSession& session, const HostObj& host, const CompoundStructureLayer& layer) {
    return getOrCreateMaterialName(session, layer.materialId.isValid() ? layer.materialId : getCategoryMaterialId(host));
}

IFCAnyHandle createLayerSet(ExportSession& session, const HostObj& host, const HostObjAttr& type) {
    IFCFileOwner& file = session.getFileOwner();
    std::vector<IFCAnyHandle> layers;
    for (const CompoundStructureLayer& layer : type.getCompoundStructure().getLayers()) {
        if (!isWritten(layer)) continue;
        layers.push_back(file.createMaterialLayer(getMaterial(session, host, layer), layer.width * session.getLinearScale()));
    }
    if (layers.empty()) return {};
    return file.createMaterialLayerSet(layers, getStringParameterOverride(type, IFCKept::LayerSetName, createTypeNameLabel(session.getCurrentExporter(), -1)));
}

// Seen along the line the first layer is on the left, on the side where the line's second axis points; arcs and ellipses may run either way.
struct Sense { bool isPositive = false; double offset = 0; };
Sense getSense(const HostObj& host) {
    const auto* const wall = dynamic_cast<const VWall*>(&host);
    if (!wall) return {dynamic_cast<const Floor*>(&host) != nullptr, 0};
    const auto* const conic = dynamic_cast<const GConic*>(wall->getCurve());
    const bool isClockwise = conic && conic->getNorm().z < 0;
    const bool isReversed = wall->isFlipped() == isClockwise;
    return {!isReversed, isReversed ? wall->getWidth() / 2 : -wall->getWidth() / 2};
}

}  // namespace

Err exportHostObjElement(ExportSession& session, const HostObj& host, const IFCAnyHandle& element, ElementId level,
                         IFCLayerSetDirection::Enum direction, IFCProductWrapper* wrapper) {
    if (!element.hasValue()) return 1;    // it wasn't written
    session.relations.addHostIdToList(host.getId(), level, element);    // whatever happens: doors need their walls
    const HostObjAttr* const type = host.getHostObjAttr();
    const bool isPlainWall = element.isType(IFCEntityType::IfcWall) && !element.isType(IFCEntityType::IfcWallStandardCase);
    if (!type || (session.exportAs2x2() && isPlainWall)) return 0;
    if (wrapper) {
        wrapper->clearFinishMaterials();
        for (const CompoundStructureLayer& layer : type->getCompoundStructure().getLayers())
            if (isWritten(layer) && isFinish(layer.function))
                wrapper->addFinishMaterial(getOptionalNameLabel(getMaterial(session, host, layer)));
    }
    IFCAnyHandle& layers = session.relations.layerSets[type->getId()];
    if (!existsInModel(layers)) layers = createLayerSet(session, host, *type);
    if (!layers.hasValue()) return 1;
    const Sense sense = getSense(host);
    const IFCAnyHandle usage = session.getFileOwner().createMaterialLayerSetUsage(layers, direction, sense.isPositive,
                                                                                  sense.offset * session.getLinearScale());
    session.relations.materialLayers[usage].insert(element);
    return 0;
}

bool ExporterIFCUtils::exportHostObject(ExporterIFC& exporterIFC, const HostObj* hostObject, IFCAPIProductWrapper* wrapper, ElementId level,
                                        IFCLayerSetDirection::Enum direction) {
    requireArgument(hostObject, "hostObject");
    requireArgument(wrapper, "wrapper");
    return exportHostObjElement(exporterIFC.getSession(), *hostObject, wrapper->getAnElement(), level, direction, nullptr) == 0;
}
