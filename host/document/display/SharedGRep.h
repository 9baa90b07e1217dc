// Graphics that are stored as given, for elements that can't compute them. Copies share them until one changes.
#pragma once

#include "host/document/display/GGroup.h"

class SharedGRep {
public:
    SharedGRep() = default;
    // Takes ownership of the graphics. Modules must use this class to share graphics that a document keeps: the library
    // that first shares them has the code that deletes them. That must be the host, because a document may outlive the
    // modules that drew its contents.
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
