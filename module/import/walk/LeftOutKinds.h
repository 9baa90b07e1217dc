// Finds entities that a document can't store: zones, systems, documents, tasks, connections and the like.
#pragma once

class ImportSession;

// Reports to the user how many there are of each kind, because files exported from the document will lack them.
void warnOfLeftOutKinds(ImportSession& session);
