#include "module/import/products/ProductReaders.h"

#include "module/common/EntityRows.h"

namespace {

// The first row that fits decides.
constexpr ProductRow kProducts[] = {
    // kind                            importer
    {IFCEntityType::IfcWall,           &importWall},
    {IFCEntityType::IfcSlab,           &importSlab},
    {IFCEntityType::IfcSpace,          &importSpace, false},
    {IFCEntityType::IfcVirtualElement, &importVirtualElement},
    {IFCEntityType::IfcColumn,         &importStructuralElement},
    {IFCEntityType::IfcPlate,          &importStructuralElement},
    {IFCEntityType::IfcMember,         &importStructuralElement},
    {IFCEntityType::IfcBeam,           &importStructuralElement},
    {IFCEntityType::IfcDoor,           &importDoor},
    {IFCEntityType::IfcWindow,         &importWindow},
    {IFCEntityType::IfcCurtainWall,    &importCurtainWall},
    {IFCEntityType::IfcSite,           &importSite},
    {IFCEntityType::IfcAnnotation,     &importAnnotation},
    {IFCEntityType::IfcGrid,           &importGrid, false},
};

}  // namespace

const ProductRow* findProductRow(const IFCAnyHandle& product) { return findRow(kProducts, product); }
