#include "host/document/interop/ExportLayerTable.h"

#include "host/document/model/Element.h"

bool ExportLayerTable::lookup(const AString& category, const AString& subcategory, int specialNumber,
                              ExportLayerInfo& info) const {
    const auto row = rows_.find({category.toLower(), subcategory.toLower(), specialNumber});
    if (row == rows_.end()) return false;
    info = row->second;
    return true;
}

void ExportLayerTable::set(const AString& category, const AString& subcategory, int specialNumber,
                           const ExportLayerInfo& info) {
    rows_[{category.toLower(), subcategory.toLower(), specialNumber}] = info;
}

int getSpecialNumberForElement(const Element&, ElementId) { return -1; }

bool ImportIFCCategoryTable::lookup(const AString& ifcClass, AString& category, AString& subcategory) const {
    const auto row = rows_.find(ifcClass.toLower());
    if (row == rows_.end()) return false;
    std::tie(category, subcategory) = row->second;
    return true;
}

void ImportIFCCategoryTable::set(const AString& ifcClass, const AString& category, const AString& subcategory) {
    rows_[ifcClass.toLower()] = {category, subcategory};
}
