#include "IFCExportBodyParams.h"
#include "IFCTmpTrfSetter.h"
#include "app/exporter/ElementParameters.h"
#include "app/exporter/ProductWriters.h"
#include "host/elements/shells/Slabs.h"

// Writes each separate part of the slab as a product of its own: an extrusion with openings. Returns the first product,
// or an empty handle if the slab isn't extruded.
static IFCAnyHandle writeExtrudedSlab(Output& output, const Slab& slab, const ElementClass& kind,
                                      const ProductScope& scope) {
    ExporterIFC& session = output.session;
    IFCTransaction transaction(session.getFileOwner());
    const auto trfSetter = IFCAPITmpTrfSetter::create();
    std::vector<IFCAnyHandle> placements, shapes;
    std::vector<CurveLoop> outlines;
    std::vector<IFCExportBodyParams> measures;
    if (!ExporterIFCUtils::exportSlabAsExtrusion(session, &slab, trfSetter.get(), scope.setter->getPlacement(),
                                                 &placements, &shapes, &outlines, &measures))
        return {};
    std::vector<IFCAnyHandle> products;
    for (std::size_t i = 0; i < shapes.size(); ++i) {
        ProductAttributes attributes = getAttributes(slab);
        if (i > 0) attributes.globalId = ExporterIFCUtils::createGUID();
        attributes.placement = placements[i];
        attributes.representation = shapes[i];
        products.push_back(createProduct(session, kind, attributes));
        // Each piece needs its own wrapper, because exportHostObject only adds layers to the wrapper's first element.
        const auto wrapper = IFCAPIProductWrapper::create(scope.wrapper.get());
        wrapper->addElementForAPI(products[i], scope.setter->getLevelInfo(), &measures[i], true);
        ExporterIFCUtils::exportHostObject(session, &slab, wrapper.get(), scope.setter->getLevelId(),
                                           IFCLayerSetDirection::Axis3);
        if (i == 0) {
            for (const IFCLabel& finish : wrapper->getFinishMaterials()) scope.wrapper->addFinishMaterial(finish);
            continue;
        }
        output.writeTypeAndProperties(slab, kind, products[i]);
    }
    ExporterIFCUtils::exportExtrudedSlabOpenings(session, &slab, *scope.setter, products, outlines,
                                                 scope.wrapper.get());
    transaction.commit();
    return products[0];
}

// Writes a floor, ceiling or roof. If possible, a new roof becomes a container with slabs, unlike an imported one.
IFCAnyHandle writeSlab(Output& output, const Element& element, const ElementClass& kind, ProductScope& scope) {
    const auto& slab = dynamic_cast<const Slab&>(element);
    const bool needsContainer = kind.name.compareNoCase("IfcRoof") == 0 && !isImported(slab);
    const IFCAnyHandle product = needsContainer ? ExporterIFCUtils::exportRoofAsContainer(
                                                      output.session, kind.predefinedType, &slab, scope.wrapper.get())
                                                : writeExtrudedSlab(output, slab, kind, scope);
    return product.hasValue() ? product : writeAnyProduct(output, slab, kind, scope);
}
