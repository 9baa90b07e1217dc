// The names in an ifcXML document that the schema doesn't give: its namespaces, and the elements and attributes of
// ISO 10303-28.
#pragma once

#include <string>
#include <string_view>

#include "sdai/schema/Schema.h"

namespace sdai::xml {

inline constexpr std::string_view kDocumentNamespace =
    "urn:iso.org:standard:10303:part(28):version(2):xmlschema:common";
inline constexpr std::string_view kRoot = "iso_10303_28";
inline constexpr std::string_view kHeader = "iso_10303_28_header";
inline constexpr std::string_view kPopulation = "uos";

// How documents name a schema.
struct SchemaForm {
    std::string_view schema;           // as a STEP file names it
    std::string_view inNamespace;      // one step of the namespace's path
    std::string_view configuration;    // what the population says it is written by
    std::string_view schemaNamespace;
};

// Null for a schema that has no ifcXML form.
const SchemaForm* formOfSchema(std::string_view schema);

// Null for a namespace of something else. Programs and years differ in the namespace, but one step of its path is
// always the schema: ".../ifcXML2/RC2/IFC2X3".
const SchemaForm* formOfNamespace(std::string_view uri);

// The schema of a configuration, "i-ifc2x3". Some programs name the wrong one: ask the namespace first.
const SchemaForm* formOfConfiguration(std::string_view name);

// The elements of the standard's own for values that no defined type names: `ex:double-wrapper`. Null for others.
const Domain* domainOfWrapper(std::string_view element);
std::string_view wrapperOf(Domain::Kind kind);

// "list", "list-unique", "set" ...
std::string_view sortOf(const Domain& aggregate);

}    // namespace sdai::xml
