// Creates an opening in a host, such as a wall or floor. Users can resize simple openings. Others, such as recesses,
// are cut by voids.
#pragma once

#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/ProductShape.h"

class HostObj;

class OpeningElementCreator final : public ElementCreator {
public:
    OpeningElementCreator(AString globalId, ElementCreatorId host, ProductShape shape)
        : ElementCreator(std::move(globalId)), host_(host), shape_(std::move(shape)) {}
    ~OpeningElementCreator() override;

    void setRecess(bool isRecess) { isRecess_ = isRecess; }

    // Adds a door or window in the opening. If its family cuts the host, no opening is created.
    void addFilling(ElementCreatorId filling) { fillings_.push_back(filling); }

    CreationPass getPass() const override { return CreationPass::Openings; }
    bool isValid() const override { return !shape_.isEmpty(); }

private:
    Err createInternal() override;
    bool isCutByFilling(const HostObj& host) const;
    bool cutSimpleOpening(HostObj& host, const IFCImportExtrusionData& solid);
    Err cutWithVoids(HostObj& host);

    ElementCreatorId host_;
    ProductShape shape_;
    bool isRecess_ = false;
    std::vector<ElementCreatorId> fillings_;
};
