#include "module/import/products/ProductMaterial.h"

#include "ImporterIFC.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/products/MaterialLayers.h"
#include "module/import/products/ProductShape.h"
#include "module/import/styles/GNodeStyles.h"
#include "module/import/styles/Materials.h"

ElementId getProductMaterial(const IFCAnyHandle& product, ImporterIFC& importer) {
    IFCAnyHandle usage, material;
    getMaterialLayerSetUsage(product, usage, material);
    if (material.isType(IFCEntityType::IfcMaterialList)) {
        IFCHandles materials;
        material.get("Materials", materials);
        material = materials.size() == 1 ? materials[0] : IFCAnyHandle();
    }
    if (!material.isType(IFCEntityType::IfcMaterial)) return {};
    return importer.getElemCreatorSet().getElementIdForCreator(*importer.getDocument(), processIFCMaterial(material, importer));
}

void setMaterialWhereNone(ProductShape& shape, ElementId material) {
    for (IFCImportExtrusionData& solid : shape.solids.getAllExtrusionsForWrite())
        if (!solid.getMatId().isValid()) solid.setMatId(material);
    setGStyleAndMatIdForGNode(shape.graphics, {}, material);
}
