// Creates the families of columns, beams, furniture, machines and other products that can share a shape.
#pragma once

#include "module/import/creation/families/FamilyElementCreator.h"

struct ComponentFamilyData {
    AString name;      // of the family
    int number = 0;    // the STEP number of the family's first product
    ElementId category;
    ProductShape shape;
    bool followsLevels = false;                   // for a vertical column of one uncut solid that begins at height 0
    bool hasMaterialParameters = false;           // with which users choose the materials of its solids
    std::vector<ProductDrawing> drawings = {};    // in the coordinates of the shape
};

// Creates the family of a product, which needn't be structural.
class StructuralElementCreator final : public FamilyElementCreator {
public:
    explicit StructuralElementCreator(ComponentFamilyData data)
        : FamilyElementCreator(data.name, data.number), data_(std::move(data)) {}
    ~StructuralElementCreator() override;

    bool isValid() const override { return !data_.shape.isEmpty(); }

private:
    ElementId getFamilyCategoryId() const override { return data_.category; }
    Err fill(Family& family, FamilySymbol& symbol) override;

    ComponentFamilyData data_;
};
