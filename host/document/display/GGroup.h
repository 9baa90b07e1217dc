// Graphics nodes that contain others. The graphics of an element are a tree of nodes.
//
//   auto rep = std::make_unique<GRep>();
//   rep->attachSubNode(std::move(solid));
//
// To walk through it, use a GVisitor, or forEachNode if you only need nodes and transforms.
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

    void attachSubNode(std::unique_ptr<GNode> node);    // at the end; ignores null
    void attachSubNodes(std::vector<std::unique_ptr<GNode>> nodes);
    std::vector<std::unique_ptr<GNode>> detachSubNodesInOrder() { return std::exchange(nodes_, {}); }

    // Only includes what is visible in 3D views. Fails if that has no extent.
    Err getBBox(BBox& box) const;

private:
    std::vector<std::unique_ptr<GNode>> nodes_;
};

// Applies a rigid transform to everything in the group.
void transformNodes(GGroup& group, const Trf& trf);

// The graphics of an element, or a part of them.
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
    // Returns the first solid that is visible in 3D views, or null. Only searches the graphics themselves, their
    // filters, and instances without a transform.
    const Geometry* getGeometry() const;
    double getVolume() const;    // of the solids and closed meshes that are visible in 3D views

private:
    ObjectType objectType_ = Model;
};

// Shows the graphics of a symbol in another position. Other instances can share these graphics.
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

// The graphics of a symbol, repeated at equal steps, such as the balusters of a railing.
class GInstanceArray final : public GNode {
public:
    // The step leads from the first copy to the second, in the coordinates of the symbol.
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

// The views that show a part of a family. If no bit is set, all views do.
class FamElemVisibility {
public:
    enum Bit { In3d = 2, Plan = 4, CeilingPlan = 8, FrontBack = 16, LeftRight = 32, Cut = 64 };

    explicit FamElemVisibility(bool setAllBits)
        : bits_(setAllBits ? In3d | Plan | CeilingPlan | FrontBack | LeftRight | Cut : 0) {}

    bool has(Bit bit) const { return (bits_ & bit) != 0; }
    void set(Bit bit, bool on) { bits_ = on ? bits_ | bit : bits_ & ~bit; }
    friend bool operator==(const FamElemVisibility&, const FamElemVisibility&) = default;

private:
    int bits_;
};

// The kind of view for which graphics are filtered.
struct GFilterTestData {
    enum ViewType { ThreeD = 0, Plan = 1 };

    int viewType = ThreeD;
};

// A group that is only visible in some views: the swing of a door only in plans, for example.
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

// Calls `action` for each node that is neither a group nor an instance, such as a solid or a curve, with the transform
// from its coordinates to those of the root. Includes the symbols of instances, but nothing that a GFilter hides in the
// view.
void forEachNode(const GNode& root, const std::function<void(const GNode&, const Trf&)>& action,
                 const GFilterTestData& view = {});
