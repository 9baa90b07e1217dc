#include "IFCExportBodyParams.h"
#include "IFCFamilyInstanceExtrusion.h"
#include "app/exporter/ProductWriters.h"
#include "app/exporter/StoreyPieces.h"
#include "host/elements/components/FamilyInstance.h"

// Places a column's piece on one storey, and writes its body. If possible, this is extruded from the family's profile,
// in the column's own coordinate system. Otherwise, it is made from the column's geometry.
static IFCAnyHandle writeColumnBody(ExporterIFC& session, const FamilyInstance& column, const GRep& graphics,
                                    const StoreyPiece& piece, ProductScope& scope, IFCExportBodyParams& measures) {
    const IFCFamilyInstanceExtrusionExportResults extruded =
        ExporterIFCUtils::exportFamilyInstanceAsExtrusion(session, &column, false, &piece.heights, &measures);
    const bool isExtruded = extruded.extrusion.hasValue();
    const Trf placement = Trf::concatTrf(column.getTrf(), Trf::translation(extruded.extraOffset));
    scope.place(column, {.symbolTrf = isExtruded ? &placement : nullptr, .level = piece.level});
    measures.setLocalPlacement(scope.setter->getPlacement());
    return isExtruded ? extruded.extrusion
                      : ExporterIFCUtils::createBodyRepresentation(session, &column, &graphics, &measures,
                                                                   &piece.heights, "IfcColumn");
}

IFCAnyHandle writeColumnByStorey(Output& output, const Element& element, const ElementClass& kind) {
    ExporterIFC& session = output.session;
    BBox box;
    const auto* const column = dynamic_cast<const FamilyInstance*>(&element);
    const GRep* const graphics = session.splitWallsAndColumns() && column ? column->getGRep() : nullptr;
    if (!graphics || kind.name.compareNoCase("IfcColumn") || graphics->getBBox(box)) return {};
    const std::vector<StoreyPiece> pieces =
        findStoreyPieces(session, element, {element.getAssocLevelId()}, box.min.z, box.max.z);
    if (pieces.size() < 2) return {};

    const OwnerReturn<GRep> uncut = ExporterIFCUtils::getGraphicsWithoutOpenings(column);
    struct Body {
        IFCAnyHandle shape;
        IFCExportBodyParams measures;
    };
    std::vector<Body> bodies;
    ProductScope scope(session, element);
    for (const StoreyPiece& piece : pieces) {
        IFCExportBodyParams measures;
        const IFCAnyHandle shape =
            writeColumnBody(session, *column, uncut ? *uncut : *graphics, piece, scope, measures);
        if (!shape.hasValue()) return {};    // the caller then writes the whole column
        bodies.push_back({shape, measures});
    }
    std::vector<IFCAnyHandle> products;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const auto& [level, heights] = pieces[i];
        scope.place(*column, {.level = level});
        ProductAttributes attributes = getAttributes(element);    // only the first piece has the column's GlobalId
        attributes.placement = bodies[i].measures.getLocalPlacement();
        attributes.representation = session.getFileOwner().createProductDefinitionShape({}, {}, {bodies[i].shape});
        const IFCAnyHandle product = products.emplace_back(createProduct(session, kind, attributes));
        scope.wrapper->addElementForAPI(product, scope.setter->getLevelInfo(), &bodies[i].measures, true);
        output.materials.add(element, product);
        ExporterIFCUtils::addOpeningsToElement(session, product, column, *scope.setter, *scope.wrapper, &heights);
        addDrawingsOfPiece(session, *column, product, heights, i == 0);
    }
    output.elementProperties.write(element, products[0], *scope.wrapper);
    scope.transaction.commit();
    for (const IFCAnyHandle& product : products) output.writeTypeAndProperties(element, kind, product);
    return output.products[element.getId()] = products[0];
}
