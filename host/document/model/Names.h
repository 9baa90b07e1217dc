// Unique names, and names in numbered series.
#pragma once

#include "host/document/model/ElementNames.h"

template <class Class>
UsedNames& getNames(const ADocument& document) {
    return ElementNames::getFor(document).getNames(
        typeid(Class), [](const Element& e) { return dynamic_cast<const Class*>(&e) != nullptr; });
}

// Returns whether the name is free for elements of the class. Case is ignored.
template <class Class>
bool isNameFree(const ADocument& document, const AString& name) {
    return !getNames<Class>(document).has(name);
}

// Returns the name if `isFree` accepts it, or else the first of "name 2", "name 3" … that it accepts.
template <class IsFree>
AString makeNameUnique(const AString& name, const IsFree& isFree) {
    AString candidate = name;
    for (int number = 2; !isFree(candidate); ++number) candidate = AString::format("%s %d", name, number);
    return candidate;
}

// Returns the name if no element of the class has it yet, or else a free one of "name 2", "name 3" …
template <class Class>
AString makeNameUnique(const ADocument& document, const AString& name) {
    return getNames<Class>(document).makeUnique(name);
}

AString nextNameInSeries(const AString& name);        // "Wall 13" for "Wall 12", "Wall 1" for "Wall"
AString removeAppendedDigits(const AString& name);    // "Wall" for "Wall 12"

// The last name in each category's series, for new elements without a name of their own.
class NewItemNumber final : public AppInfo {
public:
    static constexpr int kInfoType = 17;
    ~NewItemNumber() override;

    // Returns the next name that `isFree` accepts. A new series starts with `firstName`.
    template <class IsFree>
    AString getNewItemNumber(ElementId category, const AString& firstName, const IsFree& isFree) {
        AString& last = lastNames_[category];
        last = last.empty() ? firstName : nextNameInSeries(last);
        while (!isFree(last)) last = nextNameInSeries(last);
        return last;
    }
    void setLastItemNumber(ElementId category, const AString& name) { lastNames_[category] = name; }

private:
    std::map<ElementId, AString> lastNames_;
};
NewItemNumber& getOrCreateNewItemNumber(ADocument& document);
