// Graphics that are kept as they were given, for elements that have no other recipe. Copies share them
// until one changes.
#pragma once

#include "host/document/display/GGroup.h"

class SharedGRep {
public:
    SharedGRep() = default;
    // Who deletes shared graphics is decided where they are first shared. Here that is the host, for a document
    // outlives the module that drew what is in it. So modules share theirs in no other way.
    explicit SharedGRep(std::unique_ptr<GRep> graphics);

    // Null when there are none.
    const GRep* get() const { return graphics_.get(); }
    const std::shared_ptr<const GRep>& share() const { return graphics_; }
    // To be changed at once: whoever looks at the graphics afterwards keeps what is there then.
    GRep& getForWrite();
    // As a part of others.
    void addTo(GRep& rep) const;

private:
    std::shared_ptr<const GRep> graphics_;
};
