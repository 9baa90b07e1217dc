// A component that stands in the building.
//
//   FamilyInstance& chair = FamilyInstance::create(document, symbol, placement, level);
//   chair.getTrf();                                            // the placement, while nobody moves chair or level
#pragma once

#include <optional>

#include "host/components/Family.h"
#include "host/components/Instance.h"

enum class StructuralType { None = 0, Beam = 1, Brace = 2, Column = 3, Footing = 4 };

// A height that follows a level.
struct FamilyLevelRef {
    ElementId levelId;
    double offset = 0;
};

class FamilyInstance final : public ElementKind<FamilyInstance, Instance> {
public:
    explicit FamilyInstance(ElementId symbol);
    ~FamilyInstance() override;

    static FamilyInstance& create(ADocument& document, const FamilySymbol& symbol, const Trf& trf, ElementId level = {});

    AString getName() const override;                          // the symbol's, until it has one of its own
    ElementId getCategoryId() const override;                  // the family's
    FamilySymbol* getComputedSymbol() const;                   // null when it has none
    XYZ getInstanceOrigin() const { return getTrf().origin; }

    StructuralType getStructType() const { return structuralType_; }
    void setStructType(StructuralType type);
    bool isInvisible() const { return isInvisible_; }          // left out of exports
    void setIsInvisible(bool isInvisible);

    // --- columns ---
    // Stretches the column upwards until it ends there; without one it is as high as its symbol. Fails for an end that
    // isn't above the column's origin.
    Err setTop(const FamilyLevelRef& top);
    const std::optional<FamilyLevelRef>& getTop() const { return top_; }
    // Whether its shape isn't the symbol's, so that an export has to take the instance's own graphics.
    bool hasOwnGeometry() const { return getStretch() != 1; }

protected:
    Err makeGRep(GRep& rep) const override;
    std::span<const KindParameter> getKindParameters() const override;
    void listParents(std::vector<ElementId>& parents) const override;

private:
    double getSymbolHeight() const;
    double getStretch() const;

    StructuralType structuralType_ = StructuralType::None;
    bool isInvisible_ = false;
    std::optional<FamilyLevelRef> top_;
};
