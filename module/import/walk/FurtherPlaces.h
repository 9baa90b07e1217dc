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

// Hands out the group's creator, for the options of what is inside. The options are those of what is around it.
ElementCreatorId addFurtherPlace(const IFCAnyHandle& place, ImportSession& session, const ProductImportOptions& around);

// A part may have its creator later, or none. Nothing for the places of the project.
void addToPlace(ElementCreatorId place, ElementCreatorId part, ImportSession& session);
