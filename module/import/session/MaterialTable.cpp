#include "module/import/session/MaterialTable.h"

#include "host/model/ADocument.h"
#include "host/model/Names.h"

IFCMaterialTableInterface::IFCMaterialTableInterface(ADocument* document) {
    if (StyleSettings* styles = document ? document->getStyleSettingsForWrite() : nullptr)
        table_ = styles->getMaterialTableForWrite();
}

AString IFCMaterialTableInterface::getUniqueName(const AString& name) const {
    const auto isFree = [&](const AString& candidate) { return !findMaterialByName(candidate).isValid(); };
    if (isFree(name)) return name;
    const AString base = removeAppendedDigits(name);
    if (isFree(base)) return base;
    for (int& number = lastNumbers_[base];;)
        if (const AString candidate = AString::format("%s %d", base, ++number); isFree(candidate)) return candidate;
}
