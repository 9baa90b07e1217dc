#include "host/document/interop/IFCFileTypes.h"

#include <algorithm>

#include "host/base/Diagnostics.h"

namespace {

// clang-format off
constexpr IFCSchema kSchemas[] = {
    // name          file               drawings  members  ellipses  extrusions  layers  conventions
    {"IFC2x3",       "IFC2X3_TC1.exp",  true,     true,    true,     true,       true,   true},
    {"IFC2x2_FINAL", "IFC2X2_ADD1.exp", false,    false,   false,    false,      false,  false},
    {"IFC2x_FINAL",  "IFC2X_PROXY.exp", false,    false,   false,    false,      false,  false},    // not for exports
};
// clang-format on
consteval const IFCSchema& getSchema(std::string_view name) {
    for (const IFCSchema& schema : kSchemas)
        if (schema.name == name) return schema;
    throw "no such schema";    // a compile-time error
}
constexpr const IFCSchema &k2x3 = getSchema("IFC2x3"), &k2x2 = getSchema("IFC2x2_FINAL");

// clang-format off
constexpr IFCFileType kFileTypes[] = {
    // number, option version                          schema  quantities  splits
    {22, "ifc2x3",    IFCVersion::IFC2x3,              k2x3,   true,       false},
    {8,  "ifc2x2",    IFCVersion::IFC2x2,              k2x2,   false,      false},
    {17, "cobie",     IFCVersion::IFC2x3COBie,         k2x3,   false,      false},
    {24, "by-storey", IFCVersion::IFC2x3,              k2x3,   true,       true},
    {0,  nullptr,     IFCVersion::IFC2x3,              k2x3,   true,       false},    // also replaces unknown types
    {9,  nullptr,     IFCVersion::IFC2x2Coordination,  k2x2,   false,      false},
    {10, nullptr,     IFCVersion::IFC2x3,              k2x3,   false,      true},
    {18, nullptr,     IFCVersion::IFC2x3,              k2x3,   false,      true},
    {21, nullptr,     IFCVersion::IFC2x3NoCutPatterns, k2x3,   true,       false},
    {23, nullptr,     IFCVersion::IFC2x3,              k2x3,   true,       true},
    {29, nullptr,     IFCVersion::IFC2x3,              k2x3,   true,       false},
    {30, nullptr,     IFCVersion::IFC2x3,              k2x3,   true,       true},
    {34, nullptr,     IFCVersion::IFC2x3,              k2x3,   true,       false},
    {35, nullptr,     IFCVersion::IFC2x3,              k2x3,   false,      true},
    {36, nullptr,     IFCVersion::IFC2x3,              k2x3,   true,       true},
};
// clang-format on

// Returns whether the type has the same schema as others with its version. That is necessary, because the version
// determines the schema of a new file.
constexpr auto hasSchemaOfItsVersion = [](const IFCFileType& type) {
    return &std::ranges::find(kFileTypes, type.version, &IFCFileType::version)->schema == &type.schema;
};
static_assert(std::ranges::all_of(kFileTypes, hasSchemaOfItsVersion), "each schema needs an IFCVersion of its own");

}    // namespace

std::span<const IFCSchema> getIFCSchemas() { return kSchemas; }
std::span<const IFCFileType> getIFCFileTypes() { return kFileTypes; }

const IFCFileType& getIFCFileType(InterfaceFileType type) {
    const auto row = std::ranges::find(kFileTypes, static_cast<int>(type), &IFCFileType::number);
    if (row != std::end(kFileTypes)) return *row;
    dbgWarn("IFC: There is no file type %d. Plain IFC2x3 is used instead.", static_cast<int>(type));
    return getIFCFileType({});
}
