// The names of families and numbers of rooms in the document, for choosing unused ones.
#pragma once

#include <map>
#include <set>

#include "host/document/model/ADocument.h"

class TakenNames {
public:
    explicit TakenNames(const ADocument* document);    // null if the import has no document

    // Reserves a name that no other family has. If the given one is taken, the number is appended: a hundred chairs may
    // have one name, but their numbers in the file differ. An empty name becomes "Generic Model" with a number.
    AString takeFamilyName(const AString& name, int number);

    // Returns the room numbers in use. Call it only when all rooms with a number in the file exist.
    std::set<AString>& getRoomNumbers(const ADocument& document);

private:
    // The names in use, each with a counter, which is appended if the name with the product's number is taken, too.
    std::map<AString, int, AStringLessNoCase> familyNames_;
    int lastGenericNumber_ = 0;
    std::optional<std::set<AString>> roomNumbers_;
};
