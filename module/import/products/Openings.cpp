#include "module/import/products/Openings.h"

#include "ImporterIFC.h"
#include "host/base/Resources.h"
#include "host/shapes/Solids.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/OpeningElementCreator.h"
#include "module/import/products/ProductImport.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/styles/GNodeStyles.h"

bool isRecessOpening(const IFCAnyHandle& opening) { return opening.getString("ObjectType").compareNoCase("RECESS") == 0; }

Arr<IFCAnyHandle> getFillings(const IFCAnyHandle& opening) {
    IFCHandleSet relations;
    opening.getIfExist("HasFillings", relations);
    Arr<IFCAnyHandle> fillings;
    for (const IFCAnyHandle& relation : relations)
        if (const IFCAnyHandle filling = relation.get("RelatedBuildingElement"); filling.hasValue()) fillings.push_back(filling);
    return fillings;
}

namespace {

template <class Use>
void forEachOpening(const IFCAnyHandle& host, ImporterIFC& importer, const ProductImportOptions& options, const Use& use) {
    const auto [first, last] = importer.getVoidedElemMap().equal_range(host.stepId());
    for (auto entry = first; entry != last; ++entry) {
        const IFCAnyHandle& opening = entry->second;
        ProductImportOptions inside = optionsInside(options, options.container);
        ProductShape shape;
        if (!importer.startProduct(opening)) continue;
        if (readProductShape(opening, importer, inside, shape)) importer.warnNotImported(opening);
        else use(opening, std::move(shape));
    }
}

Err cut(Geometry& body, Geometry tool) {
    setLooksOfTool(tool, body);
    return booleanSolidsCopySecondOperand(body, tool, BooleanType::Difference);
}

Err cut(Geometry& body, const ProductShape& opening) {
    for (const IFCImportExtrusionData& solid : opening.solids.getAllExtrusions()) {
        Geometry tool;
        if (Err err = solid.makeSolid(tool)) return err;
        if (Err err = cut(body, tool)) return err;
    }
    for (int i = 0; i < opening.graphics.numSubNodes(); ++i)
        if (const auto* tool = dynamic_cast<const Geometry*>(opening.graphics.getSubNode(i)))
            if (Err err = cut(body, *tool)) return err;
    return 0;
}

// An extruded solid keeps what is cut from it beside it.
Err addCuts(IFCImportExtrusionData& body, const ProductShape& opening) {
    const Outline extent = getExtent(body.getExtrusion(0));
    for (const IFCImportExtrusionData& solid : opening.solids.getAllExtrusions()) {
        IFCExtrusion cut = solid.getExtrusion(0);
        cut.cut = IFCCut::Solid;
        if (!bboxesOverlap(getExtent(cut), extent)) continue;
        if (Err err = body.addCut(cut)) return err;
    }
    return 0;
}

}  // namespace

bool doesOpeningMeet(const ProductShape& opening, const Outline& host) {
    return host.isEmpty() || bboxesOverlap(opening.getExtent(), host, -kVertexTolerance);
}

void warnOpeningMisses(int opening, ImporterIFC& importer) {
    importer.addOrAppendUserWarning(AString::loadString(IDS_IFC_OPENING_MISSES), AString::format(" #%d", opening));
}

void importOpenings(const IFCAnyHandle& host, ImporterIFC& importer, const ProductImportOptions& options) {
    forEachOpening(host, importer, options, [&](const IFCAnyHandle& opening, ProductShape shape) {
        auto creator = std::make_unique<OpeningElementCreator>(opening.getString("GlobalId"), host.stepId(), std::move(shape));
        creator->setRecess(isRecessOpening(opening));
        for (const IFCAnyHandle& filling : getFillings(opening)) creator->addFilling(filling.stepId());
        importer.getElemCreatorSet().addCreator(opening.stepId(), std::move(creator));
    });
}

void cutOpenings(const IFCAnyHandle& product, ImporterIFC& importer, const ProductImportOptions& options, ProductShape& shape) {
    forEachOpening(product, importer, options, [&](const IFCAnyHandle& opening, const ProductShape& hole) {
        if (!doesOpeningMeet(hole, shape.getExtent())) return warnOpeningMisses(opening.stepId(), importer);
        Err err = 0;
        if (hole.hasPlainSolidsOnly()) {
            for (IFCImportExtrusionData& solid : shape.solids.getAllExtrusionsForWrite()) err |= addCuts(solid, hole);
        } else {
            for (const IFCImportExtrusionData& solid : shape.solids.takeAllExtrusions()) {
                auto geometry = std::make_unique<Geometry>();
                err |= solid.makeSolid(*geometry);
                shape.graphics.attachSubNode(std::move(geometry));
            }
        }
        for (int i = 0; i < shape.graphics.numSubNodes(); ++i)
            if (auto* body = dynamic_cast<Geometry*>(shape.graphics.getSubNodeForWrite(i))) err |= cut(*body, hole);
        if (err) addBooleanOperationWarning(product, opening, &importer);
    });
}
