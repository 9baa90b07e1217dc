// What an export reads from the categories of elements: names, colours, and what the user's export table says of them.
#pragma once

#include <optional>

#include "host/base/AString.h"
#include "host/document/display/Styles.h"

class ADocument;
class Element;
class ElementType;
struct Exporter;

struct CategoryNames {
    ElementId mainId;                 // -1 for an unknown category
    AString category, subcategory;    // of a main category the second is empty
};
CategoryNames getCategoryAndSubCategoryNames(const ADocument& document, ElementId category);

struct IFCClassAndType {
    AString className;    // "Default" leaves it to the category
    AString typeName;     // the predefined type; often empty
};
// Subcategories that the table lacks go by their main category; developers may want to add them.
enum class IfNotInTable { Warn, Quiet };
// Nothing when the table has no row. The element may be null: some categories have rows of their own
// for some of theirs.
std::optional<IFCClassAndType> getIFCClassAndTypeFromExportTable(const Exporter& exporter,
                                                                 const CategoryNames& category, const Element* element,
                                                                 IfNotInTable ifNotInTable = IfNotInTable::Warn);
// Of the element's own category.
std::optional<IFCClassAndType> getIFCClassAndTypeFromExportTable(const Exporter& exporter, const Element& element,
                                                                 IfNotInTable ifNotInTable = IfNotInTable::Warn);
AString getIFCTypeFromExportTable(const Exporter& exporter, const Element& element);    // empty without a row

// A subcategory without a material has that of its main category; -1 when neither has one.
ElementId getCategoryMaterialId(const Element& element);

struct CategoryColor {
    AString category;
    PackedColor color;    // of its material, or else of its lines; grey in place of black ones
};
std::optional<CategoryColor> getElementCategoryColor(const Element& element);    // nothing without a category

// Whether the element belongs to the outside of the building. Users decide that by the parameter "IsExternal";
// otherwise roofs do, walls go by their type, and doors and windows by what they stand in. Either may be null.
bool isExternal(const Element* element, const ElementType* type);
