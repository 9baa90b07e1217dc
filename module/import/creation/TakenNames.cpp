#include "module/import/creation/TakenNames.h"

#include "host/document/model/BuiltInParameters.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/spaces/RoomElem.h"

TakenNames::TakenNames(const ADocument* document) {
    if (!document) return;
    for (const Family* family : document->getElements<Family>()) familyNames_.try_emplace(family->getName(), 1);
}

AString TakenNames::takeFamilyName(const AString& name, int number) {
    if (name.empty()) {
        AString next;
        // Earlier imports may have used some of these names.
        do next = AString::format("Generic Model %d", ++lastGenericNumber_);
        while (!familyNames_.try_emplace(next, 1).second);
        return next;
    }
    const auto [entry, isFree] = familyNames_.try_emplace(name, 1);
    if (isFree) return name;
    AString numbered = AString::format("%s %d", name, number);
    while (!familyNames_.try_emplace(numbered, 1).second) numbered = AString::format("%s %d", name, ++entry->second);
    return numbered;
}

std::set<AString>& TakenNames::getRoomNumbers(const ADocument& document) {
    if (!roomNumbers_) {
        roomNumbers_.emplace();
        for (const RoomElem* room : document.getElements<RoomElem>())
            if (const auto number = room->getParameterValue(ROOM_NUMBER)) roomNumbers_->insert(number->asString());
    }
    return *roomNumbers_;
}
