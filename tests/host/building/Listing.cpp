#include "tests/host/building/Listing.h"

#include "host/document/display/GGroup.h"
#include "host/document/model/BuiltInCategories.h"
#include "host/elements/sketch/DatumPlane.h"

namespace {

std::string getLabel(const Element& element) {
    const Element* type = element.getDocument()->getElement(element.getTypeId());
    const AString name = element.getName();
    return (name.empty() && type ? type->getName() : name).toUtf8();
}

// Returns a line about the element, or an empty text if it has no graphics.
std::string listElement(const Element& element) {
    BBox box;
    const GRep* rep = element.getGRep();
    if (!rep || rep->getBBox(box)) return {};
    char line[256];
    std::snprintf(line, sizeof line, "  %-14s %4d %-14s from %7.2f,%7.2f,%7.2f to %7.2f,%7.2f,%7.2f   volume %9.2f\n",
                  element.getClassName().toUtf8().c_str(), element.getId().asInt(), getLabel(element).c_str(),
                  box.min.x, box.min.y, box.min.z, box.max.x, box.max.y, box.max.z, rep->getVolume());
    return line;
}

}    // namespace

std::string listBuilding(const ADocument& document) {
    std::string listing;
    for (const Level* level : findAllLevels(document)) {
        char title[128];
        std::snprintf(title, sizeof title, "%s, at %.2f\n", level->getName().toUtf8().c_str(), level->getElevation());
        listing += title;
        for (const Element* element : document.getElements<Element>())
            if (element->findLevelId() == level->getId()) listing += listElement(*element);
    }
    return listing;
}
