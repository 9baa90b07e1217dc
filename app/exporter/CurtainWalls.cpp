#include "app/exporter/ProductWriters.h"
#include "host/elements/shells/HostObj.h"

// Lets the module write a curtain wall or glazed roof with its parts. Adds their imported properties, and those that
// users have added.
IFCAnyHandle writeCurtainWall(Output& output, const HostObj& curtain) {
    ProductScope scope(output.session, curtain);
    if (ExporterIFCUtils::exportCurtainElement(output.session, &curtain, scope.wrapper.get())) return {};
    const IFCAnyHandle wall = scope.wrapper->getAnElementForAPI();
    output.session.exportElementProperties(&curtain, scope.wrapper.get());
    scope.transaction.commit();
    output.products[curtain.getId()] = wall;
    const auto addProperties = [&](const Element& element, const IFCAnyHandle& product) {
        output.parameterSets.add({&element, output.document.getElement(element.getTypeId())}, product);
    };
    addProperties(curtain, wall);
    for (const ElementId id : ExporterIFCUtils::getLegacyCurtainSubElements(&curtain))
        if (const IFCAnyHandle part = output.session.findSpaceBoundingElementHandle(id, {}); part.hasValue())
            addProperties(*output.document.getElement(id), part);
    return wall;
}
