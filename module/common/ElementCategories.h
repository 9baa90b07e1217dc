// Finds the names, materials and colours of categories, their rows in the user's export table, and whether an element
// is external.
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
    AString category, subcategory;    // for a main category, the subcategory is empty
};
CategoryNames getCategoryAndSubCategoryNames(const ADocument& document, ElementId category);

struct IFCClassAndType {
    AString className;         // "Default" is the category's built-in class
    AString predefinedType;    // often empty
};
// Whether to warn developers of subcategories that the table lacks. Their main category is used instead.
enum class IfNotInTable { Warn, Quiet };
// Returns the row of the category or, if a subcategory has none, of its main category. Returns nothing if there is no
// such row. A host may have special rows for some elements of a category, which are only found if the element is given.
std::optional<IFCClassAndType> getIFCClassAndTypeFromExportTable(const Exporter& exporter,
                                                                 const CategoryNames& category, const Element* element,
                                                                 IfNotInTable ifNotInTable = IfNotInTable::Warn);
// Returns the row for the element's category.
std::optional<IFCClassAndType> getIFCClassAndTypeFromExportTable(const Exporter& exporter, const Element& element,
                                                                 IfNotInTable ifNotInTable = IfNotInTable::Warn);
AString getIFCTypeFromExportTable(const Exporter& exporter, const Element& element);    // empty without a row

// Returns the material of the element's category or, if that has none, of its main category. -1 if neither has one.
ElementId getCategoryMaterialId(const Element& element);

struct CategoryColor {
    AString category;
    PackedColor color;    // of its material, or else of its lines; grey if these are black
};
std::optional<CategoryColor> getElementCategoryColor(const Element& element);    // nothing without a category

// Returns whether the element is on the outside of the building: as its parameters say or, without them, as its
// category, type or host suggests. Returns false if an argument is null.
bool isExternal(const Element* element, const ElementType* type);
