#pragma once

#include "ExporterIFC.h"

class ADocument;
class ProjectInfo;
struct PostalAddress;

// Writes the address of a site or building to the given attribute, unless the address is empty.
void writeAddress(IFCFileOwner& file, const IFCAnyHandle& siteOrBuilding, const char* attribute,
                  const PostalAddress& address);

// Writes the addresses of the site and the building, with users' changes. Both entities must exist already.
void writeAddresses(const ADocument& document, const ProjectInfo& project, ExporterIFC& session);
