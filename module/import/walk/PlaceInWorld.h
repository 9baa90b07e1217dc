// Where the file is in the world. A new project begins where the site of the file does, or a building far from that,
// and remembers where that is. What comes into one that somebody works on stands in its true place, whatever its
// file counts from.
#pragma once

class IFCAnyHandle;
class ImportSession;

// Before any product is read.
void readPlaceInWorld(const IFCAnyHandle& project, ImportSession& session);
