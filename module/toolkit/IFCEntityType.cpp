#include "IFCEntityType.h"

#include <iterator>

#include "module/toolkit/ToolkitErrors.h"

const char* getIFCEntityName(IFCEntityType type) {
    static constexpr const char* kNames[] = {
#define QUORBIN_NAME(name) "Ifc" #name,
        QUORBIN_IFC_ENTITY_TYPES(QUORBIN_NAME)
#undef QUORBIN_NAME
        "UNKNOWN",
    };
    const auto number = static_cast<std::size_t>(type);    // a negative one becomes huge
    if (number < std::size(kNames)) return kNames[number];
    dbgWarn("IFC: No entity type has the number %d.", type);
    return "UNKNOWN";
}
