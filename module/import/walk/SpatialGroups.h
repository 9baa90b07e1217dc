// Imports buildings and sites besides those that the project represents. Each becomes a group with its data and
// elements, unless it has neither.
#pragma once

#include "module/import/creation/ElementCreator.h"

class IFCAnyHandle;
class IFCPropertyMap;
class ImportSession;
struct ProductImportOptions;

// Reads the properties, description and attributes of a site, building or storey, whether it becomes a group or not.
void readPropertiesOfSpatialElement(const IFCAnyHandle& spatialElement, ImportSession& session,
                                    IFCPropertyMap& properties);

// Adds the creator of a group for the site or building, and returns its id, which is the `spatialGroup` of everything
// inside. `outerOptions` are the options for everything in its container. Returns invalidCreatorId, and adds nothing,
// for an empty site or building without any data.
ElementCreatorId addSpatialGroup(const IFCAnyHandle& spatialElement, ImportSession& session,
                                 const ProductImportOptions& outerOptions);

// Adds a part, whose creator may be added later, or never. Does nothing if there is no such group: the project's own
// site and building have none.
void addToSpatialGroup(ElementCreatorId group, ElementCreatorId part, ImportSession& session);
