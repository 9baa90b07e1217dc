#include "host/base/Resources.h"

#include <map>

namespace {

struct Resource {
    int id;
    const char* text;
};

constexpr Resource kResources[] = {
#define X(constant, number, text) {constant, text},
    HOST_RESOURCES(X)
#undef X
};

std::map<int, AString>& replacements() {
    static std::map<int, AString> texts;
    return texts;
}

}    // namespace

AString AString::loadString(int resourceId) {
    const auto replacement = replacements().find(resourceId);
    if (replacement != replacements().end()) return replacement->second;
    for (const Resource& resource : kResources) {
        if (resource.id == resourceId) return resource.text;
    }
    return {};
}

void setResourceText(int resourceId, const AString& text) {
    if (text.empty()) replacements().erase(resourceId);
    else replacements()[resourceId] = text;
}
