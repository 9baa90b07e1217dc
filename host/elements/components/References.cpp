#include "host/elements/components/References.h"

#include "host/elements/sketch/Sketch.h"
#include "host/geometry/solids/Geometry.h"

ConnectorElem::~ConnectorElem() = default;
Dimension::~Dimension() = default;

std::unique_ptr<GCurve> getReferencedCurve(const ADocument& document, const GeomRef& ref) {
    const Element* element = document.getElement(ref.elementId);
    if (const auto* drawn = dynamic_cast<const CurveElem*>(element))
        return drawn->getCurve() ? drawn->getCurve()->copy() : nullptr;
    const Geometry* solid = element && ref.edgeId >= 0 ? element->getGeometry() : nullptr;
    if (!solid) return nullptr;
    for (const Edge& edge : solid->edges())
        if (edge.getId() == ref.edgeId) return edge.convertToCrv();
    return nullptr;
}

ConnectorElem::ConnectorElem(ConnectorDomainType domain, int systemClassification, const Trf& placement,
                             const GeomRef& face)
    : domain_(domain), systemClassification_(systemClassification), placement_(placement), face_(face) {}

void ConnectorElem::setLinkedId(ElementId id) {
    change();
    linkedId_ = id;
}

Err ConnectorElem::linkConnectors(ADocument& document, ElementId firstId, ElementId secondId) {
    auto* first = document.getElementAs<ConnectorElem>(firstId);
    auto* second = document.getElementAs<ConnectorElem>(secondId);
    if (!first || !second || first == second || first->domain_ != second->domain_ ||
        first->domain_ == ConnectorDomainType::None)
        return kBadInput;
    for (const ConnectorElem* connector : {first, second})
        if (auto* former = document.getElementAs<ConnectorElem>(connector->linkedId_)) former->setLinkedId({});
    first->setLinkedId(secondId);
    second->setLinkedId(firstId);
    return 0;
}

static std::optional<Trf> findPlacementOnFace(const ADocument& document, const GeomRef& ref) {
    const Element* element = document.getElement(ref.elementId);
    const Geometry* solid = element ? element->getGeometry() : nullptr;
    const Face* face = solid ? solid->getFaceById(ref.faceId) : nullptr;
    if (!face || !face->isPlanar()) return {};
    const XYZ outwards = face->getOutwardNormal();
    XYZ xAxis = vecCross(std::abs(outwards.z) < 0.9 ? XYZ(0, 0, 1) : XYZ(0, 1, 0), outwards);
    if (vecUnit(xAxis)) return {};
    return Trf(xAxis, vecCross(outwards, xAxis), outwards, face->evaluateAtCenterOfEnvelope().point);
}

Trf ConnectorElem::getPlacement() const {
    const std::optional<Trf> onFace = getDocument() ? findPlacementOnFace(*getDocument(), face_) : std::nullopt;
    return onFace.value_or(placement_);
}

Err createConnectorElemForIFC(ADocument& document, const GeomRef& face, const GeomRef&, ConnectorDomainType domain,
                              int systemClassification, int, ElementId& connectorId) {
    const std::optional<Trf> placement = findPlacementOnFace(document, face);
    if (!placement) return 1;
    connectorId = document.add(std::make_unique<ConnectorElem>(domain, systemClassification, *placement, face)).getId();
    return 0;
}

void ConnectorElem::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    parents.push_back(face_.elementId);
}

Dimension::Dimension(Kind kind, std::vector<GeomRef> refs, const XYZ& position)
    : kind_(kind), refs_(std::move(refs)), position_(position) {}

void Dimension::setPlane(const Plane& plane) {
    change();
    plane_ = plane;
}

void Dimension::setSegParamId(ElementId id) {
    change();
    paramId_ = id;
}

void Dimension::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    for (const GeomRef& ref : refs_) parents.push_back(ref.elementId);
}
