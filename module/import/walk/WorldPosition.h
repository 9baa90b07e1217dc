// The position of a file in the world. A new project has its origin at the site of the file, or at a building far from
// that, and stores its position. In an existing project, files are normally imported at their true position, whatever
// their origin.
#pragma once

class IFCAnyHandle;
class ImportSession;

// Reads the position of the file. Call it before any product is read.
void readWorldPosition(const IFCAnyHandle& project, ImportSession& session);
