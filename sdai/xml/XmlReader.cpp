#include "sdai/xml/XmlReader.h"

#include "sdai/schema/NameTable.h"
#include "sdai/step/ResolveReferences.h"
#include "sdai/store/Status.h"
#include "sdai/xml/XmlNames.h"
#include "sdai/xml/XmlHeader.h"
#include "sdai/xml/XmlInstances.h"
#include "sdai/xml/XmlParser.h"
#include "sdai/xml/XmlPieces.h"

namespace sdai {
namespace {

// Reads the root element, the header, and the population, which contains the instances. XmlInstances creates these.
class DocumentReader final : public XmlEvents {
public:
    explicit DocumentReader(const Schema& schema) : schema_(schema), instances_(schema, parser_) {}

    bool read(const SourceFile& file, std::uint64_t begin, std::uint64_t end);
    bool finish();
    // Logs why `read` or `finish` failed, and returns a Refusal.
    int refuse(FileLog& log) const;

    bool hasNonNumericIds() const { return instances_.hasNonNumericIds(); }

    // Appends the instances and faults to `data`, and moves the contents of the document's header to `header`.
    void moveTo(ReadData& data, XmlHeaderReader& header) {
        append(data, instances_.takeData());
        data.findings.append(findings_);
        header = std::move(header_);
    }

    void startElement(std::string_view name, XmlAttributes attributes) override;
    void endElement() override;
    void text(std::string_view piece) override;

private:
    enum class Part { Document, Root, Header, HeaderField, Population, Unknown };

    void startRoot(std::string_view name, XmlAttributes attributes);
    void startPart(std::string_view name, XmlAttributes attributes);
    void startPopulation(XmlAttributes attributes);
    const xml::SchemaNames* determineSchema(XmlAttributes population) const;

    bool hasEnded() const { return hasPopulation_ && part_ == Part::Document; }
    void reportUnknownElement() { findings_.add({.fault = FileFault::UnknownElement, .offset = parser_.offset()}); }

    const Schema& schema_;
    XmlParser parser_{*this};
    XmlInstances instances_;
    XmlHeaderReader header_;
    Part part_ = Part::Document;
    int depth_ = 0;                                   // nesting inside the part
    std::string field_, fieldText_;                   // name and text of the current header element
    const xml::SchemaNames* rootSchema_ = nullptr;    // named by a namespace of the root element; may be null
    bool hasPopulation_ = false;
    bool hasOtherSchema_ = false;
    Findings findings_;    // faults outside the instances
};

const xml::SchemaNames* schemaInNamespaces(XmlAttributes attributes) {
    for (const auto [prefix, name, value] : attributes) {
        if (prefix != "xmlns" && name != "xmlns") continue;
        if (const xml::SchemaNames* names = xml::findSchemaNamesByNamespace(value)) return names;
    }
    return nullptr;
}

bool DocumentReader::read(const SourceFile& file, std::uint64_t begin, std::uint64_t end) {
    if (parser_.parse(file, begin, end)) return true;
    // Some programs append a second document to an existing file.
    if (hasEnded()) findings_.add({.fault = FileFault::DataAfterEnd, .offset = parser_.offset()});
    return hasEnded();
}

bool DocumentReader::finish() {
    if (hasEnded()) return true;    // what follows the document is ignored
    if (parser_.finish()) parser_.stop("the document has no 'uos' element");
    return false;
}

int DocumentReader::refuse(FileLog& log) const {
    log.error(parser_.line(), 0, parser_.problem());
    return hasOtherSchema_ ? kNoSuchSchema : kBadSyntax;
}

void DocumentReader::startElement(std::string_view name, XmlAttributes attributes) {
    switch (part_) {
        case Part::Document: return startRoot(name, attributes);
        case Part::Root: return startPart(name, attributes);
        case Part::Population: ++depth_; return instances_.startElement(name, attributes);
        case Part::Header:
            part_ = Part::HeaderField;
            field_ = name;
            fieldText_.clear();
            return;
        case Part::HeaderField:
        case Part::Unknown: ++depth_; return;
    }
}

void DocumentReader::startRoot(std::string_view name, XmlAttributes attributes) {
    if (name != xml::kRootElement) return parser_.stop("this isn't an ifcXML document of ISO 10303-28");
    rootSchema_ = schemaInNamespaces(attributes);
    part_ = Part::Root;
}

void DocumentReader::startPart(std::string_view name, XmlAttributes attributes) {
    if (name == xml::kPopulationElement) return startPopulation(attributes);
    part_ = name == xml::kHeaderElement ? Part::Header : Part::Unknown;
    if (part_ == Part::Unknown) reportUnknownElement();
}

void DocumentReader::startPopulation(XmlAttributes attributes) {
    const xml::SchemaNames* documentSchema = determineSchema(attributes);
    if (!documentSchema || !sameName(documentSchema->schema, schema_.name())) {
        hasOtherSchema_ = true;
        return parser_.stop(documentSchema ? "the document's schema is " + std::string(documentSchema->schema) +
                                                 ", not " + schema_.name()
                                           : "the document's schema is not supported");
    }
    part_ = Part::Population;
    hasPopulation_ = true;
}

const xml::SchemaNames* DocumentReader::determineSchema(XmlAttributes population) const {
    if (const xml::SchemaNames* names = schemaInNamespaces(population)) return names;
    if (rootSchema_) return rootSchema_;
    for (const auto [prefix, name, value] : population) {
        if (name == "configuration") return xml::findSchemaNamesByConfiguration(value);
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
        if (!header_.add(field_, fieldText_)) reportUnknownElement();
        part_ = Part::Header;
    } else {
        if (part_ == Part::Population) instances_.endPopulation();
        part_ = part_ == Part::Root ? Part::Document : Part::Root;
    }
}

void DocumentReader::text(std::string_view piece) {
    if (part_ == Part::Population) instances_.text(piece);
    if (part_ == Part::HeaderField) fieldText_ += piece;
}

// Returns 0 or a Refusal.
int readDocument(const SourceFile& file, const Schema& schema, const ReadOptions& options, FileLog& log, ReadData& data,
                 XmlHeaderReader& header) {
    const std::vector<std::uint64_t> cuts = findXmlCuts(file, options);
    if (cuts.size() > 1) {
        DocumentReader reader(schema);
        if (!reader.read(file, 0, cuts.front())) return reader.refuse(log);
        if (readXmlPieces(file, cuts, schema, options.threads, data) && reader.read(file, cuts.back(), file.size()) &&
            reader.finish() && !reader.hasNonNumericIds()) {
            reader.moveTo(data, header);
            return 0;
        }
        data = {};
    }
    DocumentReader reader(schema);
    if (!reader.read(file, 0, file.size()) || !reader.finish()) return reader.refuse(log);
    reader.moveTo(data, header);
    return 0;
}

}    // namespace

int readXmlFile(const std::string& fileName, std::string modelName, std::shared_ptr<const Schema> schema,
                const ReadOptions& options, FileLog& log, ReadResult& result) {
    const SourceFile file(fileName);
    if (!file.isOpen()) {
        log.error(0, 0, "the file can't be opened");
        return kBadFile;
    }
    ReadData data;
    XmlHeaderReader header;
    const int refusal = readDocument(file, *schema, options, log, data, header);
    if (const std::string problem = file.problem(); !problem.empty()) {
        log.error(0, 0, problem);
        return kBadFile;
    }
    if (refusal) return refusal;

    auto model = std::make_unique<Model>(std::move(modelName), schema);
    log.note(std::to_string(fillModel(*model, data, options.threads)) + " instances of " + schema->name());
    report(data.findings, file, *schema, log);
    auto headerModel = std::make_unique<Model>("ifc_HeaderModel", headerSchema());
    header.fill(*headerModel, schema->name());
    result = {std::move(model), std::move(headerModel)};
    return 0;
}

}    // namespace sdai
