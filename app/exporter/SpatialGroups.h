// Writes the sites and buildings other than the document's own. In the document, these are groups.
//
//   SpatialGroups groups(document, session);    // after the project's own site and building
//   const IFCAnyHandle building = groups.findContaining(storey);
#pragma once

#include <map>
#include <set>

#include "ExporterIFC.h"

class ADocument;
class Element;

class SpatialGroups {
public:
    SpatialGroups(const ADocument& document, ExporterIFC& session);

    bool contains(ElementId group) const { return sitesAndBuildings_.contains(group); }
    const std::map<ElementId, IFCAnyHandle>& getSitesAndBuildings() const { return sitesAndBuildings_; }
    // Returns the site or building whose terrain or body the element is, or an empty handle.
    IFCAnyHandle findRepresentedBy(const Element& element) const;

    // Returns the site or building whose group contains the storey or element, or an empty handle if there is none.
    IFCAnyHandle findContaining(ElementId id) const;

private:
    using Parts =
        std::map<IFCAnyHandle, std::set<IFCAnyHandle>>;    // by the project, site or building that contains them
    IFCAnyHandle write(ElementId group, Parts& parts);     // writes a group once, after the group that contains it
    IFCAnyHandle create(const Element& group, const IFCAnyHandle& container) const;

    const ADocument& document_;
    ExporterIFC& session_;
    std::map<ElementId, IFCAnyHandle> sitesAndBuildings_;
    std::map<ElementId, ElementId> groupOf_;    // by member
};
