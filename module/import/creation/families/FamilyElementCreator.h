// The base of creators for families. Products with the same shape share a family:
//
//   FamilyKey key{.name = "beam"};
//   key.add(representation.stepId());
//   const SharedFamily* known = set.findFamily(key);
//   const ElementCreatorId family =
//       known ? known->creator : set.addFamily(key, std::make_unique<StructuralElementCreator>(…));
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
    // Returns the transform from the family's coordinates to those of its first product. Valid once the family exists.
    const Trf& getTrfToProduct() const { return trfToProduct_; }

protected:
    // If the name is taken, the number is appended or, if that name is taken as well, another number.
    FamilyElementCreator(AString familyName, int number) : familyName_(std::move(familyName)), number_(number) {}

    virtual ElementId getFamilyCategoryId() const = 0;
    // Creates elements that must remain if the family can't be created.
    virtual void createPrerequisites() {}
    // Fills the family, which has the reference elements of its category (see NewFamily.h). If this fails, the family
    // is removed.
    virtual Err fill(Family& family, FamilySymbol& symbol) = 0;
    void setTrfToProduct(const Trf& trf) { trfToProduct_ = trf; }

private:
    Err createInternal() final;

    AString familyName_;
    int number_;
    Trf trfToProduct_;
};

// Adds a shape to a family: extruded solids as editable ones with their cuts, if possible, and other geometry as an
// import symbol. Also stores the shape's openings. Fails if nothing can be created from a shape that isn't empty.
Err addShapeToFamily(Family& family, ProductShape shape, ImportSession& session,
                     const FamElemVisibility& visibility = FamElemVisibility(true));

// Adds an import symbol for each drawing, in the subcategory for its purpose.
Err addDrawingsToFamily(Family& family, std::vector<ProductDrawing> drawings, ImportSession& session);
