#include "host/document/model/GeomSteps.h"

#include "host/document/model/Element.h"
#include "host/geometry/solids/Geometry.h"

std::vector<const Face*> getFacesOfStep(const Geometry& solid, const GeomStep& step) {
    std::vector<const Face*> faces;
    for (const Face& face : solid.faces())
        if (face.getHist().madeBy == step.elementId.asInt()) faces.push_back(&face);
    return faces;
}

std::vector<const Face*> getFacesOfStep(const Element& element, const GeomStep& step) {
    const Geometry* solid = element.getGeometry();
    return solid ? getFacesOfStep(*solid, step) : std::vector<const Face*>();
}

void GeomStepList::add(GeomStep step) {
    const auto getListType = [](GeomStep::Kind kind) {
        switch (kind) {
            case GeomStep::Base:
            case GeomStep::JoinEnd: return GStepType::Body;
            case GeomStep::TrimAtSlab:
            case GeomStep::SketchCutout: return GStepType::Shape;
            case GeomStep::ComponentCutout:
            case GeomStep::RectOpening:
            case GeomStep::BodyCutout: return GStepType::Cuts;
            case GeomStep::Groove: return GStepType::Sweeps;
        }
        return GStepType::Body;
    };
    lists_[static_cast<int>(getListType(step.kind)) - 1].push_back(step);
}

GeomStepList Element::getGeomSteps() const { return {}; }
std::unique_ptr<ExtrusionHelper> Element::getExtrusionHelper() const { return nullptr; }
