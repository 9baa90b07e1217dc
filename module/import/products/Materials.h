// Imports the materials of a file.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ElementId.h"
#include "module/import/creation/ElementCreatorId.h"
#include "module/import/shapes/styles/MaterialTable.h"

class ImportSession;

// Returns the creator of the material's element, the same one each time. A handle without a value is a material without
// a name.
//
// Many files colour the surface of a wall and not its materials, or colour both. The material then gets the colour of
// `surface`, a material of the document, and its name as well if it has none itself.
ElementCreatorId processIFCMaterial(const IFCAnyHandle& material, ImportSession& session, ElementId surface = {},
                                    LayerSide side = LayerSide::Outside);

// Returns whether the material has the colour of the surface in the file.
bool hasSameColour(const IFCAnyHandle& material, ImportSession& session, ElementId surface);

// Returns a material with the name of `material` and the colour of `surface`. This is `material` itself if it has no
// appearance yet. If one of the two doesn't exist, returns the other.
ElementId paintMaterial(ElementId material, ElementId surface, ImportSession& session);
