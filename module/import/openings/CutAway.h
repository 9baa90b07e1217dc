// Elements of which their openings leave nothing: they are in the document, but nobody will find them in the model.
#pragma once

class ImportSession;

// Tells the user, by their numbers in the file. An element's shape is made where that might be so, and only there.
void warnOfCutAwayElements(ImportSession& session);
