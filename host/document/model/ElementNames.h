// What the elements of a document are called, so that a new name is told from thousands at once. Ask through Names.h.
#pragma once

#include <set>
#include <typeindex>
#include <unordered_map>

#include "host/document/model/ADocument.h"

// The names of one class of elements.
class ClassNames {
public:
    explicit ClassNames(const ADocument& document) : document_(document) {}

    // Whether one of them has the name, whatever its case. What families consist of doesn't count.
    bool has(const AString& name) const;
    // The name itself, or else one of "name 2", "name 3" … that none of them has.
    AString makeUnique(const AString& name);
    // Of a new element, or one with a new name.
    void add(const Element& element);

private:
    const ADocument& document_;
    // In lower case. An entry counts only while the element still has that name, so nothing has to be taken out. New
    // elements may all be without a name for a moment.
    std::unordered_map<AString, std::set<ElementId>> elements_;
    std::unordered_map<AString, int> nextInSeries_;
};

// Classes are followed from when somebody asks for their names.
class ElementNames final : public AppInfo {
public:
    explicit ElementNames(const ADocument& document) : document_(document) {}
    ~ElementNames() override;
    static ElementNames& getFor(const ADocument& document);    // made when there is none yet

    // The function isn't kept: it may be that of a module which is gone when somebody asks again.
    using IsKind = bool (*)(const Element&);
    ClassNames& getNames(std::type_index kind, IsKind isKind);
    // Says that it is new in its document, or has another name.
    static void note(const Element& element);

private:
    static constexpr int kInfoType = -2;    // the host's own, no application's

    const ADocument& document_;
    std::vector<ElementId> noted_;
    struct Followed {
        ClassNames names;
        std::size_t numSeen;    // of those that were noted
    };
    std::unordered_map<std::type_index, Followed> classes_;
};
