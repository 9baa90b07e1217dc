// Geometry that users can't edit, such as an imported mesh. A symbol owns the geometry, and an instance shows it.
//
//   ImportInstance* instance = createImportSymbolAndInstance(document, "Lamp", OST_Furniture, std::move(graphics));
//   instance->setAssocLevelId(level);
#pragma once

#include "host/document/display/SharedGRep.h"
#include "host/elements/components/Instance.h"

class ImportSymbol final : public ElementKind<ImportSymbol, ElementType> {
public:
    ImportSymbol(const AString& name, ElementId category, std::unique_ptr<GRep> graphics);
    ~ImportSymbol() override;

    // Don't keep the reference: other elements may share the graphics later, and would also change.
    GRep& getGRepForWrite();

    // Keeps a copy of the graphics without openings until getGRepForWrite is called. getUncutGraphics returns null if
    // there is none.
    void keepUncutGraphics(std::unique_ptr<GRep> graphics);
    const SharedGRep* getUncutGraphics() const { return uncutGraphics_.get() ? &uncutGraphics_ : nullptr; }

protected:
    Err makeGRep(GRep& rep) const override {
        graphics_.addTo(rep);
        return 0;
    }

private:
    SharedGRep graphics_, uncutGraphics_;
};

using MasterImportSymbol = ImportSymbol;

class ImportInstance final : public ElementKind<ImportInstance, Instance> {
public:
    explicit ImportInstance(const ImportSymbol& symbol);
    ~ImportInstance() override;

    void setOffset(double height) { setHeightAboveLevel(height); }
};

// Makes a symbol, and an instance that shows the graphics where they are.
ImportInstance* createImportSymbolAndInstance(ADocument& document, const AString& name, ElementId category,
                                              std::unique_ptr<GRep> graphics);
