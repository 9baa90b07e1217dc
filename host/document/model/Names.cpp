#include "host/document/model/Names.h"

NewItemNumber::~NewItemNumber() = default;

NewItemNumber& getOrCreateNewItemNumber(ADocument& document) {
    if (auto* known = dynamic_cast<NewItemNumber*>(AppInfo::getAppInfoFW(document, NewItemNumber::kInfoType)))
        return *known;
    AppInfo::addAppInfo(document, NewItemNumber::kInfoType, std::make_unique<NewItemNumber>());
    return static_cast<NewItemNumber&>(*AppInfo::getAppInfoFW(document, NewItemNumber::kInfoType));
}

namespace {

// Returns where the digits at the end begin. At most nine count, because more could overflow an int.
std::size_t startOfNumber(const AString& name) {
    std::size_t start = name.size();
    while (start > 0 && name.size() - start < 9 && name[start - 1] >= u'0' && name[start - 1] <= u'9') --start;
    return start;
}

}    // namespace

AString removeAppendedDigits(const AString& name) { return name.left(startOfNumber(name)).trimmed(); }

AString nextNameInSeries(const AString& name) {
    const std::size_t start = startOfNumber(name);
    if (start == name.size()) return name + " 1";
    int number = 0;
    for (std::size_t i = start; i < name.size(); ++i) number = number * 10 + (name[i] - u'0');
    return AString::format("%s%d", name.left(start), number + 1);
}
