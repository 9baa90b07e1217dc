#pragma once

#include "ExporterIFC.h"

class ADocument;
class ProjectInfo;
struct PostalAddress;

// Nothing for an empty one.
void writeAddress(IFCFileOwner& file, const IFCAnyHandle& place, const char* attribute, const PostalAddress& address);

// The addresses of site and building as files told them, with what users have changed since. Both must
// have been written.
void writeAddresses(const ADocument& document, const ProjectInfo& project, ExporterIFC& session);
