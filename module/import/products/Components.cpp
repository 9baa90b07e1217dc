#include "module/import/products/Components.h"

#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/ComponentElementCreator.h"
#include "module/import/creation/families/StructuralShapes.h"
#include "module/import/products/MappedShape.h"
#include "module/import/products/ProductInstances.h"
#include "module/import/products/ProductMaterial.h"
#include "module/import/products/ProductNames.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/CategoryChoice.h"
#include "host/base/Err.h"
#include "module/import/session/ImportSession.h"
#include "module/import/session/Relations.h"

namespace {

AString getComponentName(const IFCAnyHandle& product, const IFCAnyHandle& type) {
    const AString name = getTypeName(product, type);
    return name.empty() ? product.getString("Name") : name;
}

// The shape is read for the first product that shows it, also when nothing comes of it.
Err findOrMakeFamily(const IFCAnyHandle& product, const MappedShape& mapped, ElementId category, ImportSession& session, ElementCreatorId& family) {
    const ElementId material = getProductMaterial(product, session);
    const IFCAnyHandle type = getTypeObject(product);
    FamilyKey key{.name = "component " + getTypeName(product, type)};
    key.add(category);
    key.add(material);
    key.add(type.hasValue() ? type.stepId() : 0);
    mapped.addTo(key, session);
    if (const StructuralShape* known = session.getStructuralShapes().find(key)) {
        family = known->family;
        return family == invalidCreatorId ? kNotImported : 0;
    }
    ProductShape shape;
    const Err err = readMappedShape(mapped, session, shape);
    if (!err) {
        setProductMaterial(shape, material, session);
        family = session.getCreators().addFamily(key, std::make_unique<ComponentElementCreator>(ComponentData{
            .name = getComponentName(product, type), .number = product.stepId(),
            .typeId = type.hasValue() ? type.getString("GlobalId") : AString(), .category = category, .shape = std::move(shape)}));
    }
    session.getStructuralShapes().add(key, {.family = family});
    return err;
}

}  // namespace

Err importComponent(const IFCAnyHandle& product, const MappedShape& mapped, ImportSession& session, ProductImportOptions& options) {
    const ElementId category = getCategoryIdForEntity(product, session).category;
    ElementCreatorId family = invalidCreatorId;
    if (Err err = findOrMakeFamily(product, mapped, category, session, family)) return err;
    IFCPropertyMap properties;
    if (Err err = readObjectProperties(session, product, properties)) return err;
    addInstance(product, {family, category}, mapped.trf, std::move(properties), session, options);
    options.setContentFound();
    return 0;
}

