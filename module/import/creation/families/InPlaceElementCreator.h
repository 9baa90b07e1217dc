// Creates an in-place family from the shapes of a product. Users can edit most extruded solids; other shapes become an
// import symbol.
#pragma once

#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/ProductShape.h"

struct InPlaceProduct {
    AString globalId;
    ElementId category;
    ElementCreatorId level = defaultLevelCreatorId;    // the default means no level
    IFCPropertyMap properties;
    ProductShape shape;
    std::vector<ProductDrawing> drawings;
    Trf placement{};                       // the product's coordinate system in the model
    bool isOwnComponentOfGroup = false;    // holds what a group has besides its parts, such as drawings
};

// Creates an in-place family and its only instance, which becomes the creator's element.
class InPlaceElementCreator final : public ElementCreator {
public:
    explicit InPlaceElementCreator(InPlaceProduct product)
        : ElementCreator(std::move(product.globalId), std::move(product.properties)),
          product_(std::make_unique<InPlaceProduct>(std::move(product))) {}
    ~InPlaceElementCreator() override;

    CreationPass getPass() const override { return CreationPass::Families; }
    bool isValid() const override {
        return product_ &&
               (product_->isOwnComponentOfGroup || !product_->shape.isEmpty() || !product_->drawings.empty());
    }

private:
    Err createInternal() override;

    std::unique_ptr<InPlaceProduct> product_;    // null after createInternal
};
