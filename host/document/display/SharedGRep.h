// Graphics with copy-on-write: copies of a SharedGRep share one GRep until it is changed through one of them.
#pragma once

#include "host/document/display/GGroup.h"

class SharedGRep {
public:
    SharedGRep() = default;
    // Takes ownership of the graphics. If a document keeps them, modules must use this class instead of creating a
    // std::shared_ptr: the document may outlive the module, whose code would have to delete the graphics.
    explicit SharedGRep(std::unique_ptr<GRep> graphics);

    // Returns the graphics, or null if there are none.
    const GRep* get() const { return graphics_.get(); }
    const std::shared_ptr<const GRep>& share() const { return graphics_; }
    // Returns graphics that can be changed without affecting other elements. Don't keep the reference: other elements
    // may share the graphics later, and would change, too.
    GRep& getForWrite();
    // Adds the graphics to `rep`, which then shares them, and gets their style and object type.
    void addTo(GRep& rep) const;

private:
    std::shared_ptr<const GRep> graphics_;
};
