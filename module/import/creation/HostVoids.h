// Holes of any shape in walls, floors and roofs, cut by solids of a family.
//
//   ElementId opening;
//   if (Err err = voidHost(host, family, solid, opening)) return err;
#pragma once

#include <memory>

#include "host/base/ElementId.h"
#include "host/base/ItfGenericError.h"

class Family;
class GNode;
class HostObj;
class IFCImportExtrusionData;

// By the solid without what is cut from it. Users can edit the void when they can draw such a solid.
Err voidHost(HostObj& host, Family& family, const IFCImportExtrusionData& solid, ElementId& opening);
Err voidHost(HostObj& host, Family& family, std::unique_ptr<GNode> shape, ElementId& opening);
