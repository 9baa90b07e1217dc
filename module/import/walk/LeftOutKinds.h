// Finds data in the file that aren't imported, such as zones, tasks and types without products.
#pragma once

class ImportSession;

// Warns the user how many entities of each kind weren't imported, because files exported from the document will lack
// them.
void warnOfLeftOutKinds(ImportSession& session);
