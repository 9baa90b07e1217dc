#include "host/elements/components/References.h"

ConnectorElem::~ConnectorElem() = default;
Dimension::~Dimension() = default;

ConnectorElem::ConnectorElem(ConnectorDomainType domain, int systemClassification, const Trf& placement, const GeomRef& face)
    : domain_(domain), system_(systemClassification), placement_(placement), face_(face) {}

void ConnectorElem::setLinkedId(ElementId id) {
    change();
    linkedId_ = id;
}

Err ConnectorElem::linkConnectors(ADocument& document, ElementId firstId, ElementId secondId) {
    auto* first = document.getElementAs<ConnectorElem>(firstId);
    auto* second = document.getElementAs<ConnectorElem>(secondId);
    if (!first || !second || first == second || first->domain_ != second->domain_ || first->domain_ == ConnectorDomainType::None) return 5;
    for (const ConnectorElem* connector : {first, second})
        if (auto* former = document.getElementAs<ConnectorElem>(connector->linkedId_)) former->setLinkedId({});
    first->setLinkedId(secondId);
    second->setLinkedId(firstId);
    return 0;
}

void ConnectorElem::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    parents.push_back(face_.elementId);
}

Dimension::Dimension(Kind kind, std::vector<GeomRef> refs, const XYZ& position) : kind_(kind), refs_(std::move(refs)), position_(position) {}

void Dimension::setSegParamId(ElementId id) {
    change();
    paramId_ = id;
}

void Dimension::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    for (const GeomRef& ref : refs_) parents.push_back(ref.elementId);
}
