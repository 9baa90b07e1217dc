/*
 * Passes the identity and type properties of a door or window to the family creator and keeps the
 * remaining data.
 */
#include "module/import/creation/DoorWindowElementCreator.h"

#include "module/common/IFCDiagnostics.h"

// The base class is initialized before data_, so it copies the name, number and GlobalId while
// data is still intact.
DoorWindowElementCreator::DoorWindowElementCreator(DoorWindowData data, IFCPropertyMap typeProperties)
    : FamilyElementCreator(data.name, data.number, data.globalId, std::move(typeProperties)), data_(std::move(data)) {}

DoorWindowElementCreator::~DoorWindowElementCreator() = default;
DoorElementCreator::~DoorElementCreator() = default;
WindowElementCreator::~WindowElementCreator() = default;

Err DoorWindowElementCreator::fill(ElementCreatorSet&, Family&, FamilySymbol&) {
    dbgWarn("IFC: Families of doors and windows are not built yet.");
    return 1;
}
