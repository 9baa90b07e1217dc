// Spaces become rooms. One without an outline on the ground would be no room, and is left out.
#include "ImporterIFC.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/RoomElementCreator.h"
#include "module/import/geometry/ExtrusionData.h"
#include "module/import/geometry/ObjectPlacements.h"
#include "module/import/geometry/RepresentationChoice.h"
#include "module/import/geometry/RepresentationReader.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportInfoIFC.h"

static Err readSpaceBody(const IFCAnyHandle& space, ImporterIFC& importer, IFCExtrusion& body) {
    const IFCAnyHandle representation = getBodyRepresentation(space);
    if (!representation.hasValue()) return kNotImported;
    IFCImportTrfScope scope(importer.getImportInfo(), 1, importer.getImportInfoIFC().getContextTol());
    if (Err err = processIFCObjectPlacement(getObjectPlacement(space), importer, scope)) return err;
    IFCImportManyExtrusionData record({.warnOnNotFound = false});
    if (Err err = processIFCRepresentation(representation, importer, {.record = &record})) return err;
    if (record.getAllExtrusions().empty()) return kNotImported;
    body = record.getAllExtrusions()[0].getExtrusion(0);
    const XYZ& direction = body.direction;
    if (!almostEqual(std::abs(direction.z), 1))
        dbgWarn("IFC: Space #%d has extrusion direction (%.2lf, %.2lf, %.2lf).", space.stepId(), direction.x, direction.y, direction.z);
    return std::abs(direction.z) > kTolerance ? 0 : kNotImported;
}

Err processIFCSpace(const IFCAnyHandle& space, ImporterIFC& importer, ProductImportOptions& options) {
    if (importer.getVoidedElemMap().contains(space.stepId())) dbgWarn("IFC: Can't handle openings in IfcSpace; ignoring.");
    IFCExtrusion body;
    if (Err err = readSpaceBody(space, importer, body)) return err;
    IFCPropertyMap properties;
    if (Err err = processIFCPropertyDefinitions(importer, space, properties)) return err;
    if (options.level == defaultLevelCreatorId)
        importer.addUserWarning(loadAndFormatResourceString(IDS_IFC_SPACE_OUTSIDE_STOREY, space.stepId()));

    const AString name = space.getString("LongName");
    auto creator = std::make_unique<RoomElementCreator>(name.empty() ? AString::loadString(IDS_ROOM) : name, space.getString("Name"),
                                                        space.getString("Description"), std::move(properties), space.getString("GlobalId"));
    creator->setLevelCreatorId(options.level);
    creator->setHeight(std::abs(body.getPath().z));
    creator->setBoundaryLoops({std::make_move_iterator(body.loops.begin()), std::make_move_iterator(body.loops.end())});
    importer.getElemCreatorSet().addCreator(space.stepId(), std::move(creator));
    options.setContentFound();
    return 0;
}
