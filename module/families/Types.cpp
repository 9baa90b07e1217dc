#include "KIVDataAPI.h"
#include "host/base/Resources.h"
#include "host/document/model/Transaction.h"
#include "module/families/EditedFamily.h"

namespace {

// Returns the index of the named type, or else the given index if it's valid, or else -1.
int findTypeIndex(const FamilyTypeTable& types, const AString& name, int index) {
    const auto isValidIndex = [&](int i) { return i >= 0 && i < types.size(); };
    if (isValidIndex(index) && types[index].name == name) return index;
    const int named = types.find(name);
    return named >= 0 ? named : isValidIndex(index) ? index : -1;
}

}    // namespace

Err KIVDataAPI::getCurrentFamilyType(const ADocument* document, const FamilyTypePair** type, int& index) {
    const Family* family = findEditedFamily(document);
    if (!family || !type) return kBadInput;
    const FamilyTypeTable& types = family->getFamilyTypeTable();
    if (types.size() == 0) return kUnknownFamilyType;
    index = types.getIndex();
    *type = &types[index];
    return 0;
}

Err KIVDataAPI::getCurrentFamilyTypeForWrite(ADocument* document, FamilyTypePair** type, int& index) {
    const FamilyTypePair* found = nullptr;
    if (Err err = getCurrentFamilyType(document, type ? &found : nullptr, index)) return err;
    *type = &findEditedFamily(document)->getFamilyTypeTableForWrite()[index];
    return 0;
}

Err KIVDataAPI::setCurrentFamilyType(ADocument* document, const FamilyTypePair& type) {
    Family* family = findEditedFamily(document);
    if (!family) return kBadInput;
    const int index = family->getFamilyTypeTable().find(type.name);
    if (index < 0) return kUnknownFamilyType;
    Transaction transaction(*document, "Choose a family type");
    const FamilyParams params = type.params;
    family->getFamilyTypeTableForWrite().setIndex(index);
    if (Err err = family->applyParams(params)) return err;
    transaction.commit();
    return 0;
}

Err KIVDataAPI::getFamilyType(const ADocument* document, const AString& name, int index, const FamilyTypePair** type) {
    const Family* family = findEditedFamily(document);
    if (!family || !type) return kBadInput;
    const int found = findTypeIndex(family->getFamilyTypeTable(), name, index);
    if (found < 0) return kUnknownFamilyType;
    *type = &family->getFamilyTypeTable()[found];
    return 0;
}

Err KIVDataAPI::getFamilyTypeForWrite(ADocument* document, const AString& name, int index, FamilyTypePair** type) {
    Family* family = findEditedFamily(document);
    if (!family || !type) return kBadInput;
    const int found = findTypeIndex(family->getFamilyTypeTable(), name, index);
    if (found < 0) return kUnknownFamilyType;
    *type = &family->getFamilyTypeTableForWrite()[found];
    return 0;
}

Err KIVDataAPI::createNewFamilyType(ADocument* document, const AString& name, FamilyTypePair** type) {
    Family* family = findEditedFamily(document);
    if (!family || name.empty()) return kBadInput;
    if (family->getFamilyTypeTable().find(name) >= 0) return kNameIsTaken;
    FamilyTypeTable& types = family->getFamilyTypeTableForWrite();
    types.appendOne({name, types.size() > 0 ? types[types.getIndex()].params : family->getDefaultParams()});
    types.setIndex(types.size() - 1);
    if (type) *type = &types[types.size() - 1];
    return 0;
}

Err KIVDataAPI::deleteCurrentFamilyType(ADocument* document) {
    Family* family = findEditedFamily(document);
    if (!family) return kBadInput;
    if (family->getFamilyTypeTable().size() < 2) return kFamilyUnchanged;
    Transaction transaction(*document, "Delete a family type");
    FamilyTypeTable& types = family->getFamilyTypeTableForWrite();
    types.remove(types.getIndex());
    // The user's types are preferred to the default one.
    types.setIndex(types.size() > 1 && types[0].name == AString::loadString(IDS_DEFAULT_FAM_TYPE_NAME) ? 1 : 0);
    if (Err err = family->applyParams(FamilyParams(types[types.getIndex()].params))) return err;
    transaction.commit();
    return 0;
}

Err KIVDataAPI::renameCurrentFamilyType(ADocument* document, const AString& name) {
    const Family* family = findEditedFamily(document);
    if (!family || name.empty()) return kBadInput;
    if (family->getFamilyTypeTable().find(name) >= 0) return kNameIsTaken;
    FamilyTypePair* type = nullptr;
    int index = 0;
    if (getCurrentFamilyTypeForWrite(document, &type, index)) return kFamilyUnchanged;
    type->name = name;
    return 0;
}
