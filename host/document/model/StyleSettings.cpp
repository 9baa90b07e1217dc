/*
 * Keeps the styles and categories of a document as elements and finds them by name, parent or
 * kind. Adding one through a table creates the element and then enters it in an index. Entries are
 * never taken out; each lookup compares them with the elements as they are now, so stale ones do
 * no harm. An element added to the document without its table is missing from these indexes.
 */
#include "host/document/model/StyleSettings.h"

#include <algorithm>

#include "host/document/model/ADocument.h"

template <class Record>
StyleElem<Record>::~StyleElem() = default;
CategoryElem::~CategoryElem() = default;
GStyleElem::~GStyleElem() = default;

template <class Record>
void StyleElem<Record>::set(Record record) {
    // `this->` is needed because the base class depends on Record, so a plain change() wouldn't be
    // looked up there.
    this->change();
    record_ = std::move(record);
}

void GStyleElem::set(const GStyle& style) {
    change();
    style_ = style;
}

// --- StyleTable ------------------------------------------------------------------------------------------

template <class Record>
const Record* StyleTable<Record>::get(ElementId id) const {
    // The result points into the element, so a later set() changes what it shows.
    const auto* element = document_.getElementAs<StyleElem<Record>>(id);
    return element ? &element->get() : nullptr;
}

template <class Record>
std::vector<ElementId> StyleTable<Record>::getIds() const {
    std::vector<ElementId> ids;
    for (const auto* element : document_.getElements<StyleElem<Record>>()) ids.push_back(element->getId());
    return ids;
}

template <class Record>
ElementId StyleTable<Record>::findByName(const AString& name) const {
    // The index may still list elements that have since been renamed or deleted, so each candidate
    // must exist and have exactly this name.
    return names_.find(name, [&](ElementId id) {
        const Record* record = get(id);
        return record && record->name == name;
    });
}

template <class Record>
ElementId StyleTable<Record>::add(Record record) {
    // Copied first, because the record is moved into the element before the name is indexed.
    const AString name = record.name;
    const ElementId id = document_.addElement_impl(std::make_unique<StyleElem<Record>>(std::move(record)));
    names_.add(name, id);
    return id;
}

template <class Record>
Err StyleTable<Record>::set(ElementId id, Record record) {
    auto* element = document_.getElementAs<StyleElem<Record>>(id);
    if (!element) return 1;
    // Must come before the move below, which empties the record. The entry for the old name stays:
    // after renaming "A" to "B", a search for "A" finds the id but rejects it.
    if (record.name != element->get().name) names_.add(record.name, id);
    element->set(std::move(record));
    return 0;
}

// These must follow the definitions above, since an explicit instantiation covers only members
// defined before it. The header declares the same ones extern, so a new record type needs lines in
// both files.
template class StyleElem<Material>;
template class StyleElem<LinePattern>;
template class StyleElem<FillPattern>;
template class StyleTable<Material>;
template class StyleTable<LinePattern>;
template class StyleTable<FillPattern>;

// --- categories ------------------------------------------------------------------------------------------

namespace {

const std::unordered_map<ElementId, Category>& builtInCategories() {
    // The empty second field is the parent, so all built-in categories are main categories.
    static const std::unordered_map<ElementId, Category> categories{
#define X(constant, id, name, type, isCut) {constant, {name, {}, CategoryType::type, isCut}},
        BUILT_IN_CATEGORIES(X)
#undef X
    };
    return categories;
}

}    // namespace

const Category* findBuiltInCategory(ElementId id) {
    const auto category = builtInCategories().find(id);
    return category == builtInCategories().end() ? nullptr : &category->second;
}

const Category* CategoryTableInterface::getCategory(ElementId id) const {
    const auto* element = document_.getElementAs<CategoryElem>(id);
    // An id that belongs to no category element may still be a built-in category.
    return element ? &element->get() : findBuiltInCategory(id);
}

AString CategoryTableInterface::getName(ElementId id) const {
    const Category* category = getCategory(id);
    return category ? category->name : AString();
}

ElementId CategoryTableInterface::findCategory(const AString& name) const {
    // Built-in categories win over added ones of the same name. Added main categories are indexed
    // under the invalid parent id, which is what {} stands for below.
    for (const auto& [id, category] : builtInCategories())
        if (category.name == name) return id;
    return findSubcategory({}, name);
}

ElementId CategoryTableInterface::findSubcategory(ElementId parent, const AString& name) const {
    const auto names = subcategories_.find(parent);
    if (names == subcategories_.end()) return {};
    return names->second.find(name, [&](ElementId id) {
        const Category* category = getCategory(id);
        return category && category->name == name;
    });
}

ElementId CategoryTableInterface::addCategory(Category category) {
    // An invalid parent is fine and makes a main category. An unknown one is refused before
    // anything is added.
    if (category.parentId.isValid() && !getCategory(category.parentId)) return {};
    const AString name = category.name;
    const ElementId parent = category.parentId;
    const ElementId id = document_.addElement_impl(std::make_unique<CategoryElem>(std::move(category)));
    subcategories_[parent].add(name, id);
    return id;
}

ElementId CategoryTableInterface::getGStyleId(ElementId category, GStyleKind kind) const {
    if (const auto known = styles_.find(category); known != styles_.end())
        for (ElementId id : known->second)
            if (const GStyleElem* style = getGStyle(id); style && style->getKind() == kind) return id;
    return {};
}

ElementId CategoryTableInterface::getOrCreateGStyleId(ElementId category, GStyleKind kind) {
    const ElementId known = getGStyleId(category, kind);
    // For an unknown category, `known` is invalid and is returned as it is, so no style is created
    // without an owner.
    if (known.isValid() || !getCategory(category)) return known;
    const ElementId id = document_.addElement_impl(std::make_unique<GStyleElem>(category, kind, GStyle()));
    styles_[category].push_back(id);
    return id;
}

ElementId CategoryTableInterface::setGStyle(ElementId category, GStyleKind kind, const GStyle& style) {
    const ElementId id = getOrCreateGStyleId(category, kind);
    // If no style could be created, the id is invalid, nothing is set, and the caller gets -1.
    if (auto* element = document_.getElementAs<GStyleElem>(id)) element->set(style);
    return id;
}

const GStyleElem* CategoryTableInterface::getGStyle(ElementId styleId) const {
    return document_.getElementAs<GStyleElem>(styleId);
}

PenWidthTable* StyleSettings::getPenWidthTableForWrite() {
    // The pens aren't an element with a change() of its own, so the settings are saved before the
    // caller can write to them.
    document_.saveSettings();
    return &pens_;
}

// A pattern without grids counts as solid, whatever its name. The remembered id is checked each
// time, because that pattern may have been deleted or given grids. Then the first solid one in the
// table is taken, and only if there is none is a new one added.
ElementId StyleSettings::getSolidFillPatternId() {
    const auto isSolid = [&](ElementId id) {
        const FillPattern* pattern = fillPatterns_.get(id);
        return pattern && pattern->grids.empty();
    };
    if (isSolid(solidFillPattern_)) return solidFillPattern_;
    const std::vector<ElementId> all = fillPatterns_.getIds();
    const auto found = std::ranges::find_if(all, isSolid);
    return solidFillPattern_ = found != all.end() ? *found : fillPatterns_.add({"Solid fill"});
}
