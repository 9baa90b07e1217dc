#include "sdai/xml/XmlNames.h"

#include "sdai/schema/NameTable.h"

namespace sdai::xml {
namespace {

// clang-format off
constexpr SchemaNames kSchemaNames[] = {
    // schema          in namespaces  configuration  namespace that we write
    {"IFC2X3",         "IFC2x3",      "i-ifc2x3",    "http://www.iai-tech.org/ifcXML/IFC2x3/FINAL"},
    {"IFC2X2_FINAL",   "IFC2x2",      "i-ifc2x2",    "http://www.iai-tech.org/ifcXML/IFC2x2/FINAL"},
    {"IFC2X_FINAL",    "IFC2x",       "i-ifc2x",     "http://www.iai-tech.org/ifcXML/IFC2x/FINAL"},
};
// clang-format on

const SchemaNames* findRow(std::string_view SchemaNames::*column, std::string_view name) {
    for (const SchemaNames& names : kSchemaNames) {
        if (sameName(names.*column, name)) return &names;
    }
    return nullptr;
}

}    // namespace

const SchemaNames* findSchemaNames(std::string_view schema) { return findRow(&SchemaNames::schema, schema); }

const SchemaNames* findSchemaNamesByNamespace(std::string_view uri) {
    while (!uri.empty()) {
        const std::size_t slash = uri.find('/');
        const std::string_view segment = uri.substr(0, slash);
        if (const SchemaNames* names = findRow(&SchemaNames::namespaceSegment, segment)) return names;
        if (const SchemaNames* names = findSchemaNames(segment)) return names;
        uri = slash == uri.npos ? std::string_view() : uri.substr(slash + 1);
    }
    return nullptr;
}

const SchemaNames* findSchemaNamesByConfiguration(std::string_view name) {
    return findRow(&SchemaNames::configuration, name);
}

namespace {

struct Wrapper {
    std::string_view element;
    Domain domain;
};
// The first row of each kind is used for writing.
constexpr Wrapper kWrappers[] = {
    {"integer-wrapper", {Domain::Kind::Integer}},
    {"long-wrapper", {Domain::Kind::Integer}},
    {"double-wrapper", {Domain::Kind::Real}},
    {"decimal-wrapper", {Domain::Kind::Number}},
    {"boolean-wrapper", {Domain::Kind::Boolean}},
    {"logical-wrapper", {Domain::Kind::Logical}},
    {"string-wrapper", {Domain::Kind::String}},
    {"hexBinary-wrapper", {Domain::Kind::Binary}},
    // This element isn't part of any standard. It holds a list where the schema allows none, as in some invalid models.
    {"aggregate-wrapper", {Domain::Kind::Aggregate}},
};

}    // namespace

const Domain* domainOfWrapper(std::string_view element) {
    for (const Wrapper& wrapper : kWrappers) {
        if (wrapper.element == element) return &wrapper.domain;
    }
    return nullptr;
}

std::string_view wrapperOf(Domain::Kind kind) {
    for (const Wrapper& wrapper : kWrappers) {
        if (wrapper.domain.kind == kind) return wrapper.element;
    }
    return "string-wrapper";
}

std::string_view aggregateTypeName(const Domain& aggregate) {
    switch (aggregate.aggregate) {
        case sdaiARRAY: return aggregate.unique ? "array-unique" : "array";
        case sdaiBAG: return "bag";
        case sdaiSET: return "set";
        default: return aggregate.unique ? "list-unique" : "list";
    }
}

}    // namespace sdai::xml
