// Families on their way into the document, and their instances. Products of one shape share a family:
//
//   FamilyKey key{.name = "beam"};
//   key.add(representation.stepId());
//   const SharedFamily* known = set.findFamily(key);
//   const ElementCreatorId family = known ? known->creator : set.addFamily(key, std::make_unique<StructuralElementCreator>(…));
//   auto beam = std::make_unique<InstanceElementCreator>(globalId, properties, family);    // InstanceElementCreator.h
//   beam->setTransform(placement);
//
// The element of a family creator is the family's symbol.
#pragma once

#include "host/elements/components/Family.h"
#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/ProductShape.h"

class ImportSession;

class FamilyElementCreator : public ElementCreator {
public:
    ~FamilyElementCreator() override;

    CreationPass getPass() const final { return CreationPass::Families; }
    // From the family's coordinates to those of the product that it was made from. Holds once the family is created.
    const Trf& getTrfToProduct() const { return trfToProduct_; }

protected:
    // The name is kept apart from others by the number.
    FamilyElementCreator(AString name, int number) : name_(std::move(name)), number_(number) {}

    virtual ElementId getFamilyCategoryId() const = 0;
    // Elements that stay when the family can't be made.
    virtual void createNeeded() {}
    // Puts everything into the family, which comes as the host's template for its category; see NewFamily.h. When it
    // fails, no family is left.
    virtual Err fill(Family& family, FamilySymbol& symbol) = 0;
    void setTrfToProduct(const Trf& trf) { trfToProduct_ = trf; }

private:
    Err createInternal() final;

    AString name_;
    int number_;
    Trf trfToProduct_;
};

// Puts a shape into a family: extruded solids that can be edited, with their cuts, and everything else as an import
// symbol. Solids that users can't edit join the latter. Fails for a shape of which nothing can be made.
Err addShapeToFamily(Family& family, ProductShape shape, ImportSession& session,
                     const FamElemVisibility& visibility = FamElemVisibility(true));

// An import symbol for each, in a subcategory of its own.
Err addDrawingsToFamily(Family& family, std::vector<ProductDrawing> drawings, ImportSession& session);
