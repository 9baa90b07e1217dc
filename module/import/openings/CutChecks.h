// Checks whether the openings of the imported elements were cut as the file intends.
#pragma once

class ImportSession;

// Warns the user about elements that openings or clippings remove completely, which are in the document but invisible,
// and about elements in which an opening couldn't be cut. Computes only the shapes of elements that may be affected.
void warnOfBadCuts(ImportSession& session);
