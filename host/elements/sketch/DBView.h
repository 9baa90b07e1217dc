// The views of a document, such as floor plans.
#pragma once

#include "host/document/model/ADocument.h"

class GRep;

class DBView : public Element {
public:
    enum Type { FloorPlan = 1, ThreeD = 3 };

    ~DBView() override;

    Type getViewType() const { return type_; }
    // Returns the graphics of an element, or null if it belongs to another view.
    const GRep* getGRep(ElementId element) const;
    // Renames the view, and adds a number to the name if another view has it.
    void renameView(const AString& name);

protected:
    explicit DBView(Type type);
    DBView(const DBView&) = default;
    DBView& operator=(const DBView&) = default;

private:
    Type type_;
};

class DBViewPlan final : public ElementKind<DBViewPlan, DBView> {
public:
    explicit DBViewPlan(ElementId level);
    ~DBViewPlan() override;

    // Returns null if there is no such level.
    static DBViewPlan* create(ADocument& document, ElementId level, const AString& name);
    double getLevelElevation() const;
};

std::vector<ElementId> getViewsForLevel(const ADocument& document, ElementId level);
ElementId findDBViewByLevel(const ADocument& document, DBView::Type type, ElementId level);    // -1 when there is none
