#include "module/import/products/InPlaceFamilyCreator.h"

#include "ImporterIFC.h"
#include "host/components/FamilyInstance.h"
#include "host/components/ImportSymbol.h"
#include "host/model/Transaction.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/ExtrusionBuilder.h"
#include "module/import/session/ImportResult.h"

InPlaceFamilyCreator::InPlaceFamilyCreator(InPlaceProduct product)
    : ElementCreator(std::move(product.globalId), std::move(product.properties)),
      name_(std::move(product.name)),
      category_(product.category),
      level_(product.level),
      shape_(std::move(product.shape)) {}

InPlaceFamilyCreator::~InPlaceFamilyCreator() = default;

// A building has a hundred chairs of one name, but their numbers in the file differ.
static AString takeFamilyName(const AString& name, int stepId, ImporterIFC::FamilyNames& taken) {
    AString free = name.empty() ? AString::format(" %d", stepId) : name;
    const AString base = free;
    for (int number = stepId; !taken.insert(free).second; number = number == stepId ? 2 : number + 1)
        free = AString::format("%s %d", base, number);
    return free;
}

void InPlaceFamilyCreator::addSolid(Family& family, const IFCImportExtrusionData& solid, ImporterIFC& importer) {
    const Err err = createCutGenSweep(*family.getDocument(), family.getId(), solid);
    if (!err) return;
    auto geometry = std::make_unique<Geometry>();
    if (solid.makeSolid(*geometry) && addExtrusionToGeometry(solid.getExtrusion(0), *geometry))
        warnNoGenSweep(err, solid.getInstNum(), importer);
    else shape_.graphics.attachSubNode(std::move(geometry));
}

Err InPlaceFamilyCreator::fill(Family& family, ImporterIFC& importer) {
    for (const IFCImportExtrusionData& solid : shape_.solids.getAllExtrusions()) addSolid(family, solid, importer);
    if (shape_.graphics.numSubNodes() > 0) {
        auto graphics = std::make_unique<GRep>();
        graphics->attachSubNodes(shape_.graphics.detachSubNodesInOrder());
        const ImportInstance* shapes = createImportInstance(*family.getDocument(), family.getName(), category_, std::move(graphics));
        if (Err err = registerElementWithFamily(*family.getDocument(), family.getId(), shapes->getTypeId())) return err;
        if (Err err = registerElementWithFamily(*family.getDocument(), family.getId(), shapes->getId())) return err;
    }
    return family.getContents().empty() ? kEmptyShape : 0;
}

Err InPlaceFamilyCreator::createInternal(ElementCreatorSet& set, ADocument& document, ElementCreatorId id) {
    // Before the transaction: the level stays when the family doesn't.
    const ElementId level = level_ == defaultLevelCreatorId ? ElementId() : set.getElementIdForCreator(document, level_);
    Transaction transaction(document, "Build a family in place");
    const AString familyName = takeFamilyName(name_, id, set.getImporter().getFamilyNamesForWrite());
    Family& family = document.add(std::make_unique<Family>(familyName, category_));
    family.setTraits({.isInPlace = true});
    if (Err err = fill(family, set.getImporter())) return err;
    if (Err err = finishFamilyImplForIFC(document, family.getId(), level)) return err;
    const auto& symbol = *document.getElementAs<FamilySymbol>(family.getOwnerSymbolId());
    if (!name_.empty()) document.getElement(symbol.getOwnerInstanceId())->setName(name_);
    transaction.commit();
    setElementId(symbol.getOwnerInstanceId());
    return 0;
}
