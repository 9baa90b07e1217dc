// Creates a product that is an instance of a family, such as a door, window or beam; see FamilyElementCreator.h.
#pragma once

#include <optional>

#include "host/elements/components/FamilyInstance.h"
#include "module/import/creation/ElementCreator.h"

class InstanceElementCreator final : public ElementCreator {
public:
    InstanceElementCreator(AString globalId, IFCPropertyMap properties, ElementCreatorId family)
        : ElementCreator(std::move(globalId), std::move(properties)), family_(family) {}
    ~InstanceElementCreator() override;

    // Sets the transform from the product's coordinates to the model's. Only rotations and translations are valid.
    void setTransform(const Trf& trf) { trf_ = trf; }
    // Sets the creator of the instance's level. Without one, the instance gets the level of its host, if any.
    void setLevelCreatorId(ElementCreatorId id) { level_ = id; }
    // Sets the creator of the instance's host. Ignored unless that creates a wall, floor or roof.
    void setHostCreatorId(ElementCreatorId id) { host_ = id; }
    // Whether its openings go through the whole host, whatever their depth in the family.
    void setCutsThrough(bool cutsThrough) { cutsThrough_ = cutsThrough; }
    void setStructuralType(StructuralType type) { structuralType_ = type; }
    // Sets the elevation in the model, in feet, at which a column ends. The top then moves with the column's level.
    void setTopElevation(double elevation) { topElevation_ = elevation; }
    void setStructuralMaterial(ElementId material) { structuralMaterial_ = material; }

    bool isValid() const override;

private:
    Err createInternal() override;

    ElementCreatorId family_, level_ = defaultLevelCreatorId, host_ = invalidCreatorId;
    bool cutsThrough_ = false;
    Trf trf_;
    StructuralType structuralType_ = StructuralType::None;
    std::optional<double> topElevation_;
    ElementId structuralMaterial_;
};
