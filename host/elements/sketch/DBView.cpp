#include "host/elements/sketch/DBView.h"

#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/Names.h"
#include "host/elements/sketch/DatumPlane.h"

DBView::~DBView() = default;
DBViewPlan::~DBViewPlan() = default;

DBView::DBView(Type type) : type_(type) { setCategoryId(OST_Views); }

const GRep* DBView::getGRep(ElementId id) const {
    const Element* element = getDocument()->getElement(id);
    return element && (!element->isElementViewSpecific() || element->getOwnerDBViewId() == getId()) ? element->getGRep()
                                                                                                    : nullptr;
}

void DBView::renameView(const AString& name) {
    if (getDocument() && getName().empty()) return setName(makeNameUnique<DBView>(*getDocument(), name));
    setName(makeNameUnique(name, [this](const AString& candidate) {
        return candidate == getName() || !getDocument() || isNameFree<DBView>(*getDocument(), candidate);
    }));
}

DBViewPlan::DBViewPlan(ElementId level) : ElementKind(FloorPlan) { setAssocLevelId(level); }

DBViewPlan* DBViewPlan::create(ADocument& document, ElementId level, const AString& name) {
    if (!document.getElementAs<Level>(level)) return nullptr;
    DBViewPlan& view = document.add(std::make_unique<DBViewPlan>(level));
    view.renameView(name);
    return &view;
}

double DBViewPlan::getLevelElevation() const {
    const auto* level = getDocument()->getElementAs<Level>(getAssocLevelId());
    return level ? level->getElevation() : 0;
}

std::vector<ElementId> getViewsForLevel(const ADocument& document, ElementId level) {
    std::vector<ElementId> views;
    for (const DBView* view : document.getElements<DBView>())
        if (view->getAssocLevelId() == level) views.push_back(view->getId());
    return views;
}

ElementId findDBViewByLevel(const ADocument& document, DBView::Type type, ElementId level) {
    for (ElementId id : getViewsForLevel(document, level))
        if (document.getElementAs<DBView>(id)->getViewType() == type) return id;
    return {};
}
