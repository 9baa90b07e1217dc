// Finds elements of which openings leave nothing: they are in the document, but invisible. Also finds elements in which
// an opening couldn't be cut.
#pragma once

class ImportSession;

// Warns the user about these elements. Computes the shapes only of those that may be affected.
void warnOfBadCuts(ImportSession& session);
