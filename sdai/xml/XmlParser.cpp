#include "sdai/xml/XmlParser.h"

#include <expat.h>
#include <strings.h>

#include <algorithm>
#include <new>
#include <utility>

namespace sdai {
namespace {

constexpr int kPieceSize = 1 << 20;

// With each piece of the file, the parser starts an incomplete tag again, so an endless one would take forever.
constexpr std::uint64_t kLongestTag = 16 << 20;

// The characters of Windows-1252 that differ from Latin-1. Some programs on Windows still write them.
constexpr int kWindows1252[32] = {
    0x20AC, -1,     0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
    0x2039, 0x0152, -1,     0x017D, -1,     -1,     0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
    0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, -1,     0x017E, 0x0178,
};

int describeEncoding(void*, const XML_Char* name, XML_Encoding* encoding) {
    if (strcasecmp(name, "windows-1252") != 0) return XML_STATUS_ERROR;
    for (int byte = 0; byte < 256; ++byte) {
        encoding->map[byte] = byte >= 0x80 && byte < 0xA0 ? kWindows1252[byte - 0x80] : byte;
    }
    encoding->convert = nullptr;
    encoding->release = nullptr;
    return XML_STATUS_OK;
}

std::string_view withoutPrefix(std::string_view name) { return name.substr(name.find(':') + 1); }

}    // namespace

XmlAttributes::Attribute XmlAttributes::Iterator::operator*() const {
    const std::string_view name = pair_[0];
    const std::size_t colon = name.find(':');
    if (colon == name.npos) return {{}, name, pair_[1]};
    return {name.substr(0, colon), name.substr(colon + 1), pair_[1]};
}

struct XmlParser::Callbacks {
    // Passes on an event, unless reading was stopped. Some still arrive then, such as the end of an empty element.
    template <class Event>
    static void report(void* parser, Event&& event) {
        auto& self = *static_cast<XmlParser*>(parser);
        if (!self.problem_.empty() || self.thrown_) return;
        try {
            event(self.events_);
        } catch (...) {
            self.thrown_ = std::current_exception();
            XML_StopParser(self.parser_, XML_FALSE);
        }
    }
    static void start(void* parser, const XML_Char* name, const XML_Char** attributes) {
        report(parser, [&](XmlEvents& events) { events.startElement(withoutPrefix(name), XmlAttributes(attributes)); });
    }
    static void end(void* parser, const XML_Char*) {
        report(parser, [](XmlEvents& events) { events.endElement(); });
    }
    static void text(void* parser, const XML_Char* text, int length) {
        report(parser, [&](XmlEvents& events) { events.text({text, static_cast<std::size_t>(length)}); });
    }
    static void documentType(void* parser, const XML_Char*, const XML_Char*, const XML_Char*, int) {
        static_cast<XmlParser*>(parser)->stop("a document type declaration is not accepted");
    }
};

XmlParser::XmlParser(XmlEvents& events) : events_(events), parser_(XML_ParserCreate(nullptr)) {
    if (!parser_) throw std::bad_alloc();
    XML_SetUserData(parser_, this);
    XML_SetElementHandler(parser_, Callbacks::start, Callbacks::end);
    XML_SetCharacterDataHandler(parser_, Callbacks::text);
    XML_SetStartDoctypeDeclHandler(parser_, Callbacks::documentType);
    XML_SetUnknownEncodingHandler(parser_, describeEncoding, nullptr);
}

XmlParser::~XmlParser() { XML_ParserFree(parser_); }

bool XmlParser::parse(const SourceFile& file, std::uint64_t begin, std::uint64_t end) {
    shift_ = begin - parsedBytes_;
    while (begin < end) {
        void* const buffer = XML_GetBuffer(parser_, kPieceSize);
        if (!buffer) throw std::bad_alloc();
        const std::size_t size =
            file.read(begin, static_cast<char*>(buffer), std::min<std::uint64_t>(kPieceSize, end - begin));
        if (!parseBuffer(size)) return false;
        if (size == 0) break;    // the file has shrunk meanwhile, or can't be read
        begin += size;
    }
    return true;
}

bool XmlParser::parse(std::string_view text) {
    if (text.empty()) return true;    // XML_GetBuffer may return null for 0 bytes
    void* const buffer = XML_GetBuffer(parser_, static_cast<int>(text.size()));
    if (!buffer) throw std::bad_alloc();
    std::copy(text.begin(), text.end(), static_cast<char*>(buffer));
    return parseBuffer(text.size());
}

bool XmlParser::finish() { return check(XML_Parse(parser_, "", 0, XML_TRUE)); }

bool XmlParser::parseBuffer(std::size_t size) {
    parsedBytes_ += size;
    if (!check(XML_ParseBuffer(parser_, static_cast<int>(size), XML_FALSE))) return false;
    if (parsedBytes_ + shift_ - offset() <= kLongestTag) return true;
    problem_ = "a tag or comment is longer than 16 MB";
    return false;
}

bool XmlParser::check(int status) {
    if (thrown_) std::rethrow_exception(std::exchange(thrown_, nullptr));
    if (status == XML_STATUS_OK) return true;
    if (!problem_.empty()) return false;
    const XML_Error error = XML_GetErrorCode(parser_);
    if (error == XML_ERROR_NO_MEMORY) throw std::bad_alloc();
    problem_ = std::string("not well-formed XML: ") + XML_ErrorString(error);
    return false;
}

void XmlParser::stop(std::string problem) {
    problem_ = std::move(problem);
    XML_StopParser(parser_, XML_FALSE);
}

std::uint64_t XmlParser::offset() const {
    const XML_Index index = XML_GetCurrentByteIndex(parser_);
    return shift_ + (index < 0 ? parsedBytes_ : static_cast<std::uint64_t>(index));
}

std::uint64_t XmlParser::endOffset() const {
    return offset() + static_cast<std::uint64_t>(XML_GetCurrentByteCount(parser_));
}

std::uint64_t XmlParser::line() const { return XML_GetCurrentLineNumber(parser_); }

}    // namespace sdai
