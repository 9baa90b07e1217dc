// Graphics nodes that hold others: the tree that an element is drawn from.
//
//   auto rep = std::make_unique<GRep>();
//   rep->attachSubNode(std::move(solid));
//
// Who looks at a tree takes a GVisitor, or forEachNode when all that matters is what is there and where.
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "host/geometry/solids/Geometry.h"

class GGroup : public GNode {
public:
    GGroup() = default;
    GGroup(const GGroup& other);
    GGroup& operator=(const GGroup& other);
    GGroup(GGroup&&) noexcept = default;
    GGroup& operator=(GGroup&&) noexcept = default;
    ~GGroup() override;

    GNodeType getGNodeType() const override { return GNodeType::Group; }
    std::unique_ptr<GNode> copyNode() const override { return std::make_unique<GGroup>(*this); }
    int numSubNodes() const final { return static_cast<int>(nodes_.size()); }
    const GNode* getSubNode(int i) const final { return nodes_[i].get(); }
    GNode* getSubNodeForWrite(int i) { return nodes_[i].get(); }

    void attachSubNode(std::unique_ptr<GNode> node);    // at the end; null does nothing
    void attachSubNodes(std::vector<std::unique_ptr<GNode>> nodes);
    std::vector<std::unique_ptr<GNode>> detachSubNodesInOrder() { return std::exchange(nodes_, {}); }

    // Fails when nothing has an extent.
    Err getBBox(BBox& box) const;

private:
    std::vector<std::unique_ptr<GNode>> nodes_;
};

// Turns and moves all that is in the group.
void transformNodes(GGroup& group, const Trf& trf);

// The whole graphics of an element.
class GRep final : public GGroup {
public:
    enum ObjectType { ViewSpecific = 2, Model = 3 };

    GRep() = default;
    GRep(const GRep&) = default;
    GRep& operator=(const GRep&) = default;
    ~GRep() override;

    GNodeType getGNodeType() const override { return GNodeType::Rep; }
    std::unique_ptr<GNode> copyNode() const override { return std::make_unique<GRep>(*this); }

    ObjectType getObjectType() const { return objectType_; }
    void setObjectType(ObjectType type) { objectType_ = type; }

    bool hasContent() const { return numSubNodes() > 0; }
    // The first solid that 3D views show as it was made: directly, or in an instance that doesn't move it. Null
    // when there is none.
    const Geometry* getGeometry() const;
    double getVolume() const;    // of all solids and closed meshes

private:
    ObjectType objectType_ = Model;
};

// The graphics of a symbol, seen somewhere else. Several instances share them.
class GInstance final : public GNode {
public:
    GInstance(std::shared_ptr<const GRep> symbol, const Trf& trf) : symbol_(std::move(symbol)), trf_(trf) {}
    ~GInstance() override;

    GNodeType getGNodeType() const override { return GNodeType::Instance; }
    std::unique_ptr<GNode> copyNode() const override { return std::make_unique<GInstance>(*this); }

    const Trf& getTrf() const { return trf_; }
    const GRep* getSymbolGRep() const { return symbol_.get(); }

private:
    std::shared_ptr<const GRep> symbol_;
    Trf trf_;
};

// The same several times at equal steps, as the balusters of a railing.
class GInstanceArray final : public GNode {
public:
    // The step leads from the first one to the second, in the coordinates of the symbol.
    GInstanceArray(std::shared_ptr<const GRep> symbol, const Trf& first, const Trf& step, int count)
        : symbol_(std::move(symbol)), first_(first), step_(step), count_(count) {}
    ~GInstanceArray() override;

    GNodeType getGNodeType() const override { return GNodeType::InstanceArray; }
    std::unique_ptr<GNode> copyNode() const override { return std::make_unique<GInstanceArray>(*this); }

    const GRep* getSymbolGRep() const { return symbol_.get(); }
    std::vector<Trf> getTrfs() const;

private:
    std::shared_ptr<const GRep> symbol_;
    Trf first_, step_;
    int count_;
};

// Which views show something that belongs to a family. Without any bit, all of them do.
class FamElemVisibility {
public:
    enum Bit { In3d = 2, Plan = 4, CeilingPlan = 8, FrontBack = 16, LeftRight = 32, Cut = 64 };

    explicit FamElemVisibility(bool isModel)
        : bits_(isModel ? In3d | Plan | CeilingPlan | FrontBack | LeftRight | Cut : 0) {}

    bool has(Bit bit) const { return (bits_ & bit) != 0; }
    void set(Bit bit, bool on) { bits_ = on ? bits_ | bit : bits_ & ~bit; }
    friend bool operator==(const FamElemVisibility&, const FamElemVisibility&) = default;

private:
    int bits_;
};

// The view that somebody looks for.
struct GFilterTestData {
    enum ViewType { ThreeD = 0, Plan = 1 };

    int viewType = ThreeD;
};

// A group that only some views show: the swing of a door is seen in plans alone.
class GFilter final : public GGroup {
public:
    explicit GFilter(const FamElemVisibility& visibility) : visibility_(visibility) {}
    ~GFilter() override;

    GNodeType getGNodeType() const override { return GNodeType::Filter; }
    std::unique_ptr<GNode> copyNode() const override { return std::make_unique<GFilter>(*this); }

    bool isGoodView(const GFilterTestData& view) const;

private:
    FamElemVisibility visibility_;
};

// Everything that is no group and that the view shows, with the transform from its own coordinates into those of
// the root. The symbols of instances are entered.
void forEachNode(const GNode& root, const std::function<void(const GNode&, const Trf&)>& look,
                 const GFilterTestData& view = {});
