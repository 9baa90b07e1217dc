// Buildings and sites beside those of the project. Each becomes a group, which keeps what the file says of it, and
// knows what belongs to it.
#pragma once

#include "module/import/creation/ElementCreator.h"

class IFCAnyHandle;
class IFCPropertyMap;
class ImportSession;
struct ProductImportOptions;

// All that the file says of a site, a building or a storey, also of one that is the project's own.
void readPropertiesOfPlace(const IFCAnyHandle& place, ImportSession& session, IFCPropertyMap& properties);

// Returns the creator of its group: the `place` of all that is inside. The options are those of what is around it.
ElementCreatorId addFurtherPlace(const IFCAnyHandle& place, ImportSession& session, const ProductImportOptions& around);

// The part may get its creator later, or none. Does nothing for the project's own places.
void addToPlace(ElementCreatorId place, ElementCreatorId part, ImportSession& session);
