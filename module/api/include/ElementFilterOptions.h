// Settings that determine, together with the kind of an element, whether it is exported. The record doesn't own
// anything.
#pragma once

#include "host/base/ElementId.h"
#include "host/base/Set.h"

class AllProjectPhases;
struct Exporter;

struct ElementFilterOptionsIFCAPI {
    const Exporter* exporter = nullptr;
    // The views whose own elements, such as texts, are exported, each with its level.
    const crs::Map<ElementId, ElementId>* views = nullptr;
    const AllProjectPhases* phases = nullptr;
    const crs::Set<ElementId>* designOptions = nullptr;    // those to export; -1 is the main model
    bool exportAs2x2 = false;

    bool isValid() const { return exporter && views && phases && designOptions; }
};
