// An index of element names, which quickly finds out if a name is in use. Use it through Names.h.
#pragma once

#include <set>
#include <typeindex>
#include <unordered_map>

#include "host/document/model/ADocument.h"

// The names that the elements of one class have.
class UsedNames {
public:
    explicit UsedNames(const ADocument& document) : document_(document) {}

    // Whether an element has the name, whatever its case. In a project, the contents of families don't count.
    bool has(const AString& name) const;
    // Returns the name if it is free, or else a free one of "name 2", "name 3" …
    AString makeUnique(const AString& name);
    // Adds the name of an element that is new or was renamed.
    void add(const Element& element);

private:
    const ADocument& document_;
    // Elements by their name in lower case. An entry counts only while the element still has that name, so none is
    // removed. The ids are in sets, because thousands of new elements may share an empty name at first.
    std::unordered_map<AString, std::set<ElementId>> elements_;
    std::unordered_map<AString, int> nextInSeries_;
};

// An index of element names in a document. Each class is indexed when its names are first needed.
class ElementNames final : public AppInfo {
public:
    explicit ElementNames(const ADocument& document) : document_(document) {}
    ~ElementNames() override;
    static ElementNames& getFor(const ADocument& document);    // created if needed

    using IsKind = bool (*)(const Element&);
    // Returns the names of all elements that `isKind` accepts. The function isn't stored, because it may belong to a
    // module that is unloaded before the next call.
    UsedNames& getNames(std::type_index kind, IsKind isKind);
    // Updates the index. Must be called for new elements and after each change of a name.
    static void recordName(const Element& element);

private:
    static constexpr int kInfoType = -2;    // any number that no other AppInfo has

    const ADocument& document_;
    std::vector<ElementId> changed_;    // new and renamed elements, the oldest change first
    struct IndexedClass {
        UsedNames names;
        std::size_t numSeen;    // entries of changed_ that have been processed
    };
    std::unordered_map<std::type_index, IndexedClass> classes_;
};
