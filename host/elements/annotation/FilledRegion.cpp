#include "host/elements/annotation/FilledRegion.h"

#include "host/document/display/GGroup.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/StyleSettings.h"

FilledRegionType::~FilledRegionType() = default;
FilledRegion::~FilledRegion() = default;

FilledRegionType::FilledRegionType(ElementId fillPattern, PackedColor color) : patternId_(fillPattern), color_(color) {}

void FilledRegionType::setColor(PackedColor color) {
    change();
    color_ = color;
}

std::span<const KindParameter> FilledRegionType::getKindParameters() const {
    static const KindParameter parameters[] = {
        {LINE_COLOR,
         [](const Element& e) {
             return ParameterValue(static_cast<int>(static_cast<const FilledRegionType&>(e).getColor()));
         },
         [](Element& e, const ParameterValue& v) -> Err {
             static_cast<FilledRegionType&>(e).setColor(static_cast<PackedColor>(v.asInteger()));
             return 0;
         }},
    };
    return parameters;
}

FilledRegion::FilledRegion(ElementId view, ElementId type, ElementId sketch) : sketchId_(sketch) {
    setOwnerDBView(view);
    initTypeId(type);
    setCategoryId(OST_DetailItems);
}

ElementId FilledRegion::getFillPatternId() const {
    const auto* type = getDocument()->getElementAs<FilledRegionType>(getTypeId());
    return type ? type->getFillPatternId() : ElementId();
}

void FilledRegion::setAssocLevelId(ElementId id) {
    Element::setAssocLevelId(id);
    if (auto* sketch = getDocument()->getElementAs<Sketch>(sketchId_)) sketch->setAssocLevelId(id);
}

Err FilledRegion::makeGRep(GRep& rep) const {
    const auto* sketch = getDocument()->getElementAs<Sketch>(sketchId_);
    const auto* type = getDocument()->getElementAs<FilledRegionType>(getTypeId());
    std::vector<CurveLoop> loops;
    if (!sketch || !type || sketch->getCurveLoops(loops)) return 1;
    auto area = std::make_unique<Geometry>();
    for (const std::vector<CurveLoop>& part : groupCurveLoops(std::move(loops), sketch->getNorm())) {
        Face* face = area->addFace(part, sketch->getPlane());
        if (!face) return 1;
        face->getFillingForWrite() = GFilling{type->getFillPatternId(), type->getColor()};
    }
    rep.setObjectType(GRep::ViewSpecific);
    if (!area->isEmpty()) rep.attachSubNode(std::move(area));
    return 0;
}

void FilledRegion::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    parents.push_back(sketchId_);
}

namespace {

const FilledRegionType& findOrAddType(ADocument& document, ElementId pattern, PackedColor color) {
    for (const FilledRegionType* type : document.getElements<FilledRegionType>())
        if (type->getFillPatternId() == pattern && type->getColor() == color) return *type;
    FilledRegionType& type = document.add(std::make_unique<FilledRegionType>(pattern, color));
    const FillPattern* record = document.getStyleSettings()->getFillPatternTable()->get(pattern);
    type.setName(record ? record->name : AString());
    return type;
}

}    // namespace

FilledRegion* createFilledRegion(ADocument& document, ElementId view, ElementId fillPattern, PackedColor color,
                                 const Face& face) {
    if (!face.isPlanar()) return nullptr;
    std::vector<CurveLoop> loops;
    for (int i = 0; i < face.numLoops(); ++i) loops.push_back(convertEdgeLoopToCurveLoop(face.getLoop(i)));
    Sketch* sketch = createSketchForCurveLoops(document, loops, &face.getPlane());
    if (!sketch) return nullptr;
    const FilledRegionType& type = findOrAddType(document, fillPattern, color);
    FilledRegion& region = document.add(std::make_unique<FilledRegion>(view, type.getId(), sketch->getId()));
    sketch->setUserId(region.getId());
    return &region;
}
