#include "module/common/ExportTypes.h"

#include "IFCKeptParameters.h"
#include "host/base/Diagnostics.h"
#include "host/document/model/BuiltInCategories.h"
#include "host/elements/components/FamilyInstance.h"
#include "module/common/ElementParameters.h"

namespace {

using enum IFCExportType;

using TypesByClassName = std::map<AString, IFCExportType, AStringLessNoCase>;

const TypesByClassName& getTypesByClassName() {
    static const TypesByClassName types{
#define CLASS(name) {"Ifc" #name, Ifc##name},
#define CLASS_AND_TYPE(name) {"Ifc" #name, Ifc##name}, {"Ifc" #name "Type", Ifc##name},
        IFC_EXPORT_TYPES(CLASS, CLASS_AND_TYPE)
#undef CLASS_AND_TYPE
#undef CLASS
            {"IfcFloor", IfcSlab},
        {"IfcWallStandardCase", IfcWall},
    };
    return types;
}

// clang-format off
constexpr CategoryExportType kCategories[] = {
    {OST_Cornices,            IfcBeam},
    {OST_Ceilings,            IfcCovering},
    {OST_CurtainWallPanels,   IfcPlate,  "CURTAIN_PANEL", false},
    {OST_Doors,               IfcDoor},
    {OST_Furniture,           IfcFurniture},
    {OST_Floors,              IfcSlab,   "FLOOR"},
    {OST_Mass,                IfcBuildingElementProxy},
    {OST_CurtainWallMullions, IfcMember, "MULLION",       false},
    {OST_Railings,            IfcRailing},
    {OST_Ramps,               IfcRamp},
    {OST_Roofs,               IfcRoof},
    {OST_Site,                IfcSite},
    {OST_Stairs,              IfcStair},
    {OST_Walls,               IfcWall},
    {OST_Windows,             IfcWindow},
};
// clang-format on

IFCExportClass getExportTypeByCategory(const Exporter& exporter, const Element& element, IfNotInTable ifNotInTable) {
    const CategoryNames category = getCategoryAndSubCategoryNames(*element.getDocument(), element.getCategoryId());
    const auto row = getIFCClassAndTypeFromExportTable(exporter, category, &element, ifNotInTable);
    if (row && row->className.compareNoCase("Default") != 0) {
        if (const IFCExportType type = getExportTypeFromClassName(row->className); type != None)
            return {type, row->predefinedType};
    }
    const CategoryExportType categoryDefault = getExportTypeFromCategoryId(category.mainId);
    return {categoryDefault.type, categoryDefault.predefinedType};
}

// Returns IfcColumn, IfcBeam or IfcFooting if the element is used as one, otherwise None.
IFCExportType getExportTypeByStructuralUse(const Element& element) {
    const auto* const instance = dynamic_cast<const FamilyInstance*>(&element);
    const FamilySymbol* const symbol = instance ? instance->getComputedSymbol() : nullptr;
    if (symbol && symbol->isColumn()) return IfcColumn;
    switch (instance ? instance->getStructType() : StructuralType::None) {
        case StructuralType::Beam: return IfcBeam;
        case StructuralType::Footing: return IfcFooting;
        default: return None;
    }
}

}    // namespace

IFCExportType getExportTypeFromClassName(const AString& className) {
    if (const auto known = getTypesByClassName().find(className); known != getTypesByClassName().end())
        return known->second;
    if (className.left(3).compareNoCase("Ifc") == 0)
        dbgWarn("IFC: Unknown IFC type in getExportTypeFromClassName: %s", className);
    return None;
}

AString getClassNameOf(IFCExportType type) {
#define CLASS(name) "Ifc" #name,
    static constexpr const char* kNames[] = {"", IFC_EXPORT_TYPES(CLASS, CLASS)};
#undef CLASS
    return kNames[static_cast<int>(type)];
}

CategoryExportType getExportTypeFromCategoryId(ElementId category) {
    const auto row = std::ranges::find(kCategories, category, &CategoryExportType::category);
    return row == std::end(kCategories) ? CategoryExportType{category} : *row;
}

IFCExportClass getExportTypeForElement(const Exporter& exporter, const Element& element, const FamilySymbol* symbol,
                                       IfNotInTable ifNotInTable) {
    if (symbol) {
        const auto getParameter = [&](const char* parameter) {
            return getTextOutsideSets(&element, symbol, parameter).value_or(AString());
        };
        if (const IFCExportType type = getExportTypeFromClassName(getParameter(IFCKept::ExportAs)); type != None)
            return {type, getParameter(IFCKept::ExportType)};
    }
    IFCExportClass found = getExportTypeByCategory(exporter, element, ifNotInTable);
    if (found.type != None && found.type != IfcBuildingElementProxy) return found;
    if (const IFCExportType structural = getExportTypeByStructuralUse(element); structural != None)
        found.type = structural;
    return found;
}

IFCExportType getExportTypeForMeasuring(const Exporter& exporter, const Element& element, const AString& className) {
    if (className.compareNoCase("IfcRampFlight") == 0) return IfcRamp;
    if (const IFCExportType written = getExportTypeFromClassName(className); written != None) return written;
    const auto* const instance = dynamic_cast<const FamilyInstance*>(&element);
    const FamilySymbol* const symbol = instance ? instance->getComputedSymbol() : nullptr;
    return getExportTypeForElement(exporter, element, symbol, IfNotInTable::Quiet).type;
}
