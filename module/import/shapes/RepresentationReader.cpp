#include "module/import/shapes/RepresentationReader.h"

#include <algorithm>

#include "host/base/Diagnostics.h"
#include "host/base/Err.h"
#include "host/document/display/GGroup.h"
#include "module/common/DebugSwitches.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportTexts.h"
#include "module/import/session/ReadingGuard.h"
#include "module/import/shapes/ItemReaders.h"
#include "module/import/shapes/RepresentationContext.h"
#include "module/import/shapes/ShapeCache.h"
#include "module/import/shapes/solids/ExtrusionData.h"
#include "module/import/shapes/styles/ItemStyler.h"

namespace {

IFCImportInstanceData* asInstance(const ShapeTarget& target) {
    return dynamic_cast<IFCImportInstanceData*>(target.record);
}

// --- the representation ----------------------------------------------------------------------------------------------

Err checkRepresentation(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target) {
    if (!representation.hasValue()) return refuseWithoutValue(representation, "IfcRepresentation", kNoHandle);
    if (!target.group && !target.record) return failWith(kRecordRefused, "IFC: No container for processed data!");
    if (representation.isType(IFCEntityType::IfcShapeRepresentation)) return 0;
    if (representation.isType(IFCEntityType::IfcShapeModel) || representation.isType(IFCEntityType::IfcStyleModel))
        session.getWarnings().warnNotImported(representation);
    else session.getWarnings().add(IDS_IFC_NO_IFCREPRESENTATION);
    return kNotImported;
}

Err readContext(const IFCAnyHandle& representation, ImportSession& session) {
    const IFCAnyHandle context = getContextOfItems(representation);
    if (!context.hasValue()) return 0;
    double targetScale = 1;
    if (Err err = processIFCGeometricRepresentationContext(context, targetScale)) return err;
    session.getImportInfoIFC().setViewScale(targetScale);
    return 0;
}

// --- the items -------------------------------------------------------------------------------------------------------

void warnEmptyShape(const IFCAnyHandle& representation, ImportWarnings& warnings, const ShapeTarget& target) {
    const AString text = loadAndFormatResourceString(IDS_IFC_GEOM_IS_EMPTY, representation.stepId());
    const AString reason = target.record ? target.record->reason : AString();
    if (!reason.empty()) return warnings.add(IDS_IFC_GEOM_IS_EMPTY_BECAUSE, text, reason);
    const int length = static_cast<int>(text.length());
    warnings.addDeferredIFCWarning(warnings.format(IDS_IFC_GEOM_IS_EMPTY_NOT_SURE, text), length, false);
}

void warnFailedItem(const IFCAnyHandle& representation, const IFCAnyHandle& item, Err err, ImportSession& session,
                    const ShapeTarget& target) {
    if (target.record && !target.record->warnOnNotFound()) return;
    // Nothing is lost with a line that has no length.
    if (err == kDegenerateCurve && item.isType(IFCEntityType::IfcCurve)) return;
    switch (err.getCode()) {
        case kUnsupported: return;    // already reported
        case kEmptyShape: return warnEmptyShape(representation, session.getWarnings(), target);
        case kSweepFailed: return session.getWarnings().add(IDS_IFC_SWEEP_FAILED, item.stepId());
        default: return session.getWarnings().warnNotImported(item);
    }
}

Err readItems(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target) {
    Err failure = kNotImported;
    int readCount = 0, unsupportedCount = 0, failedCount = 0;
    for (const IFCAnyHandle& item : getMembers(representation, "Items")) {
        // A bounding box only approximates the shape.
        if (item.isType(IFCEntityType::IfcBoundingBox)) continue;
        // An instance can show only one mapped item.
        if (readCount + unsupportedCount + failedCount > 0 && asInstance(target)) return kNotImported;
        if (target.record) target.record->reason = {};
        const Err err = processIFCRepresentationItem(item, session, target);
        if (err == kImportCancelled) return err;
        if (err == 0) {
            ++readCount;
            continue;
        }
        warnFailedItem(representation, item, err, session, target);
        if (err == kUnsupported) ++unsupportedCount;
        else if (++failedCount; !target.group && target.record && target.record->stopOnItemFailure()) return err;
        else failure = err;
    }
    if (readCount > 0) return 0;
    return unsupportedCount > 0 && failedCount == 0 ? kUnsupported : failure;
}

// With the debug switch "ExtraIFCChecks", warns developers of open solids, which can be shown but not cut.
void warnOpenSolids(const IFCAnyHandle& item, const GGroup& graphics) {
    constexpr IFCEntityType kSolids[] = {IFCEntityType::IfcSolidModel, IFCEntityType::IfcBooleanResult,
                                         IFCEntityType::IfcCsgPrimitive3D};
    if (!DebugSwitches::ExtraIFCChecks.isSet() ||
        std::ranges::none_of(kSolids, [&](IFCEntityType type) { return item.isType(type); }))
        return;
    for (int i = 0; i < graphics.numSubNodes(); ++i)
        if (const auto* solid = dynamic_cast<const Geometry*>(graphics.getSubNode(i)); solid && solid->isGeometryOpen())
            dbgWarn("IFC: Open solid for %s (#%d)", item.getTypeName(), item.stepId());
}

}    // namespace

Err processIFCRepresentation(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target) {
    if (Err err = checkRepresentation(representation, session, target)) return err;
    const IFCViewScaleSetter viewScale(session.getImportInfoIFC());
    IFCImportTrfScope scope(session, target.axisScales);
    if (Err err = readContext(representation, session)) {
        session.getWarnings().warnNotImported(representation);
        return err;
    }
    if (IFCImportInstanceData* instance = asInstance(target)) instance->representation = representation;
    return target.isMapped ? session.getShapeCache().read(representation, session, target, &readItems)
                           : readItems(representation, session, target);
}

Err processIFCRepresentationItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    const ReadingScope reading(session, Reading::Item, item);
    if (!reading) return kUnsupported;    // the user has been warned
    const ItemRow* row = findItemRow(item);
    if (!row) return leaveOut(item, session.getWarnings());
    if (!row->canBecomeInstance && asInstance(target)) return kNotImported;
    GGroup graphics;
    ShapeTarget itemTarget = target;
    if (target.group) itemTarget.group = &graphics;
    const ItemStyler styler(item, session, itemTarget);
    auto* const solids = dynamic_cast<IFCImportManyExtrusionData*>(target.record);
    const std::size_t solidsBefore = solids ? solids->getAllExtrusions().size() : 0;
    if (Err err = row->read(item, session, itemTarget)) return err;
    if (session.getReadingGuard().exceedsLimit(item)) {
        while (solids && solids->getAllExtrusions().size() > solidsBefore) solids->removeExtrusionData();
        return kUnsupported;    // the user has been warned
    }
    styler.apply();
    warnOpenSolids(item, graphics);
    if (target.group) target.group->attachSubNodes(graphics.detachSubNodesInOrder());
    return 0;
}
