// Writes one element after the other, each in a transaction of its own: one that fails leaves nothing.
#pragma once

#include "ExporterIFC.h"
#include "IFCValueRecords.h"
#include "app/exporter/Buildings.h"
#include "app/exporter/Drawings.h"
#include "app/exporter/ElementClass.h"
#include "app/exporter/ElementProperties.h"
#include "app/exporter/ParameterSets.h"
#include "app/exporter/TypeObjects.h"

class FamilyInstance;
class HostObj;
class IFCAPIPlacementSetter;
class IFCAPIProductWrapper;
class RoomElem;
class Slab;
class Stairs_Legacy;
class VWall;

class ElementWriter {
public:
    ElementWriter(ADocument& document, ExporterIFC& session) : document_(document), session_(session), common_(session), properties_(session), types_(session), buildings_(document, session) {}

    // Levels are storeys already, and groups come last.
    static bool canWrite(const Element& element);
    // False when nothing of it could be written.
    bool write(const Element& element);
    // The wholes of what was written, the joints of walls, and the properties of all.
    void finish();
    // What stands in the site or building itself, as it did in the file that it came from.
    const std::map<IFCAnyHandle, std::set<IFCAnyHandle>>& getContentsOfPlaces() const { return contents_; }
    // Takes out what is in another building than the document's own.
    void relateFurtherBuildings(std::set<IFCAnyHandle>& parts, std::set<IFCAnyHandle>& contents) const { buildings_.takeTheirs(written_, parts, contents); }

private:
    struct Scope;
    IFCAnyHandle writeProduct(const Element& element);
    bool joinOtherLines(const Element& element);
    bool writeParts(const std::vector<ElementId>& parts);
    void joinParts(ElementId whole);
    IFCAnyHandle writeRoom(const RoomElem& room, Scope& scope);
    IFCAnyHandle writeWall(const VWall& wall, Scope& scope);
    struct Piece { ElementId level; IFCRange heights; };
    std::vector<Piece> findPieces(const std::set<ElementId>& ownLevels, double bottom, double top);
    std::vector<Piece> findPieces(const VWall& wall);
    // All of the wall without heights.
    IFCAnyHandle writeWallPiece(const VWall& wall, const IFCRange* heights, Scope& scope, IFCAPIProductWrapper& wrapper);
    void addLayers(const VWall& wall, const IFCAnyHandle& product, const Scope& scope, IFCAPIProductWrapper& wrapper);
    IFCAnyHandle writeSlab(const Slab& slab, const ElementClass& kind, Scope& scope);
    IFCAnyHandle writeStairs(const Stairs_Legacy& stairs, const ElementClass& kind, Scope& scope);
    IFCAnyHandle writeCurtainWall(const HostObj& curtain);
    IFCAnyHandle writeDoor(const FamilyInstance& door, const ElementClass& kind, Scope& scope);
    IFCAnyHandle writeColumnByStorey(const Element& element);
    IFCAnyHandle writeColumnBody(const FamilyInstance& column, const Piece& piece, Scope& scope, IFCExportBodyParams& measures);
    IFCAnyHandle writeDrawing(const Element& drawing, Scope& scope);
    IFCAnyHandle writeAnything(const Element& element, const ElementClass& kind, Scope& scope);
    bool placeInRoom(const Element& element, const IFCAnyHandle& product, const Scope& scope);
    ProductAttributes getAttributes(const Element& element) const;
    IFCAnyHandle findPlaceShownBy(const Element& element) const;
    void describePlaces();
    void takeFromStoreys();
    bool addGround(const Element& element);
    bool addShapeTo(const IFCAnyHandle& place, const Element& element);
    const FamilyInstance* getIfShapeIsShared(const Element& element) const;    // null for others
    IFCAnyHandle getMaterial(const AString& name);
    using Layers = std::vector<std::pair<AString, double>>;    // materials with their thickness
    IFCAnyHandle getLayerSet(const Layers& layers);
    void addMaterials(const Element& element, const IFCAnyHandle& product);
    bool addMaterialsOfFile(const Element& element, const IFCAnyHandle& product);
    IFCConnectedWallDataLocation::Enum getWrittenEnd(ElementId wall, IFCConnectedWallDataLocation::Enum end) const;
    void relateJoinedWalls();

    ADocument& document_;
    ExporterIFC& session_;
    ElementProperties common_;
    ParameterSets properties_;
    TypeObjects types_;
    std::map<ElementId, IFCAnyHandle> written_;
    std::map<ElementId, std::vector<ElementId>> wholes_;    // with their parts
    std::set<IFCAnyHandle> inWholes_;
    std::map<IFCAnyHandle, ElementId> rooms_;    // where products stand
    std::map<IFCAnyHandle, std::set<IFCAnyHandle>> contents_;
    std::map<IFCAnyHandle, std::vector<const Element*>> shapesOf_;    // the ground of the site, and what else shows a place
    std::map<AString, IFCAnyHandle> materials_;    // that elements name
    std::map<AString, ElementId> ownMaterials_;    // of the document, once somebody has asked
    std::map<Layers, IFCAnyHandle> layerSets_;
    DrawnLines lines_;
    FurtherBuildings buildings_;
};
