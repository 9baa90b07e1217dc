// A mesh of triangles, such as terrain, or a shape with many faces from a file.
#pragma once

#include <optional>

#include "host/geometry/curves/GNode.h"
#include "host/geometry/polygons/FacetedTopology.h"

class GPolyMesh final : public GNode {
public:
    GPolyMesh() = default;
    explicit GPolyMesh(FacetedTopology topology) : topology_(std::move(topology)) {}
    ~GPolyMesh() override;
    GPolyMesh(const GPolyMesh&) = default;
    GPolyMesh& operator=(const GPolyMesh&) = default;

    GNodeType getGNodeType() const override { return GNodeType::PolyMesh; }
    std::unique_ptr<GNode> copyNode() const override { return std::make_unique<GPolyMesh>(*this); }

    const FacetedTopology& getFacetedTopology() const { return topology_; }
    FacetedTopology& getFacetedTopologyForWrite() {
        volume_.reset();
        return topology_;
    }
    // Returns 0 for an open mesh.
    double getVolume() const;
    ElementId getMaterialId() const { return materialId_; }
    void setMaterialId(ElementId id) { materialId_ = id; }

private:
    FacetedTopology topology_;
    ElementId materialId_;
    mutable std::optional<double> volume_;    // cached, because many elements may share a mesh
};
