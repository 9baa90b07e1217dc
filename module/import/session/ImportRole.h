// How much a file may change in the project that it is imported into. This is determined before anything is imported.
// Code that would change units, levels, or data of the project, site or building must check it:
//
//   if (session.getRole() == ImportRole::NewProject) document.setAUnits(unitsOfFile);
#pragma once

#include "host/geometry/curves/BBox.h"

class ADocument;
class AString;

enum class ImportRole {
    NewProject,    // the project is empty: it takes units, position, names, ids and levels from the file
    NewVersion,    // a new version of the project's file; it updates the project, site and building, but moves nothing
    OtherProject,    // a file of another project, which only adds elements
};

ImportRole findImportRole(const ADocument& document, const AString& projectId);
BBox getExtentOfModel(const ADocument& document);    // of all visible elements
