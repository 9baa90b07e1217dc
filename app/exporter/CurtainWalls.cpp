#include "app/exporter/ProductWriters.h"
#include "host/elements/shells/HostObj.h"

// Lets the module write a curtain wall or glazed roof with its parts. Adds their imported properties, and those that
// users have added.
IFCAnyHandle writeCurtainWall(Output& output, const HostObj& curtainWall) {
    ProductScope scope(output.session, curtainWall);
    if (ExporterIFCUtils::exportCurtainElement(output.session, &curtainWall, scope.wrapper.get())) return {};
    const IFCAnyHandle wallProduct = scope.wrapper->getAnElementForAPI();
    output.session.exportElementProperties(&curtainWall, scope.wrapper.get());
    scope.transaction.commit();
    output.products[curtainWall.getId()] = wallProduct;
    const auto addProperties = [&](const Element& element, const IFCAnyHandle& product) {
        output.parameterSets.add({&element, output.document.getElement(element.getTypeId())}, product);
    };
    addProperties(curtainWall, wallProduct);
    for (const ElementId id : ExporterIFCUtils::getLegacyCurtainSubElements(&curtainWall))
        if (const IFCAnyHandle part = output.session.findSpaceBoundingElementHandle(id, {}); part.hasValue())
            addProperties(*output.document.getElement(id), part);
    return wallProduct;
}
