// Buildings beside the one that the document is. An import makes a group of each, with its storeys and what stands in none.
//
//   FurtherBuildings buildings(document, session);    // when the site is there
//   …
//   buildings.takeTheirs(written, storeys, elements);    // what is left belongs to the document's own building
#pragma once

#include <map>
#include <set>

#include "ExporterIFC.h"

class ADocument;
class Element;

class FurtherBuildings {
public:
    FurtherBuildings(const ADocument& document, ExporterIFC& session);

    bool contains(ElementId group) const { return buildings_.contains(group); }
    // By its id, the document's own one, too; without a value for others.
    IFCAnyHandle find(const AString& globalId) const;
    const std::map<ElementId, IFCAnyHandle>& getAll() const { return buildings_; }

    // Relates storeys, rooms and elements to the building that they are in, and takes them out of the sets.
    void takeTheirs(const std::map<ElementId, IFCAnyHandle>& written, std::set<IFCAnyHandle>& parts, std::set<IFCAnyHandle>& contents) const;

private:
    const ADocument& document_;
    ExporterIFC& session_;
    std::map<ElementId, IFCAnyHandle> buildings_;
    std::map<AString, IFCAnyHandle> byId_;
};
