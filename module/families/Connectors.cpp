#include "module/families/AddToFamily.h"

Err KIVDataAPI::addConnectorElemToFamily(ADocument* document, const ZUDConnectorElemParams& parameters,
                                         ElementId* made) {
    return addToEditedFamily(document, {FamilyOperationType::AddConnector}, made, [&](const Element*& added) -> Err {
        const auto& [face, placement, domain, systemClassification, unread] = parameters;
        ElementId connector;
        if (face) {
            if (Err err =
                    createConnectorElemForIFC(*document, *face, {}, domain, systemClassification, unread, connector))
                return err;
            added = document->getElement(connector);
        } else if (placement.isConformal() &&
                   vecIsFinite(placement.origin)) {    // a connector needs a valid position and direction
            added = &document->add(std::make_unique<ConnectorElem>(domain, systemClassification, placement));
        }
        return 0;
    });
}

Err KIVDataAPI::linkConnectors(ADocument* document, ElementId first, ElementId second) {
    return document ? ConnectorElem::linkConnectors(*document, first, second) : Err(kBadInput);
}
