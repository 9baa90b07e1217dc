#include "sdai/xml/XmlHeader.h"

#include "sdai/files/InstanceText.h"
#include "sdai/xml/XmlText.h"

namespace sdai {
namespace {

struct HeaderField {
    std::string_view element, entity, attribute;
};
// The fields of the header, in the order of ISO 10303-28.
constexpr HeaderField kFields[] = {
    {"name", "file_name", "name"},
    {"time_stamp", "file_name", "time_stamp"},
    {"author", "file_name", "author"},
    {"organization", "file_name", "organisation"},
    {"preprocessor_version", "file_name", "preprocessor_version"},
    {"originating_system", "file_name", "originating_system"},
    {"authorization", "file_name", "authorisation"},
    {"documentation", "file_description", "description"},
};

// STEP headers have lists where XML has a single element, such as "Ann Smith; Bob Jones".
constexpr std::string_view kSeparator = "; ";

std::string textOf(Value value) {
    if (value.kind() == Value::Kind::Text) return std::string(value.asText());
    std::string joined;
    if (value.kind() != Value::Kind::Aggregate) return joined;
    for (Value member : value.asAggregate()->elements()) {
        const std::string text = textOf(member);
        if (!joined.empty() && !text.empty()) joined += kSeparator;
        joined += text;
    }
    return joined;
}

// Returns the value of a header field. A file may contain the header twice; the later one counts.
std::string textOf(Model& header, const HeaderField& field) {
    const EntityIndex entity = header.schema().findEntity(field.entity);
    const std::vector<std::uint32_t>& instances = header.extent(entity);
    if (instances.empty()) return {};
    const std::uint16_t attribute = header.schema().findAttribute(entity, field.attribute).explicitIndex;
    return textOf(findInstance(instances.back()).instance->values[attribute]);
}

// Splits a text at semicolons with a blank after them, but not inside brackets: "Option [walls: all; doors: none]".
void appendMembers(std::string_view text, std::vector<std::string_view>& members) {
    int depth = 0;
    std::size_t begin = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        depth += (text[i] == '[') - (text[i] == ']');
        if (depth > 0 || !text.substr(i).starts_with(kSeparator)) continue;
        members.push_back(text.substr(begin, i - begin));
        begin = i + kSeparator.size();
    }
    members.push_back(text.substr(begin));
}

Value listOf(const std::vector<std::string_view>& elementTexts, Arena& arena) {
    std::vector<std::string_view> members;
    for (const std::string_view text : elementTexts) appendMembers(text, members);
    Aggregate* list = Aggregate::create(static_cast<std::uint32_t>(members.size()), arena);
    for (std::size_t i = 0; i < members.size(); ++i) list->elements()[i] = Value::text(members[i], arena);
    return Value::aggregate(list);
}

}    // namespace

bool XmlHeaderReader::add(std::string_view element, std::string_view text) {
    for (std::size_t i = 0; i < std::size(kFields); ++i) {
        if (kFields[i].element != element) continue;
        restoreControlCharacters(entries_.emplace_back(i, std::string(text)).text);
        return true;
    }
    return false;
}

void XmlHeaderReader::fill(Model& header, std::string_view schemaName) const {
    const Schema& schema = header.schema();
    const auto put = [&](std::string_view entityName, std::string_view attributeName,
                         const std::vector<std::string_view>& texts) {
        const EntityIndex entity = schema.findEntity(entityName);
        const std::uint16_t attribute = schema.findAttribute(entity, attributeName).explicitIndex;
        const bool isList =
            schema.domain(schema.entities()[entity].attributes[attribute].domain).kind == Domain::Kind::Aggregate;
        const Value value = isList ? listOf(texts, header.arena()) : Value::text(texts.front(), header.arena());
        header.set(header.extent(entity).front(), attribute, value);
    };
    for (const char* name : {"file_description", "file_name", "file_schema"}) header.create(schema.findEntity(name));
    for (std::size_t i = 0; i < std::size(kFields); ++i) {
        std::vector<std::string_view> texts;
        for (const Entry& entry : entries_) {
            if (entry.field == i) texts.push_back(entry.text);
        }
        if (!texts.empty()) put(kFields[i].entity, kFields[i].attribute, texts);
    }
    put("file_description", "implementation_level", {"2;1"});
    put("file_schema", "schema_identifiers", {schemaName});
}

void appendXmlHeader(Model* header, const std::string& fileName, std::string& out) {
    out += "<ex:iso_10303_28_header>\n";
    for (const HeaderField& field : kFields) {
        std::string text = header ? textOf(*header, field) : std::string();
        if (text.empty() && field.element == "name") text = fileName.substr(fileName.rfind('/') + 1);
        if (text.empty() && field.element == "time_stamp") text = timeStamp();
        if (text.empty()) continue;
        out.append("\t<ex:").append(field.element) += '>';
        appendXmlText(text, out);
        out.append("</ex:").append(field.element) += ">\n";
    }
    out += "</ex:iso_10303_28_header>\n";
}

}    // namespace sdai
