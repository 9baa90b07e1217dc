// What decides, besides its kind, whether an element is exported. The record owns nothing.
#pragma once

#include "host/base/ElementId.h"
#include "host/base/Set.h"

class AllProjectPhases;
struct Exporter;

struct ElementFilterOptionsIFCAPI {
    const Exporter* exporter = nullptr;
    const crs::Map<ElementId, ElementId>* views = nullptr;    // whose own elements are wanted, with their levels
    const AllProjectPhases* phases = nullptr;
    const crs::Set<ElementId>* designOptions = nullptr;    // the main model's is -1
    bool exportAs2x2 = false;

    bool isValid() const { return exporter && views && phases && designOptions; }
};
