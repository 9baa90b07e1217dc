#include "host/components/FamilyInstance.h"

#include "host/sketch/DatumPlane.h"

FamilyInstance::~FamilyInstance() = default;

FamilyInstance::FamilyInstance(ElementId symbol) { changeTypeIdInternal(symbol); }

FamilyInstance& FamilyInstance::create(ADocument& document, const FamilySymbol& symbol, const Trf& trf, ElementId level) {
    FamilyInstance& instance = document.add(std::make_unique<FamilyInstance>(symbol.getId()));
    if (level.isValid()) instance.setAssocLevelId(level);
    instance.setTrf(trf);
    return instance;
}

FamilySymbol* FamilyInstance::getComputedSymbol() const {
    return getDocument() ? getDocument()->getElementAs<FamilySymbol>(getTypeId()) : nullptr;
}

AString FamilyInstance::getName() const {
    const AString own = Element::getName();
    const FamilySymbol* symbol = own.empty() ? getComputedSymbol() : nullptr;
    return symbol ? symbol->getName() : own;
}

ElementId FamilyInstance::getCategoryId() const {
    const FamilySymbol* symbol = getComputedSymbol();
    return symbol ? symbol->getCategoryId() : ElementId();
}

void FamilyInstance::setStructType(StructuralType type) {
    change();
    structuralType_ = type;
}

void FamilyInstance::setIsInvisible(bool isInvisible) {
    change();
    isInvisible_ = isInvisible;
}

// --- columns ---------------------------------------------------------------------------------------------

namespace {

double getHeight(const ADocument* document, const FamilyLevelRef& ref) {
    const auto* level = document ? document->getElementAs<Level>(ref.levelId) : nullptr;
    return ref.offset + (level ? level->getElevation() : 0);
}

}  // namespace

double FamilyInstance::getSymbolHeight() const {
    const FamilySymbol* symbol = getComputedSymbol();
    const GRep* graphics = symbol ? symbol->getGRep() : nullptr;
    Outline box;
    return graphics && graphics->getBBox(box) == 0 ? box.max.z : 0;
}

double FamilyInstance::getStretch() const {
    if (!top_) return 1;
    const double height = getHeight(getDocument(), *top_) - getTrf().origin.z, own = getSymbolHeight();
    return height > kVertexTolerance && own > kVertexTolerance && std::abs(height - own) > kVertexTolerance ? height / own : 1;
}

Err FamilyInstance::setTop(const FamilyLevelRef& top) {
    if (!(getHeight(getDocument(), top) - getTrf().origin.z > kVertexTolerance)) return 1;
    change();
    top_ = top;
    return 0;
}

Err FamilyInstance::makeGRep(GRep& rep) const {
    const FamilySymbol* symbol = getComputedSymbol();
    std::shared_ptr<const GRep> graphics = symbol ? symbol->shareGRep() : nullptr;
    if (!graphics) return 1;
    const Trf stretch({1, 0, 0}, {0, 1, 0}, {0, 0, getStretch()}, {});
    rep.attachSubNode(std::make_unique<GInstance>(std::move(graphics), Trf::concatTrf(getTrf(), stretch)));
    return 0;
}

std::span<const KindParameter> FamilyInstance::getKindParameters() const {
    static const KindParameter parameters[] = {
        {HOST_VOLUME_COMPUTED, [](const Element& e) { return ParameterValue(e.getGRep() ? e.getGRep()->getVolume() : 0.); }},
        // From here on for columns alone.
        {FAMILY_BASE_LEVEL_OFFSET_PARAM,
         [](const Element& e) { return ParameterValue(static_cast<const FamilyInstance&>(e).getHeightAboveLevel()); },
         [](Element& e, const ParameterValue& v) { return static_cast<FamilyInstance&>(e).setHeightAboveLevel(v.asDouble()), 0; }},
        {FAMILY_TOP_LEVEL_OFFSET_PARAM,
         [](const Element& e) {
             const auto& column = static_cast<const FamilyInstance&>(e);
             return ParameterValue(column.top_ ? column.top_->offset : column.getHeightAboveLevel() + column.getSymbolHeight());
         },
         [](Element& e, const ParameterValue& v) {
             auto& column = static_cast<FamilyInstance&>(e);
             return column.setTop({column.top_ ? column.top_->levelId : column.getAssocLevelId(), v.asDouble()});
         }},
    };
    const FamilySymbol* symbol = getComputedSymbol();
    return std::span(parameters).first(symbol && symbol->isColumn() ? std::size(parameters) : 1);
}

void FamilyInstance::listParents(std::vector<ElementId>& parents) const {
    Instance::listParents(parents);
    if (top_) parents.push_back(top_->levelId);
}
