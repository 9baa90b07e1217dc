// Visits graphics nodes, with one action for each type of node.
//
//   class Writer : public GVisitor {
//       void visit(const GNode& node) override {
//           if (!isExcluded(node)) actions().act(*this, node);
//       }
//       void writeLine(const GNode& node);
//       static const GVisitorActionMap<Writer>& actions();
//   };
//   GVisitorActionMap<Writer> map([](auto& map) { map[GNodeType::Line] = &Writer::writeLine; });
//
// If a node has no action, its sub-nodes are visited.
#pragma once

#include <array>

#include "host/geometry/curves/GNode.h"

class DBView;

class GVisitor {
public:
    virtual ~GVisitor();

    virtual void visit(const GNode& node) = 0;
    virtual const DBView* getDBView() const { return nullptr; }
    // Returns true for nodes that are only aids for sketching.
    virtual bool isExcluded(const GNode& node) const;

protected:
    GVisitor() = default;
    GVisitor(const GVisitor&) = default;
    GVisitor& operator=(const GVisitor&) = default;
};

template <class Visitor>
class GVisitorActionMap {
public:
    using Action = void (Visitor::*)(const GNode&);

    template <class Fill>
    explicit GVisitorActionMap(const Fill& fill) {
        fill(*this);
    }

    Action& operator[](GNodeType type) { return actions_[static_cast<int>(type)]; }

    void act(Visitor& visitor, const GNode& node) const {
        if (const Action action = actions_[static_cast<int>(node.getGNodeType())]) (visitor.*action)(node);
        else node.traverseSubnodes(visitor);
    }

private:
    std::array<Action, kNumGNodeTypes> actions_{};
};
