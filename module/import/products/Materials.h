// The materials of a file, which become materials of the document.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ElementId.h"
#include "module/import/creation/ElementCreatorId.h"
#include "module/import/shapes/looks/MaterialTable.h"

class ImportSession;

// The creator of the material's element; the same one each time. Without a value the creator of a
// material without name.
// Many files colour their walls and not what these are built of, and others paint them. Such a material looks like the
// surface, a material of the document, if there is one; and without a name it is the surface.
ElementCreatorId processIFCMaterial(const IFCAnyHandle& material, ImportSession& session, ElementId surface = {},
                                    MaterialPlace place = MaterialPlace::Outside);

// Whether the file gives the material the colour of that surface.
bool isColouredLike(const IFCAnyHandle& material, ImportSession& session, ElementId surface);

// A material of the document in the colour of another: itself, while nobody has said what it looks like, or
// one of its name.
ElementId paintMaterial(ElementId material, ElementId surface, ImportSession& session);
