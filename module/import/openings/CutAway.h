// Elements of which their openings leave nothing: they are in the document, but nobody will find them in the model. And
// those that have kept what an opening should have cut out.
#pragma once

class ImportSession;

// Tells the user, by their numbers in the file. An element's shape is made where that might be so, and only there.
void warnOfBadCuts(ImportSession& session);
