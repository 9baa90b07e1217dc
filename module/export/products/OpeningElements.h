// IfcOpeningElement, whatever it is cut out of.
#pragma once

#include <span>

#include "IFCLabel.h"
#include "module/export/products/HostCuts.h"
#include "module/export/session/OpeningRecords.h"

class ExportSession;
class IFCExportBodyParams;
class IFCLevelInfo;
class IFCProductWrapper;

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

// One for each hole that was found in the extrusion of a body, whose measures have none afterwards.
void createExtrusionOpeningElements(ExportSession& session, const Element& host, const IFCAnyHandle& hostHandle, IFCExportBodyParams& measures,
                                    IFCLevelInfo* storey, IFCProductWrapper& wrapper);

// After what makes it, or else after its host. What a file left nameless stays so, though the host calls components like their types.
IFCLabel getOpeningName(const Element& host, const Element* cutter);
