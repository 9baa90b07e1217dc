#include "host/components/ImportSymbol.h"

ImportSymbol::~ImportSymbol() = default;
ImportInstance::~ImportInstance() = default;

ImportSymbol::ImportSymbol(const AString& name, ElementId category, std::unique_ptr<GRep> graphics) {
    setName(name);
    setCategoryId(category);
    setGraphics(std::move(graphics));
}

void ImportSymbol::setGraphics(std::unique_ptr<GRep> graphics) {
    change();
    graphics_ = graphics ? std::move(graphics) : std::make_unique<GRep>();
}

GRep& ImportSymbol::getGRepForWrite() {
    change();
    // A roll-back or the graphics of instances may still need the old ones.
    if (graphics_.use_count() > 1) graphics_ = std::make_shared<GRep>(*graphics_);
    return const_cast<GRep&>(*graphics_);
}

Err ImportSymbol::makeGRep(GRep& rep) const {
    if (!graphics_->hasContent()) return 0;
    rep.setGStyleId(graphics_->getGStyleId());
    rep.setObjectType(graphics_->getObjectType());
    rep.attachSubNode(std::make_unique<GInstance>(graphics_, Trf()));
    return 0;
}

ImportInstance::ImportInstance(const ImportSymbol& symbol) {
    changeTypeIdInternal(symbol.getId());
    setCategoryId(symbol.getCategoryId());
}

ImportInstance* createImportInstance(ADocument& document, const AString& name, ElementId category, std::unique_ptr<GRep> graphics) {
    const ImportSymbol& symbol = document.add(std::make_unique<ImportSymbol>(name, category, std::move(graphics)));
    return &document.add(std::make_unique<ImportInstance>(symbol));
}
