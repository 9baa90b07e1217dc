#include "module/import/products/ProductImporters.h"

#include "module/common/EntityRows.h"

namespace {

// clang-format off
// The first matching row applies.
constexpr ProductImporter kProducts[] = {
    {IFCEntityType::IfcWall,           &processIFCWall},
    {IFCEntityType::IfcSlab,           &processIFCSlab},
    {IFCEntityType::IfcSpace,          &processIFCSpace, false},
    {IFCEntityType::IfcVirtualElement, &ignoreVirtualElementWithoutShape},
    {IFCEntityType::IfcDoor,           &processIFCDoor},
    {IFCEntityType::IfcWindow,         &processIFCWindow},
    {IFCEntityType::IfcCurtainWall,    &processIFCCurtainWall},
    {IFCEntityType::IfcSite,           &processIFCSite},
    {IFCEntityType::IfcAnnotation,     &processIFCAnnotation},
    {IFCEntityType::IfcGrid,           &processIFCGrid, false},
};
// clang-format on

}    // namespace

const ProductImporter* findProductImporter(const IFCAnyHandle& product) { return findRow(kProducts, product); }
