// What a file may say of the project that it comes into. It is found out before anything comes in, and whoever would
// touch the units, the levels, or what the project and its places say of themselves asks for it:
//
//   if (session.getRole() == ImportRole::Fills) document.setAUnits(unitsOfFile);
#pragma once

#include "host/geometry/curves/BBox.h"

class ADocument;
class AString;

enum class ImportRole {
    Fills,     // nothing has been built yet: units, place in the world, names, ids and levels are those of the file
    Renews,    // the next version of the same project tells anew what it is called; what is there stays where it is
    Joins,     // another project's file says nothing of this one, and its building is one more
};

ImportRole findImportRole(const ADocument& document, const AString& projectId);
BBox getExtentOfWork(const ADocument& document);    // of all that somebody has built or drawn
