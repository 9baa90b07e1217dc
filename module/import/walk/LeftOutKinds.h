// What a file may hold beside the building, and a document has no place for: zones, systems, documents, tasks,
// connections and the like.
#pragma once

class ImportSession;

// Tells the user how many there are of each kind, for files that are made from the document will lack them.
void warnOfLeftOutKinds(ImportSession& session);
