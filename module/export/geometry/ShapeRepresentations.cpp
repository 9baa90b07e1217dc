#include "module/export/geometry/ShapeRepresentations.h"

#include "IFCLabel.h"
#include "host/document/interop/Exporter.h"
#include "host/document/model/ADocument.h"
#include "module/common/ElementCategories.h"

IFCAnyHandle createShapeRepresentation(ExportSession& session, const Element& element, const IFCAnyHandle& context, const IFCLabel& identifier,
                                       const IFCLabel& type, const std::set<IFCAnyHandle>& items) {
    const IFCAnyHandle representation = session.getFileOwner().createShapeRepresentation(context, identifier, type, items);
    registerShapeForPresentationLayer(session, element, element.getCategoryId(), representation);
    return representation;
}

IFCAnyHandle createBodyOfItems(ExportSession& session, const Element& element, const char* type, const std::set<IFCAnyHandle>& items) {
    return createShapeRepresentation(session, element, session.get3DContextHandle("Body"), "Body", type, items);
}

void registerShapeForPresentationLayer(ExportSession& session, const Element& element, ElementId category,
                                       const IFCAnyHandle& representation) {
    const ExportLayerTable* const table = session.getCurrentExporter().layerTable;
    if (!table || !element.getDocument()) return;
    const CategoryNames names = getCategoryAndSubCategoryNames(*element.getDocument(), category);
    ExportLayerInfo row;
    table->lookup(names.category, names.subcategory, getSpecialNumberForElement(element, names.mainId), row);
    if (row.getIFCClass().empty()) return;
    session.getPresentationLayerSetMapForWrite()[row.getIFCClass()].insert(representation);
}
