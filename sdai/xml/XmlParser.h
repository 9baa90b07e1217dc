// Reads an XML document of any size, and reports its elements and texts in order.
//
// Documents may be malicious. So nothing outside the document is read, and document type declarations, with which a
// short document can expand to gigabytes, are refused, as are extremely long tags.
//
//   struct Titles : XmlEvents { ... };
//   XmlParser parser(titles);
//   if (!parser.parse(file, 0, file.size()) || !parser.finish()) log.error(parser.line(), 0, parser.problem());
#pragma once

#include <cstdint>
#include <exception>
#include <string>
#include <string_view>

#include "sdai/files/SourceFile.h"

struct XML_ParserStruct;

namespace sdai {

// The attributes of an element. `ex:pos` has the prefix "ex" and the name "pos".
class XmlAttributes {
public:
    struct Attribute {
        std::string_view prefix, name, value;
    };
    class Iterator {
    public:
        explicit Iterator(const char* const* pair) : pair_(pair) {}
        Attribute operator*() const;
        Iterator& operator++() {
            pair_ += 2;
            return *this;
        }
        bool operator!=(std::nullptr_t) const { return *pair_ != nullptr; }

    private:
        const char* const* pair_;
    };

    explicit XmlAttributes(const char* const* pairs) : pairs_(pairs) {}
    Iterator begin() const { return Iterator(pairs_); }
    std::nullptr_t end() const { return nullptr; }

private:
    const char* const* pairs_;
};

// Receives what an XmlParser reads. Element names are passed without their prefix. A text may be passed in several
// pieces.
class XmlEvents {
public:
    virtual void startElement(std::string_view name, XmlAttributes attributes) = 0;
    virtual void endElement() = 0;
    virtual void text(std::string_view piece) = 0;

protected:
    ~XmlEvents() = default;
};

class XmlParser {
public:
    explicit XmlParser(XmlEvents& events);
    ~XmlParser();
    XmlParser(const XmlParser&) = delete;
    XmlParser& operator=(const XmlParser&) = delete;

    // Reads the next piece of the parser's only document. Call `finish` after the last one. Returns false if the
    // document isn't well formed or is refused, or if XmlEvents stopped the parser.
    bool parse(const SourceFile& file, std::uint64_t begin, std::uint64_t end);
    bool parse(std::string_view text);
    bool finish();

    // Stops reading, for the given reason. XmlEvents can call this.
    void stop(std::string problem);
    const std::string& problem() const { return problem_; }

    // These return where the current event or error is in the file. The line is only right if the parser began at the
    // start of the file.
    std::uint64_t offset() const;
    std::uint64_t endOffset() const;
    std::uint64_t line() const;

private:
    struct Callbacks;

    bool parseBuffer(std::size_t size);
    bool check(int status);

    XmlEvents& events_;
    XML_ParserStruct* parser_;
    std::string problem_;
    std::exception_ptr thrown_;    // by an event; C code must not see exceptions
    std::uint64_t parsedBytes_ = 0;
    std::uint64_t shift_ = 0;    // add it to the parser's byte count to get the position in the file; may wrap around
};

}    // namespace sdai
