#include "app/exporter/ElementWriter.h"

#include <algorithm>
#include <set>

#include "IFCAggregate.h"
#include "IFCExportBodyParams.h"
#include "IFCMeasureValue.h"
#include "IFCTmpTrfSetter.h"
#include "app/exporter/ElementNames.h"
#include "app/exporter/ElementScope.h"
#include "app/exporter/ProjectWriter.h"
#include "host/base/Diagnostics.h"
#include "host/base/Resources.h"
#include "host/document/display/GGroup.h"
#include "host/document/model/Groups.h"
#include "host/document/model/ProjectInfo.h"
#include "host/document/model/StyleSettings.h"
#include "host/elements/annotation/FilledRegion.h"
#include "host/elements/annotation/TextNote.h"
#include "host/elements/circulation/Stairs.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/shells/CurtainElements.h"
#include "host/elements/shells/Slabs.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Grid.h"
#include "host/elements/sketch/Sketch.h"
#include "host/elements/spaces/RoomElem.h"
#include "host/elements/terrain/GeoLocation.h"
#include "host/elements/terrain/SiteSurface.h"
#include "host/geometry/solids/GPolyMesh.h"

bool ElementWriter::canWrite(const Element& element) {
    return !dynamic_cast<const DatumPlane*>(&element) && !dynamic_cast<const GroupBase*>(&element) && !dynamic_cast<const Grid*>(&element);
}

ProductAttributes ElementWriter::getAttributes(const Element& element) const {
    return {ExporterIFC::getIFCGUIDAsLabel(&document_, &element), getElementName(element), getElementDescription(element), getObjectType(element), getTag(element), {}, {}, &element};
}

// What stands in the building. Everything else may have nothing to show.
static bool hasToBeSeen(const Element& element) {
    return dynamic_cast<const HostObj*>(&element) || dynamic_cast<const FamilyInstance*>(&element);
}

// The products that a family in place holds together. The whole shows nothing but them.
static std::vector<ElementId> findParts(const Element& element) {
    const ADocument& document = *element.getDocument();
    std::vector<ElementId> parts;
    const auto* const instance = dynamic_cast<const FamilyInstance*>(&element);
    const FamilySymbol* const symbol = instance ? instance->getComputedSymbol() : nullptr;
    const Family* const family = symbol ? symbol->getSymbolFamily() : nullptr;
    if (!family || !family->isInPlace()) return parts;
    std::set<ElementId> inGroups(family->getDummyRefIds().begin(), family->getDummyRefIds().end());
    for (const ElementId id : family->getContents())
        if (const auto* const group = document.getElementAs<Group>(id)) inGroups.merge(group->getMemberIds());
    for (const ElementId id : family->getContents()) {
        const Element* const part = document.getElement(id);
        if (part && !inGroups.contains(id) && (hasToBeSeen(*part) || dynamic_cast<const Group*>(part))) parts.push_back(id);
    }
    return parts;
}

bool ElementWriter::writeParts(const std::vector<ElementId>& parts) {
    bool isComplete = true;
    for (const ElementId id : parts) {
        const Element* const part = document_.getElement(id);
        if (const auto* const group = dynamic_cast<const Group*>(part)) {
            const std::set<ElementId> members = group->getMemberIds();
            isComplete &= writeParts(wholes_[id] = {members.begin(), members.end()});
        } else if (part) {
            isComplete &= write(*part);
        }
    }
    return isComplete;
}

bool ElementWriter::write(const Element& element) {
    if (written_.contains(element.getId())) return true;    // with the whole that it is a part of
    try {
        if (const auto* const host = dynamic_cast<const HostObj*>(&element); host && host->numCGDrivers()) return writeCurtainWall(*host).hasValue();
        if (std::vector<ElementId> parts = findParts(element); !parts.empty()) return writeParts(wholes_[element.getId()] = std::move(parts));
        // Of a door, a file may know no more than its hole.
        const bool isInsert = dynamic_cast<const FamilyInstance*>(&element) && (element.getCategoryId() == OST_Doors || element.getCategoryId() == OST_Windows);
        const bool isMadeWhole = isInsert || dynamic_cast<const VWall*>(&element) || dynamic_cast<const RoomElem*>(&element) || element.isElementViewSpecific();
        // Of a curtain wall, it may know no more than its name and properties.
        const auto isCurtainWall = [&] { return findElementClass(element, session_).name.compareNoCase("IfcCurtainWall") == 0; };
        // And its openings may have left nothing of it.
        const auto isCutAway = [&] { return ExporterIFCUtils::getGraphicsWithoutOpenings(&element) != nullptr; };
        if (!isMadeWhole && !element.getGRep() && !(hasToBeSeen(element) && (isCurtainWall() || isCutAway()))) return !hasToBeSeen(element);
        if (const IFCAnyHandle place = findPlaceShownBy(element); place.hasValue()) {
            shapesOf_[place].push_back(&element);
            return place == session_.getSite() ? addGround(element) : addShapeTo(place, element);
        }
        return joinOtherLines(element) || writeProduct(element).hasValue();
    } catch (const std::exception& problem) {
        dbgWarn(DbgSeverity::Serious, "Element %d can't be written: %s", element.getId().asInt(), AString(problem.what()));
        return false;
    }
}

// What was drawn together is one annotation, with the properties of any of its lines.
bool ElementWriter::joinOtherLines(const Element& element) {
    const auto* const line = dynamic_cast<const CurveElem*>(&element);
    const IFCAnyHandle annotation = line ? lines_.addToOthers(session_, *line) : IFCAnyHandle();
    if (!annotation.hasValue()) return false;
    written_[element.getId()] = annotation;
    properties_.add(element, annotation);
    return true;
}

// In feet. Nothing for what has no size.
static void writeOverallSize(const ExporterIFC& session, const IFCAnyHandle& insert, double height, double width) {
    if (!(height > 0 && width > 0)) return;
    insert.set("OverallHeight", height * session.getLinearScale());
    insert.set("OverallWidth", width * session.getLinearScale());
}

// Not every hole says how large it is, and in walls of faces there is none.
static void writeSizes(ExporterIFC& session, const IFCAnyHandle& insert, const FamilySymbol* symbol) {
    EDMReal height, width;
    insert.get("OverallHeight", height);
    if (symbol && !height.hasValue()) writeOverallSize(session, insert, ExporterIFCUtils::getMinSymbolHeight(symbol), ExporterIFCUtils::getMinSymbolWidth(symbol));
    insert.get("OverallHeight", height);
    insert.get("OverallWidth", width);
    if (session.getExportQTO() && height.hasValue() && width.hasValue())
        ExporterIFCUtils::createDoorWindowBaseQuantities(session, insert, height.value, width.value);
}

IFCAnyHandle ElementWriter::writeProduct(const Element& element) {
    if (const IFCAnyHandle column = writeColumnByStorey(element); column.hasValue()) return column;
    const FamilyInstance* const sharing = getIfShapeIsShared(element);
    const IFCTypeInfo shapes = sharing ? ExporterIFCUtils::exportSharedShapes(session_, sharing) : IFCTypeInfo();
    const Trf place = sharing ? Trf::concatTrf(sharing->getTrf(), shapes.styleTransform) : Trf();
    Scope scope(session_, element, shapes.isValid() ? &place : nullptr);
    scope.shapes = shapes;
    const ElementClass kind = findElementClass(element, session_);
    const auto* const instance = dynamic_cast<const FamilyInstance*>(&element);
    const bool isInsert = kind.name.compareNoCase("IfcDoor") == 0 || kind.name.compareNoCase("IfcWindow") == 0;
    IFCAnyHandle product;
    bool canBeAnything = true;
    if (const auto* room = dynamic_cast<const RoomElem*>(&element)) product = writeRoom(*room, scope), canBeAnything = false;
    else if (element.isElementViewSpecific() || dynamic_cast<const CurveElem*>(&element)) product = writeDrawing(element, scope), canBeAnything = false;
    else if (const auto* wall = dynamic_cast<const VWall*>(&element)) product = writeWall(*wall, scope), canBeAnything = product.hasValue() || wall->getGRep();
    else if (const auto* slab = dynamic_cast<const Slab*>(&element)) product = writeSlab(*slab, kind, scope);
    else if (const auto* stairs = dynamic_cast<const Stairs_Legacy*>(&element)) product = writeStairs(*stairs, kind, scope);
    else if (instance && isInsert && instance->getHostId().isValid()) product = writeDoor(*instance, kind, scope);
    if (!product.hasValue() && canBeAnything) product = writeAnything(element, kind, scope);
    if (!product.hasValue()) return {};
    if (instance && !document_.getElementAs<HostObj>(instance->getHostId())) ExporterIFCUtils::putIntoOpening(session_, instance, product);
    if (instance) ExporterIFCUtils::addOpeningsToElement(session_, product, instance, *scope.setter, *scope.wrapper);    // where it stands now
    if (instance && isInsert) writeSizes(session_, product, instance->getComputedSymbol());
    if (!shapes.map2D.hasValue()) addDrawings(session_, element, product);    // else it shows its plan already
    common_.write(element, product, *scope.wrapper);
    scope.transaction.commit();
    written_[element.getId()] = product;
    properties_.add(element, product);
    types_.add(element, product, shapes);
    return product;
}

// --- places with a shape ---------------------------------------------------------------------------------------------------

static AString getStoredId(const Element& element, ElementId parameter) {
    const auto id = element.getParameterValue(parameter);
    return id && id->isString() ? id->asString() : AString();
}

// An import builds the ground, and whatever else is the shape of a site or building, as an element with the same id. That of a
// storey stands on its level, which has the id.
IFCAnyHandle ElementWriter::findPlaceShownBy(const Element& element) const {
    if (dynamic_cast<const SiteSurface*>(&element)) return session_.getSite();
    if (findElementClass(element, session_).name.compareNoCase("IfcBuildingStorey") == 0)
        if (const IFCLevelInfo* const storey = session_.getBuildingStoreyForWrite(element.findLevelId())) return storey->storey;
    const AString id = getStoredId(element, IFC_GUID);
    if (id.empty()) return {};
    if (const ProjectInfo* const info = ProjectInfo::getProjectInfo(document_)) {
        if (id == getStoredId(*info, IFC_SITE_GUID)) return session_.getSite();
        if (id == getStoredId(*info, IFC_BUILDING_GUID)) return session_.getBuilding();
    }
    return buildings_.find(id);
}

// Users see a level, but neither the project's location nor what it says of itself: what shows site or building comes before these.
void ElementWriter::describePlaces() {
    for (const auto& [level, storey] : session_.getBuildingStoreysForAPI()) {
        std::vector<const Element*>& elements = shapesOf_[storey->storey];
        if (const Element* const element = document_.getElement(level)) elements.insert(elements.begin(), element);
    }
    if (const GeoLocation* const location = GeoLocation::getActiveLocation(document_)) shapesOf_[session_.getSite()].push_back(location);
    if (const ProjectInfo* const info = ProjectInfo::getProjectInfo(document_)) shapesOf_[session_.getBuilding()].push_back(info);
    for (const auto& [group, building] : buildings_.getAll()) shapesOf_[building].push_back(document_.getElement(group));
    if (const ProjectInfo* const info = ProjectInfo::getProjectInfo(document_)) properties_.add(*info, session_.getProject());
    for (const auto& [place, elements] : shapesOf_) properties_.add(elements, place);
}

bool ElementWriter::addGround(const Element& element) {
    session_.pushExportState(&element, element.getGRep());
    const Err err = ExporterIFCUtils::exportSiteSurfaceElement(session_, &element, IFCAPIProductWrapper::create(&session_, false).get());
    session_.popExportState();
    const bool isDrawn = addDrawings(session_, element, session_.getSite());
    if (!err && !element.getName().empty()) session_.getSite().set("Name", getElementName(element));
    return !err || isDrawn;
}

bool ElementWriter::addShapeTo(const IFCAnyHandle& place, const Element& element) {
    // The building stands at the document's origin.
    double height = 0;
    for (const auto& [level, storey] : session_.getBuildingStoreysForAPI())
        if (storey->storey == place) height = storey->elevation;
    IFCExportBodyParams measures;
    const auto frame = IFCAPITmpTrfSetter::create();
    frame->initialize(session_, Trf::translation({0, 0, -height}));
    const IFCAnyHandle body = ExporterIFCUtils::createBodyRepresentation(session_, &element, element.getGRep(), &measures);
    if (body.hasValue()) addRepresentation(session_, place, body);
    if (!addDrawings(session_, element, place) && !body.hasValue()) return false;
    if (!element.getName().empty()) place.set("Name", getElementName(element));
    return true;
}

// --- one kind after the other ----------------------------------------------------------------------------------------------

IFCAnyHandle ElementWriter::writeRoom(const RoomElem& room, Scope& scope) {
    IFCFileOwner& file = session_.getFileOwner();
    IFCExportBodyParams measures(scope.setter->getPlacement());
    IFCAnyHandle shape;
    if (const GRep* const graphics = room.getGRep())
        if (const IFCAnyHandle body = ExporterIFCUtils::createBodyRepresentation(session_, &room, graphics, &measures); body.hasValue())
            shape = file.createProductDefinitionShape({}, {}, {body});
    const ProductAttributes names = getAttributes(room);
    const auto number = room.getParameterValue(ROOM_NUMBER);
    const IFCLabel shortName = number && number->isString() && !number->asString().empty() ? IFCLabel(number->asString()) : IFCLabel();
    const IFCAnyHandle space = file.createSpace(names.globalId, session_.getOwnerHistoryHndForAPI(), shortName, names.description, names.objectType,
                                                measures.getLocalPlacement(), shape, {}, IFCElementComposition::Element, false, {});
    writeOwnAttributes(space, room, session_.getLinearScale());
    // An import calls rooms so that have no name in their file.
    const bool isNameMadeUp = names.name.getString() == AString::loadString(IDS_ROOM) && !getStoredId(room, IFC_GUID).empty();
    if (!isNameMadeUp) space.set("LongName", names.name);
    session_.registerSpatialElementHandle(room.getId(), space);
    scope.wrapper->IFCProductWrapper::addProduct(space, scope.setter->getLevelInfo(), &measures, true);    // without a storey, a part of the building
    return space;
}

// Plain extrusions, too, with openings for their holes: a slab for each outline. A roof that was drawn here becomes a whole of them; one
// that came from a file has been a single slab there.
IFCAnyHandle ElementWriter::writeSlab(const Slab& slab, const ElementClass& kind, Scope& scope) {
    if (kind.name.compareNoCase("IfcRoof") == 0 && getStoredId(slab, IFC_GUID).empty())
        return ExporterIFCUtils::exportRoofAsContainer(session_, kind.predefinedType, &slab, scope.wrapper.get());
    IFCTransaction transaction(session_.getFileOwner());
    const auto frame = IFCAPITmpTrfSetter::create();
    std::vector<IFCAnyHandle> placements, shapes;
    std::vector<CurveLoop> outlines;
    std::vector<IFCExportBodyParams> measures;
    if (!ExporterIFCUtils::exportSlabAsExtrusion(session_, &slab, frame.get(), scope.setter->getPlacement(), &placements, &shapes, &outlines, &measures)) return {};
    std::vector<IFCAnyHandle> products;
    for (std::size_t i = 0; i < shapes.size(); ++i) {
        ProductAttributes attributes = getAttributes(slab);
        if (i > 0) attributes.globalId = ExporterIFCUtils::createGUID();
        attributes.placement = placements[i];
        attributes.representation = shapes[i];
        products.push_back(createProduct(session_, kind, attributes));
        const auto wrapper = IFCAPIProductWrapper::create(scope.wrapper.get());    // the layers go to its first element
        wrapper->addElementForAPI(products[i], scope.setter->getLevelInfo(), &measures[i], true);
        ExporterIFCUtils::exportHostObject(session_, &slab, wrapper.get(), scope.setter->getLevelId(), IFCLayerSetDirection::Axis3);
        if (i == 0) continue;
        properties_.add(slab, products[i]);
        types_.add(slab, products[i]);
    }
    ExporterIFCUtils::exportExtrudedSlabOpenings(session_, &slab, *scope.setter, products, outlines, scope.wrapper.get());
    transaction.commit();
    return products[0];
}

// The same on each storey that they serve, with their flights and landings.
IFCAnyHandle ElementWriter::writeStairs(const Stairs_Legacy& stairs, const ElementClass& kind, Scope& scope) {
    const bool isRamp = kind.name.compareNoCase("IfcRamp") == 0;
    if (!isRamp && kind.name.compareNoCase("IfcStair")) return {};    // the user wants something else
    const auto write = isRamp ? &ExporterIFCUtils::exportRampAsContainer : &ExporterIFCUtils::exportLegacyStairs;
    write(session_, kind.predefinedType, &stairs, scope.wrapper.get());
    const OwnerReturn<IFCStairRamp> written = IFCStairRamp::getContainerInfo(session_, stairs.getId());
    const std::vector<IFCAnyHandle> wholes = written->getStairOrRampHandles();
    for (std::size_t i = 0; i < wholes.size(); ++i) {
        const std::vector<IFCAnyHandle> parts = written->getComponentsForAPI(static_cast<int>(i));
        relateParts(session_, wholes[i], {parts.begin(), parts.end()});
        if (i > 0) properties_.add(stairs, wholes[i]);
    }
    return wholes.at(0);
}

// The module takes it apart. What users have said of the parts is written here.
IFCAnyHandle ElementWriter::writeCurtainWall(const HostObj& curtain) {
    Scope scope(session_, curtain);
    if (ExporterIFCUtils::exportCurtainElement(session_, &curtain, scope.wrapper.get())) return {};
    const IFCAnyHandle whole = scope.wrapper->getAnElementForAPI();
    session_.exportElementProperties(&curtain, scope.wrapper.get());
    scope.transaction.commit();
    written_[curtain.getId()] = whole;
    properties_.add(curtain, whole);
    for (const ElementId id : ExporterIFCUtils::getLegacyCurtainSubElements(&curtain))
        if (const IFCAnyHandle part = session_.findSpaceBoundingElementHandle(id, {}); part.hasValue()) properties_.add(*document_.getElement(id), part);
    return whole;
}

IFCAnyHandle ElementWriter::writeDoor(const FamilyInstance& door, const ElementClass& kind, Scope& scope) {
    const bool isDoor = kind.name.compareNoCase("IfcDoor") == 0;
    const auto* const host = document_.getElementAs<HostObj>(door.getHostId());
    const FamilySymbol* const symbol = door.getComputedSymbol();
    if (!host || !symbol) return {};
    IFCFileOwner& file = session_.getFileOwner();
    ElementId level;
    const auto createInfo = isDoor ? &IFCDoorWindowInfo::createDoorInfo : &IFCDoorWindowInfo::createWindowInfo;
    IFCDoorWindowInfo info = createInfo(session_, const_cast<FamilyInstance*>(&door), symbol, host, level, door.getTrf());
    IFCAnyHandle product = writeAnything(door, kind, scope);
    if (!product.hasValue()) return {};
    EDMReal own;    // of one that shares its opening
    product.get("OverallHeight", own);
    if (!own.hasValue()) writeOverallSize(session_, product, info.openingHeight, info.openingWidth);
    if (info.getOpeningHandle().hasValue()) {
        file.createRelFillsElement(ExporterIFCUtils::createGUID(), session_.getOwnerHistoryHndForAPI(), {}, {}, info.getOpeningHandle(), product);
        // Where its wall is moved, it goes along.
        const Trf inOpening = ExporterIFCUtils::getRelativeLocalPlacementOffsetTransform(product.get("ObjectPlacement"), info.getLocalPlacement());
        product.set("ObjectPlacement", file.createLocalPlacement(info.getLocalPlacement(), file.createAxis2Placement3D(inOpening)));
    } else if (info.setDelayedFamilyInstance(product, product.get("ObjectPlacement"), level)) session_.addNeedUpdateOpening(info);
    else if (info.needOpening) session_.registerIdForNeedUpdateOpening(door.getId(), product);
    return product;
}

IFCAnyHandle ElementWriter::writeDrawing(const Element& drawing, Scope& scope) {
    const auto* const note = dynamic_cast<const TextNote*>(&drawing);
    const auto* const region = dynamic_cast<const FilledRegion*>(&drawing);
    Err err = 1;
    if (note) err = ExporterIFCUtils::exportTextNoteElement(session_, note, scope.wrapper.get());
    if (region) err = ExporterIFCUtils::exportFilledRegionElement(session_, region, scope.wrapper.get());
    if (const auto* const line = dynamic_cast<const CurveElem*>(&drawing))
        if (const IFCAnyHandle annotation = lines_.begin(session_, *line, *scope.setter); annotation.hasValue())
            scope.wrapper->addAnnotationForAPI(annotation, scope.setter->getLevelInfo(), true), err = 0;
    if (err) return {};
    const IFCAnyHandle annotation = scope.wrapper->getAnElementForAPI();
    annotation.set("GlobalId", ExporterIFC::getIFCGUIDAsLabel(&document_, &drawing));
    return annotation;
}

// --- anything else ---------------------------------------------------------------------------------------------------------

// What was built in place or stretched is like no other.
const FamilyInstance* ElementWriter::getIfShapeIsShared(const Element& element) const {
    const auto* const instance = dynamic_cast<const FamilyInstance*>(&element);
    const FamilySymbol* const symbol = instance ? instance->getComputedSymbol() : nullptr;
    const bool isShared = symbol && symbol->getSymbolFamily() && !symbol->getSymbolFamily()->isInPlace();
    return isShared && !instance->hasOwnGeometry() ? instance : nullptr;
}

// Furniture and the outlets of services belong to the room that they stand in, and everything else to its storey.
static bool canStandInRoom(const IFCAnyHandle& product) {
    constexpr IFCEntityType kKinds[] = {IFCEntityType::IfcFurnishingElement, IFCEntityType::IfcDistributionElement, IFCEntityType::IfcTransportElement,
                                        IFCEntityType::IfcBuildingElementProxy};
    return std::ranges::any_of(kKinds, [&](IFCEntityType kind) { return product.isType(kind); });
}

bool ElementWriter::placeInRoom(const Element& element, const IFCAnyHandle& product, const Scope& scope) {
    if (!canStandInRoom(product) || !findPlaceOfFile(element).empty()) return false;
    IFCAnyHandle placement = product.get("ObjectPlacement");
    const ElementId room = scope.setter->updateRoomRelativeCoordinates(element, placement);
    if (!room.isValid()) return false;
    product.set("ObjectPlacement", placement);
    rooms_[product] = room;
    return true;
}

// Whatever it is: all that is seen of it, in one shape.
IFCAnyHandle ElementWriter::writeAnything(const Element& element, const ElementClass& kind, Scope& scope) {
    IFCFileOwner& file = session_.getFileOwner();
    // The layers of a wall count from its line. Anything else may be placed where its shape begins.
    const bool isWall = dynamic_cast<const VWall*>(&element);
    IFCExportBodyParams measures(isWall ? IFCAnyHandle() : scope.setter->getPlacement());
    ProductAttributes attributes = getAttributes(element);
    if (scope.shapes.isValid()) {
        attributes.representation = ExporterIFCUtils::createMappedShape(session_, static_cast<const FamilyInstance*>(&element), scope.shapes);
        scope.shapes.giveMeasuresTo(measures);
    } else {
        const OwnerReturn<GRep> uncut = ExporterIFCUtils::getGraphicsWithoutOpenings(&element);
        const GRep* const graphics = uncut ? uncut.get() : element.getGRep();
        const IFCAnyHandle body = graphics ? ExporterIFCUtils::createBodyRepresentation(session_, &element, graphics, &measures) : IFCAnyHandle();
        if (body.hasValue()) attributes.representation = file.createProductDefinitionShape({}, {}, {body});
    }
    attributes.placement = isWall ? scope.setter->getPlacement() : measures.getLocalPlacement();
    // A standard wall has layers and an extrusion.
    const ElementClass plain{kind.name.compareNoCase("IfcWallStandardCase") ? kind.name : AString("IfcWall"), kind.predefinedType};
    const IFCAnyHandle product = createProduct(session_, plain, attributes);
    const bool isInRoom = placeInRoom(element, product, scope);
    scope.wrapper->addElementForAPI(product, scope.setter->getLevelInfo(), &measures, !isInRoom);
    if (isWall) addLayers(static_cast<const VWall&>(element), product, scope, *scope.wrapper);
    else if (const auto* host = dynamic_cast<const HostObj*>(&element))
        ExporterIFCUtils::exportHostObject(session_, host, scope.wrapper.get(), scope.setter->getLevelId(), IFCLayerSetDirection::Axis3);
    else addMaterials(element, product);
    return product;
}

IFCAnyHandle ElementWriter::getMaterial(const AString& name) {
    IFCAnyHandle& material = materials_[name];
    if (material.isValidType(IFCEntityType::IfcMaterial)) return material;    // and wasn't taken back with another element
    if (ownMaterials_.empty())
        for (const MaterialElem* own : document_.getElements<MaterialElem>()) ownMaterials_.try_emplace(own->getName(), own->getId());
    const auto known = ownMaterials_.find(name);
    return material = known == ownMaterials_.end() ? session_.getFileOwner().createMaterial(name) : session_.getOrCreateMaterialName(known->second);
}

IFCAnyHandle ElementWriter::getLayerSet(const Layers& layers) {
    IFCAnyHandle& set = layerSets_[layers];
    if (set.isValidType(IFCEntityType::IfcMaterialLayerSet)) return set;
    std::vector<IFCAnyHandle> handles;
    for (const auto& [name, thickness] : layers)
        handles.push_back(session_.getFileOwner().createMaterialLayer(name.empty() ? IFCAnyHandle() : getMaterial(name), thickness));
    return set = session_.getFileOwner().createMaterialLayerSet(handles, {});
}

// False when it named none. A layer may be of no material.
bool ElementWriter::addMaterialsOfFile(const Element& element, const IFCAnyHandle& product) {
    Layers layers;
    AString caption = "IfcMaterial";
    for (int next = 2;; ++next) {
        const AString name = getText(element, caption.toUtf8().c_str());
        const auto thickness = getNumber(element, caption + AString(" Thickness"));
        if (name.empty() && !thickness) {
            if (!layers.empty()) session_.addMaterialRelation(getLayerSet(layers), product);
            return next > 2;
        }
        if (thickness) layers.emplace_back(name, *thickness * session_.getLinearScale());
        else session_.addMaterialRelation(getMaterial(name), product);
        caption = AString::format("IfcMaterial %d", next);
    }
}

// Those that it is said to be made of come before those that it shows.
void ElementWriter::addMaterials(const Element& element, const IFCAnyHandle& product) {
    if (product.isType(IFCEntityType::IfcVirtualElement)) return;    // the place where two rooms meet is made of nothing
    // Users may have changed it since the file named one.
    if (const auto chosen = element.getParameterValue(STRUCTURAL_MATERIAL_PARAM); chosen && document_.getElementAs<MaterialElem>(chosen->asElementId())) {
        session_.addMaterialRelation(session_.getOrCreateMaterialName(chosen->asElementId()), product);
        return;
    }
    if (ExporterIFCUtils::hasMaterialsOfFile(&element) && addMaterialsOfFile(element, product)) return;
    std::set<ElementId> materials;
    if (const GRep* const graphics = element.getGRep())
        forEachNode(*graphics, [&](const GNode& node, const Trf&) {
            if (const auto* solid = dynamic_cast<const Geometry*>(&node))
                for (const Face& face : solid->faces()) if (face.getMaterialId().isValid()) materials.insert(face.getMaterialId());
            if (const auto* mesh = dynamic_cast<const GPolyMesh*>(&node); mesh && mesh->getMaterialId().isValid()) materials.insert(mesh->getMaterialId());
        });
    for (const ElementId material : materials) session_.addMaterialRelation(session_.getOrCreateMaterialName(material), product);
}

// Their heights have led them there. Parts stand where their whole does.
void ElementWriter::takeFromStoreys() {
    std::map<IFCAnyHandle, IFCAnyHandle> placeOf;
    for (const auto& [id, product] : written_) {
        const Element* const element = document_.getElement(id);
        const AString place = element ? findPlaceOfFile(*element) : AString();
        if (!place.empty()) placeOf.try_emplace(product, place == AString("IfcSite") ? session_.getSite() : session_.getBuilding());
    }
    for (const auto& [level, storey] : session_.getBuildingStoreysForAPI())
        std::erase_if(storey->relatedElements, [&](const IFCAnyHandle& product) {
            if (inWholes_.contains(product)) return true;
            const auto place = placeOf.find(product);
            if (place == placeOf.end()) return false;
            contents_[place->second].insert(product);
            return true;
        });
}

// --- in the end ------------------------------------------------------------------------------------------------------------

// A part may be a whole itself, and is joined first.
void ElementWriter::joinParts(ElementId wholeId) {
    const auto parts = wholes_.extract(wholeId);
    if (!parts) return;
    std::set<IFCAnyHandle> members;
    for (const ElementId id : parts.mapped()) {
        joinParts(id);
        if (const auto member = written_.find(id); member != written_.end()) members.insert(member->second);
    }
    if (members.empty()) return;
    const Element& whole = *document_.getElement(wholeId);
    Scope scope(session_, whole);
    ProductAttributes attributes = getAttributes(whole);
    attributes.placement = scope.setter->getPlacement();
    const IFCAnyHandle product = createProduct(session_, findElementClass(whole, session_), attributes);
    scope.wrapper->addElementForAPI(product, scope.setter->getLevelInfo(), nullptr, true);
    relateParts(session_, product, members);
    if (ExporterIFCUtils::hasMaterialsOfFile(&whole)) addMaterialsOfFile(whole, product);    // its parts show their own
    types_.add(whole, product);
    for (const IFCAnyHandle& member : members) rooms_.erase(member);
    inWholes_.merge(members);
    scope.transaction.commit();
    written_[whole.getId()] = product;
    properties_.add(whole, product);
}

void ElementWriter::finish() {
    for (const Group* group : document_.getElements<Group>()) {
        if (buildings_.contains(group->getId())) continue;
        const std::set<ElementId> members = group->getMemberIds();
        wholes_[group->getId()].assign(members.begin(), members.end());
    }
    while (!wholes_.empty()) joinParts(wholes_.begin()->first);
    takeFromStoreys();
    for (const auto& [product, room] : rooms_) session_.relateSpatialElement(room, product);
    relateJoinedWalls();
    describePlaces();
    properties_.write();
}
