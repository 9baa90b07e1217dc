#include "module/import/products/Components.h"

#include "host/base/Err.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/ComponentElementCreator.h"
#include "module/import/creation/families/ShapeKeys.h"
#include "module/import/creation/families/StructuralShapes.h"
#include "module/import/openings/ProductOpenings.h"
#include "module/import/products/MappedShape.h"
#include "module/import/products/ProductInstances.h"
#include "module/import/products/ProductMaterial.h"
#include "module/import/products/ProductNames.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/products/TypesInFile.h"
#include "module/import/session/ImportSession.h"
#include "module/import/session/Relations.h"
#include "module/import/shapes/ObjectPlacements.h"

namespace {

AString getComponentName(const IFCAnyHandle& product, const IFCAnyHandle& type) {
    const AString name = getTypeName(product, type);
    return name.empty() ? product.getString("Name") : name;
}

// In its own axes.
struct Component {
    std::span<const MappedShape> shapes;
    std::vector<Trf> trfs;    // of each
    std::vector<ProductDrawing> drawings;
    std::vector<ProductOpening> openings;
};

// Those of its first shape. Doors and windows have their placement's, which say to which side they open.
Trf findAxes(const IFCAnyHandle& product, std::span<const MappedShape> shapes, ImportSession& session) {
    const bool opens = product.isType(IFCEntityType::IfcDoor) || product.isType(IFCEntityType::IfcWindow);
    IFCImportTrfScope scope(session);
    return opens && !processIFCObjectPlacement(getObjectPlacement(product), session, scope) ? scope.getTrf() : shapes[0].trf;
}

Component getComponent(const Trf& axes, std::span<const MappedShape> shapes, std::span<const ProductDrawing> drawings, std::vector<ProductOpening> openings) {
    Component component{shapes, {}, {drawings.begin(), drawings.end()}, std::move(openings)};
    const Trf fromModel = axes.getInverse();
    for (const MappedShape& shape : shapes) component.trfs.push_back(Trf::concatTrf(fromModel, shape.trf));
    for (ProductDrawing& drawing : component.drawings) drawing.transform(fromModel);
    for (ProductOpening& opening : component.openings) opening.shape.transform(fromModel);
    return component;
}

void addTo(FamilyKey& key, const Component& component, ImportSession& session) {
    for (std::size_t i = 0; i < component.shapes.size(); ++i) {
        component.shapes[i].addTo(key, session);
        const Trf& trf = component.trfs[i];
        key.add(trf.x), key.add(trf.y), key.add(trf.origin);
    }
    addDrawingsTo(key, component.drawings);
    for (const auto& [entity, shape] : component.openings) {
        key.add(shape.solids.getAllExtrusions().size());
        addSolidsTo(key, shape.solids, false);
        addGraphicsTo(key, shape.graphics);
    }
}

// One bad shape leaves the others.
Err readShape(const Component& component, ImportSession& session, ProductShape& shape) {
    const BodyUse use = component.openings.empty() ? BodyUse::Shown : BodyUse::Cut;
    Err failure = 0;
    for (std::size_t i = 0; i < component.shapes.size(); ++i) {
        ProductShape piece;
        const Err err = readMappedShape(component.shapes[i], session, piece, use);
        if (err == kImportCancelled) return err;
        if (err) failure = err;
        if (err && err != kUnsupported && component.shapes.size() > 1) session.getWarnings().warnNotImported(component.shapes[i].item);
        if (err) continue;
        if (!component.trfs[i].isIdentity()) piece.transform(component.trfs[i]);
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
    key.add(getNumberOfType(type, session));
    addTo(key, component, session);
    if (const StructuralShape* known = session.getStructuralShapes().find(key)) {
        family = known->family;
        return family == invalidCreatorId ? kNotImported : 0;
    }
    ProductShape shape;
    const Err err = readShape(component, session, shape);
    bool isAllCut = true;
    if (!err) {
        setProductMaterial(shape, material, session);
        isAllCut = cutOpenings(product, component.openings, session, shape);
        if (!isAllCut) key.add(product.stepId());    // users are to hear of each that isn't cut
        family = session.getElemCreatorSet().addFamily(key, std::make_unique<ComponentElementCreator>(ComponentData{
            .name = getComponentName(product, type), .number = product.stepId(), .category = category, .shape = std::move(shape),
            .drawings = std::move(component.drawings)}));
    }
    session.getStructuralShapes().add(key, {.family = family});
    return err;
}

}  // namespace

Err importComponent(const IFCAnyHandle& product, std::span<const MappedShape> shapes, std::span<const ProductDrawing> drawings,
                    ImportSession& session, ProductImportOptions& options) {
    IFCPropertyMap properties;
    if (Err err = processIFCPropertyDefinitions(session, product, properties)) return err;
    const ElementId category = chooseCategory(product, properties, session, options);
    const std::vector<ProductOpening> openings = readOpenings(product, session);
    ElementCreatorId family = invalidCreatorId;
    const Trf axes = findAxes(product, shapes, session);
    if (Err err = findOrMakeFamily(product, getComponent(axes, shapes, drawings, openings), category, session, family)) {
        for (const ProductOpening& opening : openings) session.giveProductBack(opening.entity);
        return err;
    }
    std::vector<IFCAnyHandle> entities;
    for (const ProductOpening& opening : openings) entities.push_back(opening.entity);
    keepIdsAndNames(entities, properties);
    addInstance(product, {family, category}, axes, std::move(properties), session, options);
    options.setContentFound();
    return 0;
}

