#include "host/elements/components/ImportSymbol.h"

ImportSymbol::~ImportSymbol() = default;
ImportInstance::~ImportInstance() = default;

ImportSymbol::ImportSymbol(const AString& name, ElementId category, std::unique_ptr<GRep> graphics)
    : graphics_(std::move(graphics)) {
    setName(name);
    setCategoryId(category);
}

GRep& ImportSymbol::getGRepForWrite() {
    change();
    uncutGraphics_ = {};
    return graphics_.getForWrite();
}

void ImportSymbol::keepUncutGraphics(std::unique_ptr<GRep> graphics) {
    change();
    uncutGraphics_ = SharedGRep(std::move(graphics));
}

ImportInstance::ImportInstance(const ImportSymbol& symbol) {
    initTypeId(symbol.getId());
    setCategoryId(symbol.getCategoryId());
}

ImportInstance* createImportSymbolAndInstance(ADocument& document, const AString& name, ElementId category,
                                              std::unique_ptr<GRep> graphics) {
    const ImportSymbol& symbol = document.add(std::make_unique<ImportSymbol>(name, category, std::move(graphics)));
    return &document.add(std::make_unique<ImportInstance>(symbol));
}
