// Names and numbers that the document wants only once.
#pragma once

#include <map>
#include <set>

#include "host/document/model/ADocument.h"

class TakenNames {
public:
    explicit TakenNames(const ADocument* document);    // null for an import without one

    // A name that no other family has, taken from now on. A building has a hundred chairs of one name, but their
    // numbers in the file differ.
    AString takeFamilyName(const AString& name, int number);

    // Those that are taken, once all rooms exist that have one in the file.
    std::set<AString>& getRoomNumbers(const ADocument& document);

private:
    // With the last number that was tried to make others of each.
    std::map<AString, int, AStringLessNoCase> families_;
    int nameless_ = 0;
    std::optional<std::set<AString>> roomNumbers_;
};
