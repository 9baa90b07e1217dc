// The openings that an export has written, and the doors, windows and other elements that still wait for theirs.
#pragma once

#include <map>
#include <memory>
#include <optional>

#include "IFCAnyHandle.h"
#include "host/base/AString.h"
#include "host/base/ElementId.h"
#include "host/geometry/curves/BBox.h"

class GRep;

struct WrittenOpening {
    IFCAnyHandle handle, host;
    std::optional<int> fileNumber{};    // of the file that the host was imported from
    BBox extent{};                      // in document coordinates
    bool isContinuation = false;        // the hole's lower end is on another storey
    double width = 0, height = 0;       // in feet; 0 if not measured
};

class OpeningRecords {
public:
    // Openings by the element that cuts them, such as a door.
    const std::map<ElementId, WrittenOpening>& getOpeningObjMap() const { return openings_; }
    std::map<ElementId, WrittenOpening>& getOpeningObjMapForWrite() { return openings_; }
    // Doors, windows and other elements that wait for their opening until the end of the export.
    const std::map<ElementId, IFCAnyHandle>& getNeedOpeningObjMap() const { return waitingFillings_; }
    std::map<ElementId, IFCAnyHandle>& getNeedOpeningObjMapForWrite() { return waitingFillings_; }
    // Openings by their GlobalId in an imported file or, if they had none there, by that of the element that cuts them.
    std::multimap<AString, WrittenOpening> byIdInFile;

    // The uncut body that was last made to measure an opening, with its host. It is kept for the next opening, because
    // some hosts have thousands.
    std::pair<ElementId, std::shared_ptr<const GRep>> uncutBody;

private:
    std::map<ElementId, WrittenOpening> openings_;
    std::map<ElementId, IFCAnyHandle> waitingFillings_;
};
