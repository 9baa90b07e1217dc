#include "sdai/XmlReader.h"

#include "sdai/NameTable.h"
#include "sdai/Status.h"
#include "sdai/StepReferences.h"
#include "sdai/XmlForms.h"
#include "sdai/XmlHeader.h"
#include "sdai/XmlInstances.h"
#include "sdai/XmlParser.h"

namespace sdai {
namespace {

// What surrounds the instances: the root, the header, and the population that they stand in.
class DocumentReader final : public XmlEvents {
public:
    DocumentReader(const Schema& schema, FileLog& log) : schema_(schema), log_(log), instances_(schema, parser_) {}

    // 0 or a Refusal.
    int read(const StepFile& file);
    StepData takeData() { return instances_.takeData(); }
    const XmlHeaderReader& header() const { return header_; }

    void startElement(std::string_view name, XmlAttributes attributes) override;
    void endElement() override;
    void text(std::string_view piece) override;

private:
    enum class Part { Document, Root, Header, HeaderField, Population, Unknown };

    void startRoot(std::string_view name, XmlAttributes attributes);
    void startPart(std::string_view name, XmlAttributes attributes);
    void startPopulation(XmlAttributes attributes);
    const xml::SchemaForm* judgeSchema(XmlAttributes population) const;

    const Schema& schema_;
    FileLog& log_;
    XmlParser parser_{*this};
    XmlInstances instances_;
    XmlHeaderReader header_;
    Part part_ = Part::Document;
    int depth_ = 0;                                       // below the part
    std::string field_, fieldText_;                       // of the header
    const xml::SchemaForm* rootSchema_ = nullptr;         // that a namespace of the root names
    bool hasPopulation_ = false;
    bool otherSchema_ = false;
};

const xml::SchemaForm* schemaInNamespaces(XmlAttributes attributes) {
    for (const auto [prefix, name, value] : attributes) {
        if (prefix != "xmlns" && name != "xmlns") continue;
        if (const xml::SchemaForm* form = xml::formOfNamespace(value)) return form;
    }
    return nullptr;
}

int DocumentReader::read(const StepFile& file) {
    const bool isWellFormed = parser_.parseFile(file);
    if (isWellFormed && hasPopulation_) return 0;
    log_.error(parser_.line(), 0, isWellFormed ? "the document has no 'uos' element" : parser_.problem());
    return otherSchema_ ? kNoSuchSchema : kBadSyntax;
}

void DocumentReader::startElement(std::string_view name, XmlAttributes attributes) {
    switch (part_) {
        case Part::Document:    return startRoot(name, attributes);
        case Part::Root:        return startPart(name, attributes);
        case Part::Population:  ++depth_; return instances_.startElement(name, attributes);
        case Part::Header:
            part_ = Part::HeaderField;
            field_ = name;
            fieldText_.clear();
            return;
        case Part::HeaderField:
        case Part::Unknown:     ++depth_; return;
    }
}

void DocumentReader::startRoot(std::string_view name, XmlAttributes attributes) {
    if (name != xml::kRoot) return parser_.stop("this is no ifcXML document of ISO 10303-28");
    rootSchema_ = schemaInNamespaces(attributes);
    part_ = Part::Root;
}

void DocumentReader::startPart(std::string_view name, XmlAttributes attributes) {
    if (name == xml::kPopulation) return startPopulation(attributes);
    part_ = name == xml::kHeader ? Part::Header : Part::Unknown;
    if (part_ == Part::Unknown) log_.warning(parser_.line(), 0, "the element '" + std::string(name) + "' is not read");
}

void DocumentReader::startPopulation(XmlAttributes attributes) {
    const xml::SchemaForm* named = judgeSchema(attributes);
    if (!named || !sameName(named->schema, schema_.name())) {
        otherSchema_ = true;
        return parser_.stop("the document's schema is " + std::string(named ? named->schema : "unknown") + ", not " +
                            schema_.name());
    }
    part_ = Part::Population;
    hasPopulation_ = true;
}

const xml::SchemaForm* DocumentReader::judgeSchema(XmlAttributes population) const {
    if (const xml::SchemaForm* form = schemaInNamespaces(population)) return form;
    if (rootSchema_) return rootSchema_;
    for (const auto [prefix, name, value] : population) {
        if (name == "configuration") return xml::formOfConfiguration(value);
    }
    return nullptr;
}

void DocumentReader::endElement() {
    if (depth_ > 0) {
        --depth_;
        if (part_ == Part::Population) instances_.endElement();
        return;
    }
    if (part_ == Part::HeaderField) {
        if (!header_.add(field_, fieldText_))
            log_.warning(parser_.line(), 0, "the header's element '" + field_ + "' is not read");
        part_ = Part::Header;
    } else {
        part_ = part_ == Part::Root ? Part::Document : Part::Root;
    }
}

void DocumentReader::text(std::string_view piece) {
    if (part_ == Part::Population) instances_.text(piece);
    if (part_ == Part::HeaderField) fieldText_ += piece;
}

}  // namespace

int readXmlFile(const std::string& name, std::string modelName, std::shared_ptr<const Schema> schema, int threads,
                FileLog& log, StepReadResult& result) {
    const StepFile file(name);
    if (!file.isOpen()) {
        log.error(0, 0, "there is no file to read");
        return kBadFile;
    }
    DocumentReader reader(*schema, log);
    if (const int refusal = reader.read(file)) return refusal;
    StepData data = reader.takeData();
    auto model = std::make_unique<Model>(std::move(modelName), schema);
    log.note(std::to_string(fillModel(*model, data, threads)) + " instances of " + schema->name());
    report(data.findings, file, *schema, log);
    auto header = std::make_unique<Model>("ifc_HeaderModel", headerSchema());
    reader.header().fill(*header, schema->name());
    result = {std::move(model), std::move(header)};
    return 0;
}

}  // namespace sdai
