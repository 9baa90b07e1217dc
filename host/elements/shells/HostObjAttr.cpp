#include "host/elements/shells/HostObjAttr.h"

#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/BuiltInParameters.h"

HostObjAttr::~HostObjAttr() = default;
BasicWallType::~BasicWallType() = default;
FloorAttributes::~FloorAttributes() = default;
RoofAttributes::~RoofAttributes() = default;
CeilingAttributes::~CeilingAttributes() = default;

HostObjAttr::HostObjAttr(ElementId category, double width) {
    setCategoryId(category);
    setWidth(width);
}

void HostObjAttr::setCompoundStructure(CompoundStructure structure) {
    change();
    structure_ = std::move(structure);
}

void HostObjAttr::setWidth(double width) {
    const CompoundStructureLayer layer{width};
    setCompoundStructure(CompoundStructure::isValidLayer(layer) ? CompoundStructure({layer}) : CompoundStructure());
}

BasicWallType::BasicWallType(double width, WallFunction function)
    : ElementKind(OST_Walls, width), function_(function) {}
FloorAttributes::FloorAttributes(double width) : ElementKind(OST_Floors, width) {}
RoofAttributes::RoofAttributes(double width) : ElementKind(OST_Roofs, width) {}
CeilingAttributes::CeilingAttributes(double width) : ElementKind(OST_Ceilings, width) {}

void BasicWallType::setWallFunction(WallFunction function) {
    change();
    function_ = function;
}

std::span<const KindParameter> BasicWallType::getKindParameters() const {
    static constexpr KindParameter kParameters[] = {
        {WALL_TYPE_IS_EXTERIOR,
         [](const Element& e) {
             return ParameterValue(int(static_cast<const BasicWallType&>(e).function_ == WallFunction::Exterior));
         },
         [](Element& e, const ParameterValue& v) -> Err {
             static_cast<BasicWallType&>(e).setWallFunction(v.asInteger() ? WallFunction::Exterior
                                                                          : WallFunction::Interior);
             return 0;
         }},
    };
    return kParameters;
}
