#include "module/import/products/ProductInstances.h"

#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/products/ExportClass.h"
#include "module/import/products/ProductImport.h"
#include "module/import/session/ImportSession.h"

InstanceElementCreator& addInstance(const IFCAnyHandle& product, const SharedFamily& family, const Trf& trf, IFCPropertyMap properties,
                                    ImportSession& session, const ProductImportOptions& options) {
    keepExportClass(product, family.category, *session.getDocument(), properties);
    keepOwnAttributes(product, properties);
    auto creator = std::make_unique<InstanceElementCreator>(product.getString("GlobalId"), std::move(properties), family.creator);
    InstanceElementCreator& instance = *creator;
    instance.setName(product.getString("Name"));
    instance.setTransform(trf);
    instance.setLevelCreatorId(options.level);
    session.getElemCreatorSet().addCreator(product.stepId(), std::move(creator));
    return instance;
}
