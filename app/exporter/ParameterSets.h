// What an element has brought from a file, as it was there: set, name, type and unit. What users have added themselves is in
// the set "User Parameters".
#pragma once

#include <map>

#include "ExporterIFC.h"

class Element;

// Equal sets are shared by all who say the same; write() makes the relations.
class ParameterSets {
public:
    explicit ParameterSets(ExporterIFC& session) : session_(session) {}

    void add(const Element& element, const IFCAnyHandle& object);
    void write();

private:
    struct Set { AString name; std::set<IFCAnyHandle> properties, objects; };
    ExporterIFC& session_;
    std::map<AString, Set> sets_;                     // by all that they say
    std::map<AString, IFCAnyHandle> properties_;      // likewise
};
