// The properties that an element has brought from a file, as they were there: set, name, type and unit.
#pragma once

#include <map>

#include "ExporterIFC.h"

class Element;

// Equal sets are shared by all who say the same; write() makes the relations.
class ImportedProperties {
public:
    explicit ImportedProperties(ExporterIFC& session) : session_(session) {}

    void add(const Element& element, const IFCAnyHandle& object);
    void write();

private:
    struct Set { AString name; crs::Set<IFCAnyHandle> properties, objects; };
    ExporterIFC& session_;
    std::map<AString, Set> sets_;                     // by all that they say
    std::map<AString, IFCAnyHandle> properties_;      // likewise
};
