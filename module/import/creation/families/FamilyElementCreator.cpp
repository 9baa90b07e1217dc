#include "module/import/creation/families/FamilyElementCreator.h"

#include "host/document/model/Transaction.h"
#include "host/elements/components/ImportSymbol.h"
#include "host/elements/components/NewFamily.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/ExtrusionBuilder.h"
#include "module/import/creation/families/ImportSymbols.h"
#include "host/base/Err.h"
#include "module/import/session/ImportSession.h"

FamilyElementCreator::~FamilyElementCreator() = default;

Err FamilyElementCreator::createInternal(ElementCreatorSet& set, ADocument& document, ElementCreatorId) {
    createNeeded(set, document);
    Transaction transaction(document, "Make a family");
    const AString name = set.takeFamilyName(name_, number_);
    Family& family = createEmptyFamilyOfCategoryInDocument(document, getFamilyCategoryId(), name);
    auto& symbol = *document.getElementAs<FamilySymbol>(family.collectExistingMasterIds().front());
    if (Err err = fill(set, family, symbol)) return err;
    transaction.commit();
    setElementId(symbol.getId());
    return 0;
}

static void addSolid(Family& family, const IFCImportExtrusionData& solid, ImportSession& session, const FamElemVisibility& visibility, GGroup& others) {
    const Err err = createCutGenSweep(*family.getDocument(), family.getId(), solid, visibility);
    if (!err) return;
    auto geometry = std::make_unique<Geometry>();
    if (solid.makeSolid(*geometry) && addExtrusionToGeometry(solid.getExtrusion(0), *geometry))
        warnNoGenSweep(err, solid.getInstNum(), session);
    else others.attachSubNode(std::move(geometry));
}

Err addShapeToFamily(Family& family, ProductShape shape, ImportSession& session, const FamElemVisibility& visibility) {
    const std::size_t before = family.getContents().size();
    for (const IFCImportExtrusionData& solid : shape.solids.getAllExtrusions()) addSolid(family, solid, session, visibility, shape.graphics);
    if (shape.graphics.numSubNodes() > 0) {
        auto graphics = std::make_unique<GRep>();
        graphics->attachSubNodes(shape.graphics.detachSubNodesInOrder());
        ImportInstance* shapes = nullptr;
        if (Err err = addImportSymbolToFamily(family, std::move(graphics), visibility, shapes)) return err;
    }
    return family.getContents().size() > before ? 0 : kEmptyShape;
}

// The first is called "Chair 2", for the body is the chair itself.
Err addDrawingsToFamily(Family& family, std::vector<ProductDrawing> drawings, ImportSession& session) {
    ADocument& document = *family.getDocument();
    int number = 1;
    for (ProductDrawing& drawing : drawings) {
        const ElementId subcategory = getSubcategoryIdForImport(session, family.getCategoryId(), drawing.purpose);
        auto graphics = std::make_unique<GRep>();
        graphics->attachSubNodes(drawing.graphics.detachSubNodesInOrder());
        ImportInstance* const shown =
            createImportInstance(document, AString::format("%s %d", family.getName(), ++number), subcategory, std::move(graphics));
        shown->setName(drawing.identifier);
        for (const ElementId id : {shown->getTypeId(), shown->getId()})
            if (Err err = registerElementWithFamily(document, family.getId(), id)) return err;
    }
    return 0;
}
