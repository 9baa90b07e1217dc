#include "host/elements/sketch/DatumPlane.h"

#include <algorithm>

#include "host/document/model/BuiltInCategories.h"

DatumPlane::~DatumPlane() = default;
Level::~Level() = default;
RefPlane::~RefPlane() = default;

void DatumPlane::setPlane(const Plane& plane) {
    change();
    plane_ = plane;
}

Level::Level(const AString& name, double elevation) : ElementKind(Plane()) {
    setName(name);
    setCategoryId(OST_Levels);
    setElevation(elevation);
}

void Level::setElevation(double elevation) {
    if (vecIsFinite({0, 0, elevation})) setPlane(Plane({0, 0, 1}, {0, 0, elevation}));
}

std::vector<Level*> findAllLevels(const ADocument& document) {
    std::vector<Level*> levels = document.getElements<Level>();
    std::stable_sort(levels.begin(), levels.end(),
                     [](const Level* a, const Level* b) { return a->getElevation() < b->getElevation(); });
    return levels;
}

RefPlane::RefPlane(const Plane& plane) : ElementKind(plane) {}
