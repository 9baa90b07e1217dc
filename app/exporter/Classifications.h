// Which classes elements belong to, in systems like DIN 277. An import keeps them as parameters: that of a system has a
// line for each class, as in "721: Store rooms".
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
