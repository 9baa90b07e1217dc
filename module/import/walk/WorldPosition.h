// The position of a file in the world. A new project has its origin at the site of the file or, if no building is near
// the site, at the first building. It stores the position of this origin. In an existing project, files are normally
// imported at their true position, whatever their origin.
#pragma once

class IFCAnyHandle;
class ImportSession;

// Reads the position of the file. Call it before any product is read.
void readWorldPosition(const IFCAnyHandle& project, ImportSession& session);
