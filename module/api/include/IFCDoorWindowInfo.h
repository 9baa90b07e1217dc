// The data that an exporter needs before it writes a door or window: its operation, its host and its opening.
//
//   IFCDoorWindowInfo info = IFCDoorWindowInfo::createDoorInfo(session, door, symbol, wall, level, symbolTrf);
//   const IFCAnyHandle written = writeDoor(info.getLocalPlacement());    // the door is placed relative to it
//   if (info.getOpeningHandle().hasValue()) relateFilling(info.getOpeningHandle(), written);
//   else if (info.setDelayedFamilyInstance(written, placement, level)) session.addNeedUpdateOpening(info);
//
// Lengths are in feet.
#pragma once

#include <optional>

#include "IFCAnyHandle.h"
#include "IFCEnumerations.h"
#include "QuorbinApi.h"
#include "host/base/ElementId.h"
#include "host/geometry/curves/Trf.h"

class ExporterIFC;
class FamilyInstance;
class FamilySymbol;
class HostObj;
enum class IFCExportType : int;    // 8 is a door, 24 a window

// Says whether the door or window still waits for its opening, usually because its wall isn't written yet.
struct IFCDelayedOpeningCreator {
    bool isValid = false;
    IFCAnyHandle filling;    // the door or window, once it's written
};

class QUORBIN_API IFCDoorWindowInfo {
public:
    IFCDoorWindowInfo() = default;
    // Sets only what follows from the arguments. Instance and host may be null.
    IFCDoorWindowInfo(IFCExportType type, const FamilyInstance* instance, const HostObj* host) {
        initialize(type, instance, host);
    }
    // Like the constructor, but keeps the handles, the storey, the pending opening and `inOpening` of an existing
    // record.
    void initialize(IFCExportType type, const FamilyInstance* instance, const HostObj* host);

    // The level may be -1, and receives the storey of the door or window. Instance and symbol must not be null.
    static IFCDoorWindowInfo createDoorInfo(ExporterIFC& exporterIFC, FamilyInstance* instance,
                                            const FamilySymbol* symbol, const HostObj* host, ElementId& level,
                                            const Trf& symbolTrf);
    static IFCDoorWindowInfo createWindowInfo(ExporterIFC& exporterIFC, FamilyInstance* instance,
                                              const FamilySymbol* symbol, const HostObj* host, ElementId& level,
                                              const Trf& symbolTrf);

    // Like createDoorInfo and createWindowInfo, but overwrite an existing record.
    void initializeDoor(ExporterIFC& exporterIFC, FamilyInstance* instance, const FamilySymbol* symbol,
                        const HostObj* host, ElementId& level, const Trf& symbolTrf);
    void initializeWindow(ExporterIFC& exporterIFC, FamilyInstance* instance, const FamilySymbol* symbol,
                          const HostObj* host, ElementId& level, const Trf& symbolTrf);

    bool isValid() const { return isDoor || isWindow; }
    const IFCAnyHandle& getOpeningHandle() const { return opening; }
    const IFCAnyHandle& getLocalPlacement() const { return placement; }
    void setLocalPlacement(const IFCAnyHandle& value) { placement = value; }
    IFCDoorStyleOperation::Enum getDoorOperationTypeForAPI() const {
        return operation >= 1 && operation <= 17 ? IFCDoorStyleOperation::Enum(operation)
                                                 : IFCDoorStyleOperation::NotDefined;
    }
    // The getters and setter of each field.
// clang-format off
#define IFC_DOOR_WINDOW_FIELDS(X)                                                                                    \
    X(const IFCDelayedOpeningCreator&, DelayedOpeningCreator, delayed) X(int, DoorOperationType, operation)          \
    X(const IFCAnyHandle&, HostObjHnd, host) X(const IFCAnyHandle&, OpeningHnd, opening)                             \
    X(const IFCAnyHandle&, PlacementHnd, placement)                                                                  \
    X(ElementId, HostId, hostId) X(ElementId, InsertId, insertId) X(ElementId, SetterLevelId, levelId)               \
    X(bool, ExportingDoor, isDoor) X(bool, HasRealWallHost, hasRealWallHost)                                         \
    X(bool, FlippedX, isFlippedX) X(bool, FlippedY, isFlippedY) X(bool, FlipSymbol, flipSymbol)                      \
    X(bool, NeedOpening, needOpening) X(double, OpeningHeight, openingHeight) X(double, OpeningWidth, openingWidth)
// clang-format on
#define X(Type, Name, field)                      \
    Type get##Name() const { return field; }      \
    auto& get##Name##ForWrite() { return field; } \
    void set##Name(Type value) { field = value; }
    IFC_DOOR_WINDOW_FIELDS(X)
#undef X
#undef IFC_DOOR_WINDOW_FIELDS
    // Stores the written door or window for ExporterIFC::addNeedUpdateOpening. Returns false if no opening is pending.
    bool setDelayedFamilyInstance(const IFCAnyHandle& filling, const IFCAnyHandle& placement, ElementId level);
    IFCDoorWindowInfo* __cloneForAPIOnly() const { return new IFCDoorWindowInfo(*this); }

    IFCDelayedOpeningCreator delayed;
    int operation = IFCDoorStyleOperation::NotDefined;
    IFCAnyHandle host;                  // the wall or other host, or the piece of it that holds the door
    IFCAnyHandle opening, placement;    // the opening and its placement, relative to which the door is placed
    // The symbol's placement relative to that of the opening, in feet. Empty if there is no opening.
    std::optional<Trf> inOpening;
    ElementId hostId, insertId, levelId;    // the insert is the door or window
    bool isDoor = false, isWindow = false;
    bool hasRealWallHost = false;    // the host is a wall along a line or an arc
    bool isFlippedX = false, isFlippedY = false;
    bool flipSymbol = false;     // the insert lies on one side of the wall's location line, and faces the other
    bool needOpening = false;    // the host is a wall that can hold doors, whether or not the opening exists
    double openingHeight = -1, openingWidth = -1;    // -1: unknown
};
