// Two tables that relate categories to IFC classes, one for exports and one for imports. Hosts can let users change
// their rows.
//
//   ExportLayerInfo info;
//   if (exportTable.lookup("Walls", "", -1, info)) use(info.getIFCClass());    // "IfcWall"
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

    const AString& getIFCClass() const { return ifcClass_; }    // "Default" stands for the category's built-in class
    const AString& getPredefinedType() const { return predefinedType_; }

private:
    AString ifcClass_, predefinedType_;
};

class ExportLayerTable {
public:
    // Finds the row of a subcategory or, if that is empty, of the whole category. Names match whatever their case.
    bool lookup(const AString& category, const AString& subcategory, int specialNumber, ExportLayerInfo& info) const;
    void set(const AString& category, const AString& subcategory, int specialNumber, const ExportLayerInfo& info);

private:
    std::map<std::tuple<AString, AString, int>, ExportLayerInfo> rows_;
};

// Returns the `specialNumber` of the element's row in an ExportLayerTable. -1 stands for ordinary rows, and this host
// has no others.
int getSpecialNumberForElement(const Element& element, ElementId mainCategory);

// The user's choice of categories for imported elements. Lists the names of a category and a subcategory for IFC
// classes. Elements of classes with the category "DontImport" aren't imported.
class ImportIFCCategoryTable {
public:
    bool lookup(const AString& ifcClass, AString& category, AString& subcategory) const;
    void set(const AString& ifcClass, const AString& category, const AString& subcategory);

private:
    std::map<AString, std::pair<AString, AString>> rows_;
};

// The tables that exports and imports use. At first, they have the rows in IfcClasses.cpp.
ExportLayerTable& getExportLayerTableForWrite();
ImportIFCCategoryTable& getImportIFCCategoryTableForWrite();
