// IfcOpeningElement, whatever it is cut out of.
#pragma once

#include <span>

#include "IFCAnyHandle.h"
#include "IFCLabel.h"
#include "IFCValueRecords.h"
#include "module/export/products/HostCuts.h"

class ExportSession;

struct WrittenOpening {
    IFCAnyHandle handle, placement;
    double width = 0, height = 0;    // feet
    BBox extent{};                   // in the document; empty for one that was there already
};

struct OpeningAttributes {
    AString globalId;
    IFCLabel name, tag;
    WrittenCut::Kind kind = WrittenCut::Opening;
    IFCLabel description;
    bool isMeasured = true;    // others take its measures off the gross ones of the host
};

// One opening for all holes, placed in its host at their lower corner, with the relation to the host. An empty handle when there is
// nothing to take away.
WrittenOpening writeOpening(ExportSession& session, const Element& host, const IFCAnyHandle& hostHandle, std::span<const HostCut> holes,
                            const OpeningAttributes& attributes);

// After what makes it, or else after its host. What a file left nameless stays so, though the host calls components like their types.
IFCLabel getOpeningName(const Element& host, const Element* cutter);

// What users say of the opening itself. A door has a description of its own.
IFCLabel getOpeningDescription(const Element* cutter);

// That of the door in it, if there is one.
IFCLabel getOpeningTag(const Element& element);
