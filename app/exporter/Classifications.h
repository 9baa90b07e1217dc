// Writes the classifications of elements, for example by DIN 277. An import keeps them in a parameter for each system,
// with a line for each class: "721: Store rooms".
#pragma once

#include <map>
#include <set>

#include "ExporterIFC.h"

class Classifications {
public:
    void add(const AString& system, const AString& classes, const IFCAnyHandle& object);
    void write(ExporterIFC& session) const;

private:
    std::map<std::pair<AString, AString>, std::set<IFCAnyHandle>> objects_;    // by system and class
};
