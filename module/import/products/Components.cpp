#include "module/import/products/Components.h"

#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/ComponentElementCreator.h"
#include "module/import/creation/families/ShapeKeys.h"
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

// In the axes of the first shape.
struct Component {
    std::span<const MappedShape> shapes;
    std::vector<Trf> trfs;    // of each
    std::vector<ProductDrawing> drawings;
};

Component getComponent(std::span<const MappedShape> shapes, std::span<const ProductDrawing> drawings) {
    Component component{shapes, {}, {drawings.begin(), drawings.end()}};
    const Trf fromModel = shapes[0].trf.getInverse();
    for (const MappedShape& shape : shapes) component.trfs.push_back(Trf::concatTrf(fromModel, shape.trf));
    for (ProductDrawing& drawing : component.drawings) drawing.transform(fromModel);
    return component;
}

void addTo(FamilyKey& key, const Component& component, ImportSession& session) {
    for (std::size_t i = 0; i < component.shapes.size(); ++i) {
        component.shapes[i].addTo(key, session);
        const Trf& trf = component.trfs[i];
        if (i > 0) key.add(trf.x), key.add(trf.y), key.add(trf.origin);
    }
    addDrawingsTo(key, component.drawings);
}

// One bad shape leaves the others.
Err readShape(const Component& component, ImportSession& session, ProductShape& shape) {
    Err failure = 0;
    for (std::size_t i = 0; i < component.shapes.size(); ++i) {
        ProductShape piece;
        const Err err = readMappedShape(component.shapes[i], session, piece);
        if (err == kImportCancelled) return err;
        if (err) failure = err;
        if (err && err != kUnsupported && component.shapes.size() > 1) session.getWarnings().warnNotImported(component.shapes[i].item);
        if (err) continue;
        if (i > 0) piece.transform(component.trfs[i]);
        shape.add(std::move(piece));
    }
    return shape.isEmpty() ? failure : Err(0);
}

// The shape is read for the first product that shows it, also when nothing comes of it.
Err findOrMakeFamily(const IFCAnyHandle& product, Component component, ElementId category, ImportSession& session, ElementCreatorId& family) {
    const ElementId material = getProductMaterial(product, session);
    const IFCAnyHandle type = getTypeObject(product);
    FamilyKey key{.name = "component " + getTypeName(product, type)};
    key.add(category);
    key.add(material);
    key.add(type.hasValue() ? type.stepId() : 0);
    addTo(key, component, session);
    if (const StructuralShape* known = session.getStructuralShapes().find(key)) {
        family = known->family;
        return family == invalidCreatorId ? kNotImported : 0;
    }
    ProductShape shape;
    const Err err = readShape(component, session, shape);
    if (!err) {
        setProductMaterial(shape, material, session);
        family = session.getCreators().addFamily(key, std::make_unique<ComponentElementCreator>(ComponentData{
            .name = getComponentName(product, type), .number = product.stepId(),
            .typeId = type.hasValue() ? type.getString("GlobalId") : AString(), .category = category, .shape = std::move(shape),
            .drawings = std::move(component.drawings)}));
    }
    session.getStructuralShapes().add(key, {.family = family});
    return err;
}

}  // namespace

Err importComponent(const IFCAnyHandle& product, std::span<const MappedShape> shapes, std::span<const ProductDrawing> drawings,
                    ImportSession& session, ProductImportOptions& options) {
    const ElementId category = getCategoryIdForEntity(product, session).category;
    ElementCreatorId family = invalidCreatorId;
    if (Err err = findOrMakeFamily(product, getComponent(shapes, drawings), category, session, family)) return err;
    IFCPropertyMap properties;
    if (Err err = readObjectProperties(session, product, properties)) return err;
    addInstance(product, {family, category}, shapes[0].trf, std::move(properties), session, options);
    options.setContentFound();
    return 0;
}

