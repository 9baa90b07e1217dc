// Connectors and dimensions of families. They don't change the family's geometry.
#pragma once

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/GCurve.h"

// A reference to an element, or to a face or an edge of it.
struct GeomRef {
    ElementId elementId;
    int faceId = -1, edgeId = -1;    // both -1 for the whole element, such as a curve
    friend bool operator==(const GeomRef&, const GeomRef&) = default;
};

// Returns a copy of the referenced edge or curve, or null.
std::unique_ptr<GCurve> getReferencedCurve(const ADocument& document, const GeomRef& ref);

enum class ConnectorDomainType { None = 0, Hvac = 1, Electrical = 2, Piping = 3, CableTray = 4 };

// An end where ducts, pipes or cables connect: at the origin of its placement, along the z axis. A connector on a face
// stays in the middle of the face.
class ConnectorElem final : public ElementKind<ConnectorElem> {
public:
    ConnectorElem(ConnectorDomainType domain, int systemClassification, const Trf& placement, const GeomRef& face = {});
    ~ConnectorElem() override;

    ConnectorDomainType getDomain() const { return domain_; }
    int getSystemClassification() const { return systemClassification_; }
    Trf getPlacement() const;

    // Links two connectors in place of their former links. Fails, and changes nothing, unless they are different
    // connectors of the same domain. Connectors without a domain can't be linked.
    static Err linkConnectors(ADocument& document, ElementId first, ElementId second);
    ElementId getLinkedId() const { return linkedId_; }    // -1 for none

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    void setLinkedId(ElementId id);

    ConnectorDomainType domain_;
    int systemClassification_;
    Trf placement_;
    GeomRef face_;
    ElementId linkedId_;
};

// Makes a connector in the middle of a planar face, with its z axis outwards. `edgeLoop` and `unused` are ignored.
// Fails if there is no such face.
Err createConnectorElemForIFC(ADocument& document, const GeomRef& face, const GeomRef& edgeLoop,
                              ConnectorDomainType domain, int systemClassification, int unused, ElementId& connectorId);

class Dimension final : public ElementKind<Dimension> {
public:
    enum Kind { Linear, Angular, ArcLength, Radial };

    Dimension(Kind kind, std::vector<GeomRef> refs, const XYZ& position);
    ~Dimension() override;

    Kind getKind() const { return kind_; }
    const std::vector<GeomRef>& getRefs() const { return refs_; }
    const XYZ& getPosition() const { return position_; }
    // The plane in which it is drawn. A linear dimension measures along the plane's x axis.
    const Plane& getPlane() const { return plane_; }
    void setPlane(const Plane& plane);
    // The parameter that the dimension is labelled with, or -1.
    ElementId getSegParamId() const { return paramId_; }
    void setSegParamId(ElementId id);

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    Kind kind_;
    std::vector<GeomRef> refs_;
    XYZ position_;
    Plane plane_;
    ElementId paramId_;
};
