// Names that may occur only once, and series of names that count on.
#pragma once

#include "host/document/model/ElementNames.h"

template <class Class>
ClassNames& getNames(const ADocument& document) {
    return ElementNames::getFor(document).getNames(
        typeid(Class), [](const Element& e) { return dynamic_cast<const Class*>(&e) != nullptr; });
}

// Whether no element of the class has the name yet, whatever its case.
template <class Class>
bool isNameFree(const ADocument& document, const AString& name) {
    return !getNames<Class>(document).has(name);
}

// The name itself when `isFree` accepts it, or else the first of "name 2", "name 3" … that it does.
template <class IsFree>
AString makeNameUnique(const AString& name, const IsFree& isFree) {
    AString unique = name;
    for (int number = 2; !isFree(unique); ++number) unique = AString::format("%s %d", name, number);
    return unique;
}

// The same for a name that no other element of the class has.
template <class Class>
AString makeNameUnique(const ADocument& document, const AString& name) {
    return getNames<Class>(document).makeUnique(name);
}

// "Wall 12" counts on to "Wall 13", and "Wall" to "Wall 1".
AString nextNameInSeries(const AString& name);
AString removeAppendedDigits(const AString& name);    // "Wall 12" is "Wall"

// The last name of each category's series, for new elements without a name of their own.
class NewItemNumber final : public AppInfo {
public:
    static constexpr int kInfoType = 17;
    ~NewItemNumber() override;

    // The next name that `isFree` accepts. A series that hasn't begun starts with `base`.
    template <class IsFree>
    AString getNewItemNumber(ElementId category, const AString& base, const IsFree& isFree) {
        AString& last = last_[category];
        last = last.empty() ? base : nextNameInSeries(last);
        while (!isFree(last)) last = nextNameInSeries(last);
        return last;
    }
    void setLastItemNumber(ElementId category, const AString& name) { last_[category] = name; }

private:
    std::map<ElementId, AString> last_;
};
NewItemNumber& getOrCreateNewItemNumber(ADocument& document);    // the document's own
