// Walls, floors, roofs and ceilings: elements that have layers, and are cut by doors, windows and openings. A
// CurtainElement is a host, too, but only consists of panels and mullions.
//
// Whatever cuts a host is a HostCutter. The host stores the ids of its cutters in ascending order, so that its openings
// have a fixed order:
//
//   class FamilyInstance final : public ElementKind<FamilyInstance, Instance>, public HostCutter { …
//   wall.addCutter(door.getId());
//
// Deleting a cutter closes its opening.
#pragma once

#include <span>

#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/GeomSteps.h"
#include "host/elements/holes/ThroughOpenings.h"
#include "host/elements/shells/HostObjAttr.h"

class HostObj;
class Level;

// Divides a host into panels, with mullions along the grid lines. See CurtainElements.h.
struct CurtainGrid {
    std::vector<ElementId> panelIds, gridLineIds;

    const std::vector<ElementId>& getAllPanelIds() const { return panelIds; }
    const std::vector<ElementId>& getAllGridLineIds() const { return gridLineIds; }
};

class HostCutter {
public:
    virtual ~HostCutter();

    virtual GeomStep::Kind getStepKind() const { return GeomStep::ComponentCutout; }
    // Returns false for grooves and attached slabs, which fit the wall whatever its size.
    bool isInsert() const { return getStepKind() != GeomStep::Groove && getStepKind() != GeomStep::TrimAtSlab; }
    virtual std::vector<HostCut> getCuts(const HostObj& host) const = 0;
    // Called when the wall's location line was extended, trimmed or bent, or when a curved line was redrawn.
    virtual void adaptToLine(const GCurve& oldLine, const GCurve& newLine);
    // Called when the wall was raised, lowered or mirrored. Mirroring exchanges the sides of its location line. Other
    // movements in plan need no call.
    virtual void followWall(const Trf&) {}
    // Called when an end of the wall has moved past the cutter, with the movement that brings it back into the wall.
    // Openings without a filling stay.
    virtual void moveAlongWall(const XYZ&) {}
    // Called when the cutter becomes a panel of a curtain wall, with which it then moves.
    virtual void joinCurtain(ElementId) {}

protected:
    // Returns how something at this point moves when the location line is redrawn. It stays if both lines are straight,
    // or if the new one still passes there. Otherwise, it keeps its relative position on the line, and so returns to
    // its place when a bent wall is straightened.
    static Trf getMovementWithLine(const XYZ& point, const GCurve& oldLine, const GCurve& newLine);

    HostCutter() = default;
    HostCutter(const HostCutter&) = default;
    HostCutter& operator=(const HostCutter&) = default;
};

// Finds the point on a wall's location line that is nearest to the given point in plan. `normalizedParam` is 0 at the
// line's start, 1 at its end, and less or more beyond them. Fails at the centre of an arc.
Err findNormalizedParam(const GCurve& line, const XYZ& point, double& normalizedParam);

class HostObj : public Element {
public:
    ~HostObj() override;

    const HostObjAttr* getHostObjAttr() const;    // null without a type
    double getHostWidth() const;                  // total of all layers; 0 without a type
    const Level* getLevel() const;                // null without one
    // The plane halfway through the layers. In a curved wall, it touches the location line at the point that is nearest
    // to the given one. A CurtainElement has none.
    virtual std::optional<Plane> getMiddlePlane(const XYZ&) const { return {}; }

    // Returns a coordinate system that moves with the host.
    virtual Trf getPlacement() const;
    // Moves, turns or mirrors the host, with everything in it. Fails if a wall, floor, roof or ceiling would tilt.
    virtual Err moveBy(const Trf& by);

    // --- openings ---
    const std::vector<ElementId>& getCutterIds() const { return cutters_; }
    void addCutter(ElementId id);
    void removeCutter(ElementId id);
    // Return the openings of one cutter, or of all.
    std::vector<HostCut> getCutsBy(ElementId cutterId) const;
    std::vector<HostCut> getCuts() const;
    // Whether the cut goes through both sides.
    bool isCutThroughBy(const HostCut& cut) const;
    // Returns where a cut through the host enters it, and where the whole outline has left it. Both are distances from
    // the outline along the cut's direction. For a cut along the host, they are -kEndless and kEndless, except in a
    // curved wall.
    virtual Range getRangeInHost(const HostCut& cut) const;
    // Makes the body with the openings of these cutters only. The body is empty if the host has no layers, or if the
    // openings leave nothing of it.
    Err makeBodyCutBy(std::span<const ElementId> cutterIds, Geometry& body) const;

    // --- faces ---
    // Returns the body's faces, except for those made by cutters. They are valid until the document changes.
    std::vector<const Face*> getOwnFaces() const { return getFacesOfStep(*this, {GeomStep::Base, getId()}); }
    // Returns those of the body's own faces that point up or, if `top` is false, down, even obliquely. Fails if there
    // are none.
    Err getTopOrBottomFaces(bool top, std::vector<const Face*>& faces) const;

    GeomStepList getGeomSteps() const override;

    // --- curtain grids ---
    // Takes over the grid lines and mullions, and panels that are components or hosts. They are then deleted with this
    // host.
    void setCurtainGrids(std::vector<CurtainGrid> grids);
    // Returns the number of curtain grids.
    int numCGDrivers() const { return static_cast<int>(curtainGrids_.size()); }
    const CurtainGrid* getCurtainGrid(int i) const { return &curtainGrids_[i]; }

protected:
    HostObj() = default;
    HostObj(const HostObj&) = default;
    HostObj& operator=(const HostObj&) = default;

    // Creates the solid, and leaves in `cuts` what remains to be cut. In the FaceHist of the host's own faces, `madeBy`
    // is the host's id, and `kind` is Start and End for the two main faces.
    virtual Err makeBody(Geometry& body, std::vector<HostCut>& cuts) const = 0;
    // Returns the positions that the sides of the host would have with this width, measured from its present middle
    // plane.
    virtual Range getSides(double width) const { return {-width / 2, width / 2}; }
    // Whether the first layer is at the main face whose FaceHist has the kind Start.
    virtual bool startsWithFirstLayer() const = 0;
    void listParents(std::vector<ElementId>& parents) const override;
    // Adds modelling steps of the host, such as the joints of a wall, between the step for its body and those for cuts.
    virtual void addShapeSteps(GeomStepList&) const {}

    // Area and volume. Subclasses with more parameters add these two to their tables.
    std::span<const KindParameter> getKindParameters() const override;
    static KindParameter areaParameter();
    static KindParameter volumeParameter();

private:
    Err makeGRep(GRep& rep) const final;
    std::vector<HostCut> getCutsBy(std::span<const ElementId> cutterIds) const;
    void setLayerMaterials(Geometry& body) const;

    Range getReach(const HostCut& cut) const;
    struct HostState {
        double width = 0;
        bool wasCurved = false;
    };
    bool wentThrough(const HostCut& cut, const HostState& stateWhenCut) const;
    bool goesThroughWithNiches(const HostCut& cut, const Plane& middle, const Range& sides) const;
    void adaptToWidth(std::span<HostCut* const> cuts, GeomStep::Kind kind, const Range& oldSides) const;

    std::vector<ElementId> cutters_;                            // in ascending order
    std::unordered_map<ElementId, HostState> statesWhenCut_;    // the host's state when each cutter was added
    std::vector<CurtainGrid> curtainGrids_;
    ElementId curtainId_;    // the curtain wall, if this host is one of its panels
};
