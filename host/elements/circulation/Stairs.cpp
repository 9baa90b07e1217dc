#include "host/elements/circulation/Stairs.h"

#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/BuiltInParameters.h"

StairsCurveData::~StairsCurveData() = default;
StairsAttributes::~StairsAttributes() = default;
RampSym::~RampSym() = default;
Stairs_Legacy::~Stairs_Legacy() = default;
BaseRailing::~BaseRailing() = default;

const StairsCurveData* asStairsCurveData(const Element* element) {
    const auto* curve = dynamic_cast<const CurveElem*>(element);
    return curve ? dynamic_cast<const StairsCurveData*>(curve->getUserData()) : nullptr;
}

StairsAttributes::StairsAttributes(const AString& name, const Values& values) : values_(values) {
    setName(name);
    setCategoryId(OST_Stairs);
}

void StairsAttributes::set(const Values& values) {
    change();
    values_ = values;
}

RampSym::RampSym(const AString& name, Shape shape, double thickness, double slope)
    : shape_(shape), thickness_(thickness), slope_(slope) {
    setName(name);
    setCategoryId(OST_Ramps);
}

std::span<const KindParameter> RampSym::getKindParameters() const {
    static const KindParameter parameters[] = {
        {RAMP_ATTR_SHAPE, [](const Element& e) { return ParameterValue(static_cast<const RampSym&>(e).shape_); }},
        {RAMP_ATTR_THICKNESS,
         [](const Element& e) { return ParameterValue(static_cast<const RampSym&>(e).thickness_); }},
    };
    return parameters;
}

Stairs_Legacy::Stairs_Legacy(const ElementType& type, Values values, std::unique_ptr<GRep> graphics)
    : ElementKind(std::move(graphics)), values_(std::move(values)) {
    initTypeId(type.getId());
    setCategoryId(type.getCategoryId());
}

void Stairs_Legacy::set(Values values) {
    change();
    values_ = std::move(values);
}

bool Stairs_Legacy::isRamp() const { return getDocument() && getDocument()->getElementAs<RampSym>(getTypeId()); }

const StairsAttributes* Stairs_Legacy::getConstStairsAttributes() const {
    return getDocument() ? getDocument()->getElementAs<StairsAttributes>(getTypeId()) : nullptr;
}

int Stairs_Legacy::countTotalNumberOfRisersInRuns() const {
    std::size_t count = 0;
    for (const StairsRun& run : values_.runs) count += run.riserIds.size();
    return static_cast<int>(count);
}

void Stairs_Legacy::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    parents.push_back(values_.sketchId);
}

BaseRailing::BaseRailing(std::unique_ptr<GRep> graphics, ElementId host)
    : ElementKind(std::move(graphics)), hostId_(host) {
    setCategoryId(OST_StairsRailing);
}

void BaseRailing::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    parents.push_back(hostId_);
}
