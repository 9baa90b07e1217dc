#include "IFCEntityType.h"

#include <iterator>

#include "module/toolkit/ToolkitErrors.h"

namespace {

// Converts "IfcWall" to "IfcWALL" at compile time.
template <std::size_t size>
struct EntityName {
    consteval EntityName(const char (&name)[size]) {
        for (std::size_t i = 0; i < size; ++i) text[i] = i >= 3 && name[i] >= 'a' ? name[i] - 'a' + 'A' : name[i];
    }
    char text[size];
};

template <EntityName name>
constexpr const char* kName = name.text;

}    // namespace

const char* getIFCEntityName(IFCEntityType type) {
    static constexpr const char* kNames[] = {
#define QUORBIN_NAME(name) kName<"Ifc" #name>,
        QUORBIN_IFC_ENTITY_TYPES(QUORBIN_NAME)
#undef QUORBIN_NAME
            "UNKNOWN",
    };
    const auto number = static_cast<std::size_t>(type);    // negative numbers become huge
    if (number < std::size(kNames)) return kNames[number];
    dbgWarn("IFC: No entity type has the number %d.", type);
    return "UNKNOWN";
}
