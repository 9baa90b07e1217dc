// The layers of walls, floors, roofs and ceilings.
//
//   wallType.setCompoundStructure(CompoundStructure({{0.05, MaterialFunctionAssignment::Finish1, plaster},
//                                                    {0.95, MaterialFunctionAssignment::Structure, brick}}));
//
// In a wall, the first layer is on the left, seen along the location line, unless the wall is flipped. All layers have
// the wall's height. In a floor, roof or ceiling, the first layer is at the top.
#pragma once

#include <cmath>
#include <optional>
#include <vector>

#include "host/base/ElementId.h"

enum class MaterialFunctionAssignment {
    None = 0,
    Structure = 1,
    Substrate = 2,
    Insulation = 3,
    Finish1 = 4,
    Finish2 = 5,
    Membrane = 6,
};

struct CompoundStructureLayer {
    double width = 0;
    MaterialFunctionAssignment function = MaterialFunctionAssignment::Structure;
    ElementId materialId;
    std::optional<bool> isVentilated{};    // unset if unknown
};

class CompoundStructure {
public:
    CompoundStructure() = default;
    explicit CompoundStructure(std::vector<CompoundStructureLayer> layers) : layers_(std::move(layers)) {}

    static bool isValidLayer(const CompoundStructureLayer& layer) {
        return std::isfinite(layer.width) && layer.width > 0;
    }

    int getNumLayers() const { return static_cast<int>(layers_.size()); }
    const std::vector<CompoundStructureLayer>& getLayers() const { return layers_; }
    double getLayerWidth(int i) const { return layers_[i].width; }
    MaterialFunctionAssignment getLayerFunction(int i) const { return layers_[i].function; }
    ElementId getMaterialId(int i) const { return layers_[i].materialId; }
    double getWidth() const {
        double width = 0;
        for (const CompoundStructureLayer& layer : layers_) width += layer.width;
        return width;
    }

private:
    std::vector<CompoundStructureLayer> layers_;
};
