// Shapes that came from a file and are no components of this application: the symbol owns them, and an instance shows
// them.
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

    // To be changed at once: whoever looks at the document afterwards keeps what is there then.
    GRep& getGRepForWrite();

    // How it looked before openings were cut out of it, until somebody changes it. Null for all others.
    void keepUncut(std::unique_ptr<GRep> graphics);
    const SharedGRep* getUncut() const { return uncut_.get() ? &uncut_ : nullptr; }

protected:
    Err makeGRep(GRep& rep) const override {
        graphics_.addTo(rep);
        return 0;
    }

private:
    SharedGRep graphics_, uncut_;
};

using MasterImportSymbol = ImportSymbol;

class ImportInstance final : public ElementKind<ImportInstance, Instance> {
public:
    explicit ImportInstance(const ImportSymbol& symbol);
    ~ImportInstance() override;

    void setOffset(double height) { setHeightAboveLevel(height); }
};

// Makes the symbol and the one instance of it, where the graphics are.
ImportInstance* createImportSymbolAndInstance(ADocument& document, const AString& name, ElementId category,
                                              std::unique_ptr<GRep> graphics);
