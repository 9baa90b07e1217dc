#pragma once

#include "ExporterIFC.h"

class ADocument;
class ProjectInfo;
struct PostalAddress;

// Writes the address of a site or building to the given attribute, unless the address is empty.
void writeAddress(IFCFileOwner& file, const IFCAnyHandle& spatial, const char* attribute, const PostalAddress& address);

// Writes the imported addresses of site and building, with users' changes. Call this after writing both.
void writeAddresses(const ADocument& document, const ProjectInfo& project, ExporterIFC& session);
