// What families keep for others to connect to, and the dimensions that were drawn in them, as data: nothing here moves
// or sizes anything.
#pragma once

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/GCurve.h"

// A piece of another element.
struct GeomRef {
    ElementId elementId;
    int faceId = -1, edgeId = -1;    // -1 is the whole element, as for a level
    friend bool operator==(const GeomRef&, const GeomRef&) = default;
};

// A copy of the edge or curve element that the reference names; null when it names none.
std::unique_ptr<GCurve> getReferencedCurve(const ADocument& document, const GeomRef& ref);

enum class ConnectorDomainType { None = 0, Hvac = 1, Electrical = 2, Piping = 3, CableTray = 4 };

// Where ducts, pipes or cables go on: at the origin of its placement, along the z axis. One on a face stays in
// the middle of it.
class ConnectorElem final : public ElementKind<ConnectorElem> {
public:
    ConnectorElem(ConnectorDomainType domain, int systemClassification, const Trf& placement, const GeomRef& face = {});
    ~ConnectorElem() override;

    ConnectorDomainType getDomain() const { return domain_; }
    int getSystemClassification() const { return system_; }
    Trf getPlacement() const;
    const GeomRef& getFace() const { return face_; }

    // Fails, and changes nothing, for connectors without a domain or of different ones. Former links of both end.
    static Err linkConnectors(ADocument& document, ElementId first, ElementId second);
    ElementId getLinkedId() const { return linkedId_; }    // -1 for none

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    void setLinkedId(ElementId id);

    ConnectorDomainType domain_;
    int system_;
    Trf placement_;
    GeomRef face_;
    ElementId linkedId_;
};

// In the middle of a planar face, with its z axis outwards. The edge loop and the number before the result say nothing
// here. Fails when there is no such face.
Err createConnectorElemForIFC(ADocument& document, const GeomRef& plane, const GeomRef& edgeLoop,
                              ConnectorDomainType domain, int systemClassification, int unread, ElementId& made);

class Dimension final : public ElementKind<Dimension> {
public:
    enum Kind { Linear, Angular, ArcLength, Radial };

    Dimension(Kind kind, std::vector<GeomRef> refs, const XYZ& position);
    ~Dimension() override;

    Kind getKind() const { return kind_; }
    const std::vector<GeomRef>& getRefs() const { return refs_; }
    const XYZ& getPosition() const { return position_; }
    // In which it is drawn. A linear dimension measures along its x axis.
    const Plane& getPlane() const { return plane_; }
    void setPlane(const Plane& plane);
    // The family parameter that the dimension stands for, or -1.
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
