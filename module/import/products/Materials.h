// Imports the materials of a file.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ElementId.h"
#include "module/import/creation/ElementCreatorId.h"
#include "module/import/shapes/styles/MaterialTable.h"

class ImportSession;

// Returns the creator of the material's element, the same one for the same arguments. A handle without a value is a
// material without a name.
//
// Many files colour the surface of a wall and not its materials, or colour both. The material then gets the colour of
// the surface material, and its name as well if it has none itself. Only inner layers keep a colour of their own.
ElementCreatorId processIFCMaterial(const IFCAnyHandle& material, ImportSession& session,
                                    ElementId surfaceMaterialId = {}, LayerSide side = LayerSide::Outside);

// Returns whether the file gives the material the colour and transparency of the surface material.
bool hasSameColour(const IFCAnyHandle& material, ImportSession& session, ElementId surfaceMaterialId);

// Finds or adds a variant of the first material that has the colour of the second. If one of the two doesn't exist,
// returns the other.
ElementId findOrAddPaintedMaterial(ElementId materialId, ElementId surfaceMaterialId, ImportSession& session);
