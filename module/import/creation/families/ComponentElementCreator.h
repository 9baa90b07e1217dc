// The family of furniture, machines and whatever else shows one shape in many places.
#pragma once

#include "module/import/creation/families/FamilyElementCreator.h"

struct ComponentData {
    AString name;          // of the family
    int number = 0;        // of the first product in the file
    ElementId category;
    ProductShape shape;
    std::vector<ProductDrawing> drawings;
};

class ComponentElementCreator final : public FamilyElementCreator {
public:
    explicit ComponentElementCreator(ComponentData data) : FamilyElementCreator(data.name, data.number), data_(std::move(data)) {}
    ~ComponentElementCreator() override;

    bool isValid() const override { return !data_.shape.isEmpty(); }

private:
    ElementId getFamilyCategoryId() const override { return data_.category; }
    Err fill(ElementCreatorSet& set, Family& family, FamilySymbol& symbol) override;

    ComponentData data_;
};
