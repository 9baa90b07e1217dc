// A door, window or structural member on its way to becoming an instance of a family; see FamilyElementCreator.h.
#pragma once

#include <optional>

#include "host/elements/components/FamilyInstance.h"
#include "module/import/creation/ElementCreator.h"

class InstanceElementCreator final : public ElementCreator {
public:
    InstanceElementCreator(AString globalId, IFCPropertyMap properties, ElementCreatorId family)
        : ElementCreator(std::move(globalId), std::move(properties)), family_(family) {}
    ~InstanceElementCreator() override;

    // From the coordinates of the product to the model's. It may only turn and move: anything else is
    // no valid instance.
    void setTransform(const Trf& trf) { trf_ = trf; }
    // Without a storey it stands on no level.
    void setLevelCreatorId(ElementCreatorId id) { level_ = id; }
    // What it cuts a hole into, as long as that is a wall, floor or roof in the end.
    void setHostCreatorId(ElementCreatorId id) { host_ = id; }
    // Its holes go through the host, however deep they are drawn in the family.
    void setCutsThrough(bool cutsThrough) { cutsThrough_ = cutsThrough; }
    void setStructuralType(StructuralType type) { structuralType_ = type; }
    // Where a column ends, in the model. From then on it follows its level.
    void setTop(double height) { top_ = height; }
    void setStructuralMaterial(ElementId material) { structuralMaterial_ = material; }

    bool isValid() const override;

private:
    Err createInternal() override;

    ElementCreatorId family_, level_ = defaultLevelCreatorId, host_ = invalidCreatorId;
    bool cutsThrough_ = false;
    Trf trf_;
    StructuralType structuralType_ = StructuralType::None;
    std::optional<double> top_;
    ElementId structuralMaterial_;
};
