// The patterns, materials, pens and categories of a document. All but the pens and the built-in categories are
// elements. Changes can be undone.
//
//   StyleTable<Material>& materials = *document.getStyleSettingsForWrite()->getMaterialTableForWrite();
//   ElementId brick = materials.findByName("Brick");
//   if (!brick.isValid()) brick = materials.add({.name = "Brick", .color = packColor(180, 90, 60)});
#pragma once

#include <unordered_map>

#include "host/document/display/Styles.h"
#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/Element.h"

template <class Record>
class StyleElem final : public ElementKind<StyleElem<Record>> {
public:
    explicit StyleElem(Record record) : record_(std::move(record)) {}
    ~StyleElem() override;

    const Record& get() const { return record_; }
    void set(Record record);
    AString getName() const override { return record_.name; }

private:
    Record record_;
};

// An index from names to elements. An entry counts only while the element still has the name, so none is removed.
class NameIndex {
public:
    void add(const AString& name, ElementId id) { ids_.emplace(name, id); }
    template <class IsCurrent>
    ElementId find(const AString& name, const IsCurrent& isCurrent) const {
        for (auto [entry, last] = ids_.equal_range(name); entry != last; ++entry)
            if (isCurrent(entry->second)) return entry->second;
        return {};
    }

private:
    std::unordered_multimap<AString, ElementId> ids_;
};

template <class Record>
class StyleTable {
public:
    explicit StyleTable(ADocument& document) : document_(document) {}

    const Record* get(ElementId id) const;              // null if unknown
    std::vector<ElementId> getIds() const;              // the oldest first
    ElementId findByName(const AString& name) const;    // -1 if there is none; any of several with the name
    ElementId add(Record record);
    Err set(ElementId id, Record record);    // fails if the id is unknown

private:
    ADocument& document_;
    NameIndex names_;
};

using MaterialElem = StyleElem<Material>;
using LinePatternElement = StyleElem<LinePattern>;
using FillPatternElement = StyleElem<FillPattern>;
using MaterialTableInterface = StyleTable<Material>;
using LinePatternTableInterface = StyleTable<LinePattern>;
using FillPatternTableInterface = StyleTable<FillPattern>;

// These templates are compiled only in the host, because elements outlive the module that made them.
extern template class StyleElem<Material>;
extern template class StyleElem<LinePattern>;
extern template class StyleElem<FillPattern>;
extern template class StyleTable<Material>;
extern template class StyleTable<LinePattern>;
extern template class StyleTable<FillPattern>;

struct Category {
    AString name;
    ElementId parentId;    // -1 for a main category
    CategoryType type = CategoryType::Model;
    bool hasCutStyle = false;

    bool isCategory() const { return !parentId.isValid(); }    // false for a subcategory
};

const Category* findBuiltInCategory(ElementId id);    // null for others

class CategoryElem final : public ElementKind<CategoryElem> {
public:
    explicit CategoryElem(Category category) : category_(std::move(category)) {}
    ~CategoryElem() override;

    const Category& get() const { return category_; }
    AString getName() const override { return category_.name; }

protected:
    void listParents(std::vector<ElementId>& parents) const override { parents.push_back(category_.parentId); }

private:
    Category category_;
};

class GStyleElem final : public ElementKind<GStyleElem> {
public:
    GStyleElem(ElementId category, GStyleKind kind, const GStyle& style)
        : ownerCategoryId_(category), kind_(kind), style_(style) {}
    ~GStyleElem() override;

    ElementId getOwnerCategoryId() const { return ownerCategoryId_; }
    GStyleKind getKind() const { return kind_; }
    const GStyle& get() const { return style_; }
    void set(const GStyle& style);

protected:
    void listParents(std::vector<ElementId>& parents) const override { parents.push_back(ownerCategoryId_); }

private:
    ElementId ownerCategoryId_;
    GStyleKind kind_;
    GStyle style_;
};

// The built-in categories, those that were added to the document, and their line styles.
class CategoryTableInterface {
public:
    explicit CategoryTableInterface(ADocument& document) : document_(document) {}

    const Category* getCategory(ElementId id) const;      // null if unknown
    AString getName(ElementId id) const;                  // empty if unknown
    ElementId findCategory(const AString& name) const;    // a main category, or -1
    ElementId findSubcategory(ElementId parent, const AString& name) const;
    ElementId addCategory(Category category);    // -1 if the parent is unknown

    // A category has at most one style of each kind. These find, create or change it, and return its id, or -1 if there
    // is none.
    ElementId getGStyleId(ElementId category, GStyleKind kind = GStyleKind::Projection) const;
    ElementId getOrCreateGStyleId(ElementId category, GStyleKind kind = GStyleKind::Projection);
    ElementId setGStyle(ElementId category, GStyleKind kind, const GStyle& style);
    const GStyleElem* getGStyle(ElementId styleId) const;    // null if unknown

private:
    ADocument& document_;
    std::unordered_map<ElementId, NameIndex> subcategories_;          // by parent
    std::unordered_map<ElementId, std::vector<ElementId>> styles_;    // by category, including deleted styles
};

// The widths of the pens 1 to 16, in feet.
class PenWidthTable {
public:
    static constexpr int kNumPens = 16;
    // Returns the width of a pen.
    double getDraftPen(int pen) const { return isPen(pen) ? widths_[pen] : 0; }
    void setDraftPen(int pen, double width) {
        if (isPen(pen)) widths_[pen] = width;
    }

private:
    static bool isPen(int pen) { return pen >= 1 && pen <= kNumPens; }
    static constexpr double kMm = 1 / 304.8;
    // Up to 2 mm, these are the usual widths of drawing pens, which look evenly graded.
    double widths_[kNumPens + 1] = {0,         0.1 * kMm, 0.13 * kMm, 0.18 * kMm, 0.25 * kMm, 0.35 * kMm,
                                    0.5 * kMm, 0.7 * kMm, 1 * kMm,    1.4 * kMm,  2 * kMm,    2.8 * kMm,
                                    4 * kMm,   5 * kMm,   6 * kMm,    7 * kMm,    8 * kMm};
};

class StyleSettings {
public:
    explicit StyleSettings(ADocument& document)
        : document_(document), categories_(document), materials_(document), linePatterns_(document),
          fillPatterns_(document) {}

    const CategoryTableInterface* getCategoryTable() const { return &categories_; }
    CategoryTableInterface* getCategoryTableForWrite() { return &categories_; }
    const MaterialTableInterface* getMaterialTable() const { return &materials_; }
    MaterialTableInterface* getMaterialTableForWrite() { return &materials_; }
    const LinePatternTableInterface* getLinePatternTable() const { return &linePatterns_; }
    LinePatternTableInterface* getLinePatternTableForWrite() { return &linePatterns_; }
    const FillPatternTableInterface* getFillPatternTable() const { return &fillPatterns_; }
    FillPatternTableInterface* getFillPatternTableForWrite() { return &fillPatterns_; }
    const PenWidthTable* getPenWidthTable() const { return &pens_; }
    // Returns the pen widths for changes. Don't keep the pointer: changes in a later transaction couldn't be undone.
    PenWidthTable* getPenWidthTableForWrite();

    // Returns the pattern that fills an area completely. It is created if needed.
    ElementId getSolidFillPatternId();

private:
    friend class Transaction;

    ADocument& document_;
    CategoryTableInterface categories_;
    MaterialTableInterface materials_;
    LinePatternTableInterface linePatterns_;
    FillPatternTableInterface fillPatterns_;
    ElementId solidFillPattern_;
    PenWidthTable pens_;
};
