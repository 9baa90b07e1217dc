// A hole that an imported wall, floor or roof will have. Where it can, it becomes an opening that users can pull about;
// recesses, and holes of other shapes, are cut by a void.
#pragma once

#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/ProductShape.h"

class HostObj;

class OpeningElementCreator final : public ElementCreator {
public:
    OpeningElementCreator(AString globalId, ElementCreatorId host, ProductShape shape)
        : ElementCreator(std::move(globalId)), host_(host), shape_(std::move(shape)) {}
    ~OpeningElementCreator() override;

    // Never a hole through, whatever it looks like.
    void setRecess(bool isRecess) { isRecess_ = isRecess; }

    // A door or window stands in it. When that is cut out of the host by itself, there is nothing left to do here.
    void addFilling(ElementCreatorId filling) { fillings_.push_back(filling); }

    CreationPass getPass() const override { return CreationPass::Openings; }
    bool isValid() const override { return !shape_.isEmpty(); }

private:
    Err createInternal() override;
    bool isCutByFilling(const HostObj& host) const;
    bool meetsHost() const;
    bool cutByOpening(HostObj& host, const IFCImportExtrusionData& solid);
    Err cutByVoids(HostObj& host);

    ElementCreatorId host_;
    ProductShape shape_;
    bool isRecess_ = false;
    std::vector<ElementCreatorId> fillings_;
};
