#include "sdai/xml/XmlPieces.h"

#include <atomic>

#include "sdai/schema/NameTable.h"
#include "sdai/store/Parallel.h"
#include "sdai/xml/XmlNames.h"
#include "sdai/xml/XmlInstances.h"

namespace sdai {
namespace {

std::string textAt(const SourceFile& file, std::uint64_t offset, std::size_t bytes) {
    std::string text(bytes, '\0');
    text.resize(file.read(offset, text.data(), bytes));
    return text;
}

// Finds where the instances begin. `find` returns 0 on failure.
class PopulationFinder final : public XmlEvents {
public:
    std::uint64_t find(const SourceFile& file) {
        parser_.parse(file, 0, file.size());
        return populationOffset_;
    }
    void startElement(std::string_view name, XmlAttributes) override {
        if (++depth_ != 2 || name != xml::kPopulationElement) return;
        populationOffset_ = parser_.endOffset();
        parser_.stop("found");
    }
    void endElement() override { --depth_; }
    void text(std::string_view) override {}

private:
    XmlParser parser_{*this};
    int depth_ = 0;
    std::uint64_t populationOffset_ = 0;
};

// Returns whether the document is known to be UTF-8. Others can't be read in pieces, because the pieces lack the XML
// declaration, which names the encoding.
bool isUtf8(const SourceFile& file) {
    const std::string start = textAt(file, 0, 200);
    const std::size_t end = start.find("?>"), encoding = start.find("encoding");
    const bool isUtf16 = start.find('\0') != start.npos;
    const bool isCutOff = end == start.npos && start.find("<?xml") != start.npos;
    if (isUtf16 || isCutOff) return false;
    if (encoding > end || encoding == start.npos) return true;
    const std::size_t name = start.find_first_not_of(" \t\r\n='\"", encoding + 8);
    return name < end && sameName(start.substr(name, 5), "UTF-8");
}

// Returns the position of the first line break between `from` and `to` that is followed by an opening tag, indented
// like the first instance. Returns `to` if there is none.
std::uint64_t findLine(const SourceFile& file, const std::string& lineStart, std::uint64_t from, std::uint64_t to) {
    constexpr std::size_t kChunkSize = 1 << 16;
    while (from < to) {
        const std::string text = textAt(file, from, kChunkSize);
        for (std::size_t at = text.find(lineStart); at != text.npos; at = text.find(lineStart, at + 1)) {
            const char next = at + lineStart.size() < text.size() ? text[at + lineStart.size()] : '/';
            if (next != '/' && next != '!' && next != '?') return from + at < to ? from + at : to;
        }
        if (text.size() < kChunkSize) break;
        from += kChunkSize - lineStart.size();
    }
    return to;
}

}    // namespace

std::vector<std::uint64_t> findXmlCuts(const SourceFile& file, const ReadOptions& options) {
    if (options.threads == 1 || file.size() < 2 * options.pieceBytes || !isUtf8(file)) return {};
    std::vector<std::uint64_t> cuts{PopulationFinder().find(file)};
    const std::string beginning = textAt(file, cuts[0], 1000);
    const std::size_t firstTag = beginning.find('<');
    if (cuts[0] == 0 || firstTag == beginning.npos || firstTag == 0) return {};
    const std::size_t lineBreak = beginning.rfind('\n', firstTag);
    if (lineBreak == beginning.npos) return {};
    const std::string lineStart = beginning.substr(lineBreak, firstTag + 1 - lineBreak);
    for (std::uint64_t offset = cuts[0] + options.pieceBytes; offset < file.size(); offset += options.pieceBytes) {
        const std::uint64_t end = std::min<std::uint64_t>(offset + options.pieceBytes, file.size());
        if (const std::uint64_t found = findLine(file, lineStart, offset, end); found != end) cuts.push_back(found);
    }
    return cuts;
}

namespace {

class PieceReader final : public XmlEvents {
public:
    explicit PieceReader(const Schema& schema) : instances_(schema, parser_) {}

    bool read(const SourceFile& file, std::uint64_t begin, std::uint64_t end) {
        return parser_.parse("<piece>") && parser_.parse(file, begin, end) && parser_.parse("</piece>") &&
               parser_.finish() && !instances_.hasNonNumericIds();
    }
    ReadData takeData() { return instances_.takeData(); }

    void startElement(std::string_view name, XmlAttributes attributes) override {
        if (depth_++ > 0) instances_.startElement(name, attributes);
    }
    void endElement() override {
        if (--depth_ > 0) return instances_.endElement();
        instances_.endPopulation();
    }
    void text(std::string_view piece) override { instances_.text(piece); }

private:
    XmlParser parser_{*this};
    XmlInstances instances_;
    int depth_ = 0;
};

}    // namespace

bool readXmlPieces(const SourceFile& file, const std::vector<std::uint64_t>& cuts, const Schema& schema, int threads,
                   ReadData& data) {
    std::vector<ReadData> pieces(cuts.size() - 1);
    std::atomic<bool> hasFailed = false;
    runParallel(threads, pieces.size(), [&](int, std::size_t i) {
        if (hasFailed) return;
        PieceReader reader(schema);
        if (reader.read(file, cuts[i], cuts[i + 1])) {
            pieces[i] = reader.takeData();
        } else {
            hasFailed = true;
        }
    });
    if (hasFailed) return false;
    for (ReadData& piece : pieces) append(data, std::move(piece));
    return true;
}

}    // namespace sdai
