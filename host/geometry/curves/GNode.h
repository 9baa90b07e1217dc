// The base of everything drawable: curves, faces, solids, groups. host/document/display has groups and visitors.
#pragma once

#include <cstdint>
#include <memory>

#include "host/base/ElementId.h"

class GVisitor;

enum class GNodeType {
    Arc = 0,
    InstanceArray = 2,
    BRep = 6,
    Ellipse = 14,
    Face = 15,
    Filter = 17,
    Group = 19,
    HermiteSpline = 21,
    Instance = 23,
    Line = 24,
    NurbSpline = 28,
    PolyCurve = 30,
    PolyLine = 31,
    PolyMesh = 32,
    Rep = 41,
};
inline constexpr int kNumGNodeTypes = 42;    // includes unused values

class GNode {
public:
    virtual ~GNode() = default;

    virtual GNodeType getGNodeType() const = 0;
    // Returns a copy that can be changed without affecting this node.
    virtual std::unique_ptr<GNode> copyNode() const = 0;

    virtual int numSubNodes() const { return 0; }
    virtual const GNode* getSubNode(int) const { return nullptr; }
    void traverseSubnodes(GVisitor& visitor) const;    // defined in host/document/display

    // Identifies the node among its siblings, for example a curve in its loop or a face in its solid.
    int getId() const { return id_; }
    void setId(int id) { id_ = id; }

    ElementId getGStyleId() const { return gStyleId_; }
    void setGStyleId(ElementId id) { gStyleId_ = id; }

    // Returns how the node is drawn: 0 is normal. By default, visitors skip nodes with the codes 1, 2, 5, 7 and 8,
    // which mark construction lines and other sketching aids.
    int getDisplayCode() const { return displayCode_; }
    void setDisplayCode(int code) { displayCode_ = static_cast<std::uint8_t>(code & 15); }

protected:
    GNode() = default;
    GNode(const GNode&) = default;
    GNode& operator=(const GNode&) = default;

private:
    int id_ = -1;
    ElementId gStyleId_;
    std::uint8_t displayCode_ = 0;
};
