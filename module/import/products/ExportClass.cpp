#include "module/import/products/ExportClass.h"

#include "IFCAnyHandle.h"
#include "host/document/interop/ExportLayerTable.h"
#include "module/common/ElementCategories.h"
#include "module/common/EntityRows.h"
#include "module/common/ExportTypes.h"
#include "module/import/session/Relations.h"

namespace {

// Members and plates leave it to their types.
constexpr struct { IFCEntityType type; const char* attribute; } kPredefinedTypes[] = {
    {IFCEntityType::IfcCovering,         "PredefinedType"},
    {IFCEntityType::IfcElementAssembly,  "PredefinedType"},
    {IFCEntityType::IfcFooting,          "PredefinedType"},
    {IFCEntityType::IfcMemberType,       "PredefinedType"},
    {IFCEntityType::IfcPile,             "PredefinedType"},
    {IFCEntityType::IfcPlateType,        "PredefinedType"},
    {IFCEntityType::IfcRailing,          "PredefinedType"},
    {IFCEntityType::IfcRamp,             "ShapeType"},
    {IFCEntityType::IfcReinforcingBar,   "BarRole"},
    {IFCEntityType::IfcRoof,             "ShapeType"},
    {IFCEntityType::IfcSlab,             "PredefinedType"},
    {IFCEntityType::IfcStair,            "ShapeType"},
    {IFCEntityType::IfcTendon,           "PredefinedType"},
    {IFCEntityType::IfcTransportElement, "OperationType"},
};

AString getPredefinedType(const IFCAnyHandle& productOrType) {
    const auto* const row = findRow(kPredefinedTypes, productOrType);
    const AString literal = row ? productOrType.getEnum(row->attribute) : AString();
    return literal.compareNoCase("NOTDEFINED") == 0 ? AString() : literal;
}

}  // namespace

void keepExportClass(const IFCAnyHandle& product, ElementId category, const ADocument& document, IFCPropertyMap& properties) {
    const CategoryNames names = getCategoryAndSubCategoryNames(document, category);
    ExportLayerInfo row;
    if (!getExportLayerTableForWrite().lookup(names.category, names.subcategory, -1, row))
        getExportLayerTableForWrite().lookup(names.category, {}, -1, row);
    AString predefinedType = getPredefinedType(product);
    if (predefinedType.empty()) predefinedType = getPredefinedType(getTypeObject(product));
    const bool isSameClass = getExportTypeFromClassName(row.getIFCClass()) == getExportTypeFromClassName(product.getTypeName());
    if (isSameClass && predefinedType.compareNoCase(row.getPredefinedType()) == 0) return;
    properties["IFCExportAs"] = IFCValue::createAsLabel(product.getTypeName());
    if (!predefinedType.empty()) properties["IFCExportType"] = IFCValue::createAsLabel(predefinedType);
}
