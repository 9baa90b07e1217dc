// Which class of another format stands for a category. Users may change the rows.
//
//   ExportLayerInfo info;
//   if (table.lookup("Walls", "", -1, info)) use(info.getIFCClass());    // "IfcWallStandardCase"
#pragma once

#include <map>
#include <tuple>

#include "host/base/AString.h"
#include "host/base/ElementId.h"

class Element;

class ExportLayerInfo {
public:
    ExportLayerInfo() = default;
    ExportLayerInfo(AString ifcClass, AString predefinedType)
        : ifcClass_(std::move(ifcClass)), predefinedType_(std::move(predefinedType)) {}

    const AString& getIFCClass() const { return ifcClass_; }    // "Default" leaves it to the category
    const AString& getPredefinedType() const { return predefinedType_; }

private:
    AString ifcClass_, predefinedType_;
};

class ExportLayerTable {
public:
    // Names match whatever their case. Without a subcategory the row is that of the whole category.
    bool lookup(const AString& category, const AString& subcategory, int specialNumber, ExportLayerInfo& info) const;
    void set(const AString& category, const AString& subcategory, int specialNumber, const ExportLayerInfo& info);

private:
    std::map<std::tuple<AString, AString, int>, ExportLayerInfo> rows_;
};

// Tells elements apart that one category has for different things; -1 for ordinary ones.
int getSpecialNumberForElement(const Element& element, ElementId mainCategory);

// Users' choice what to import as what: an IFC class such as "IfcWALL" gives the names of a category and subcategory.
// The category "DontImport" leaves the class out.
class ImportIFCCategoryTable {
public:
    bool lookup(const AString& ifcClass, AString& category, AString& subcategory) const;
    void set(const AString& ifcClass, const AString& category, const AString& subcategory);

private:
    std::map<AString, std::pair<AString, AString>> rows_;
};

// The tables that this host's users have. They begin with the host's own rows; see IfcClasses.cpp.
ExportLayerTable& getExportLayerTableForWrite();
ImportIFCCategoryTable& getImportIFCCategoryTableForWrite();
