// Names in ifcXML documents that don't come from the schema: namespaces, and the elements and attributes of ISO
// 10303-28.
#pragma once

#include <string>
#include <string_view>

#include "sdai/schema/Schema.h"

namespace sdai::xml {

inline constexpr std::string_view kDocumentNamespace =
    "urn:iso.org:standard:10303:part(28):version(2):xmlschema:common";
inline constexpr std::string_view kRootElement = "iso_10303_28";
inline constexpr std::string_view kHeaderElement = "iso_10303_28_header";
inline constexpr std::string_view kPopulationElement = "uos";

// How documents name a schema.
struct SchemaNames {
    std::string_view schema;              // as a STEP file names it
    std::string_view namespaceSegment;    // a segment of the namespace's path
    std::string_view configuration;       // the `configuration` attribute of `uos`
    std::string_view schemaNamespace;     // the one that exports declare
};

// Returns null if the schema has no ifcXML form.
const SchemaNames* findSchemaNames(std::string_view schema);

// Returns the schema that a namespace names, or null. Namespaces differ between programs and years, but one segment of
// the path names the schema: ".../ifcXML2/RC2/IFC2X3".
const SchemaNames* findSchemaNamesByNamespace(std::string_view uri);

// Returns the schema of a configuration like "i-ifc2x3", or null. Some programs name a wrong one, so check the
// namespace first.
const SchemaNames* findSchemaNamesByConfiguration(std::string_view name);

// Returns the domain of an element for values without a defined type, like "double-wrapper", or null for other
// elements. The name has no prefix.
const Domain* domainOfWrapper(std::string_view element);
std::string_view wrapperOf(Domain::Kind kind);

// Returns "list", "list-unique", "set" ...
std::string_view aggregateTypeName(const Domain& aggregate);

}    // namespace sdai::xml
