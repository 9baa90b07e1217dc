// Finds entities that a document can't store: zones, systems, documents, tasks, connections and the like.
#pragma once

class ImportSession;

// Warns the user how many entities of each kind weren't imported, because files exported from the document will lack
// them.
void warnOfLeftOutKinds(ImportSession& session);
