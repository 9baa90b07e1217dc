#include "host/elements/components/NewFamily.h"

#include "host/document/model/BuiltInCategories.h"
#include "host/elements/shells/VWall.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"

namespace {

constexpr double kStoreyHeight = 10, kWallLength = 20, kWallWidth = 0.5;

// Adds a level and its plan. The plan may have the same name as those of other families.
void addLevelWithPlan(ADocument& document, Family& family) {
    const Level& level = document.add(std::make_unique<Level>("Reference Level", 0));
    family.addDummyRef(level.getId());
    DBViewPlan& plan = document.add(std::make_unique<DBViewPlan>(level.getId()));
    plan.setName(level.getName());
    plan.setOwnerFamilyId(family.getId());
    SketchPlane& sketchPlane = document.add(std::make_unique<SketchPlane>(plan.getId()));
    sketchPlane.setOwnerDBView(plan.getId());
    (void)registerElementWithFamily(document, family.getId(), sketchPlane.getId());    // can't fail: both are new
}

void addWall(ADocument& document, Family& family) {
    BasicWallType& type = document.add(std::make_unique<BasicWallType>(kWallWidth));
    type.setOwnerFamilyId(family.getId());
    auto line = std::make_unique<GLine>(XYZ(-kWallLength / 2, 0, 0), XYZ(kWallLength / 2, 0, 0));
    family.addDummyRef(
        makeNewWall(document, std::move(line), type.getId(), family.getDummyRefId(0), kStoreyHeight)->getId());
}

}    // namespace

Family& createEmptyFamilyOfCategoryInDocument(ADocument& document, ElementId category, const AString& name) {
    Family& family = document.add(std::make_unique<Family>(name, category));
    addLevelWithPlan(document, family);
    if (category == OST_Doors || category == OST_Windows) addWall(document, family);
    if (category == OST_Columns || category == OST_StructuralColumns)
        family.addDummyRef(document.add(std::make_unique<Level>("Upper Reference Level", kStoreyHeight)).getId());
    family.createSymbol();
    return family;
}

VWall* findHostWallInFamily(const Family& family) {
    for (ElementId id : family.getDummyRefIds())
        if (auto* wall = family.getDocument()->getElementAs<VWall>(id)) return wall;
    return nullptr;
}
