#pragma once

#include "ExporterIFC.h"

class ADocument;
class ProjectInfo;

// The addresses of site and building as files told them, with what users have changed since. Both must have been written.
void writeAddresses(const ADocument& document, const ProjectInfo& project, ExporterIFC& session);
