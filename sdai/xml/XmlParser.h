// Runs through an XML document of any size and calls out each element and text, in their order.
//
// The document is untrusted: nothing outside it is looked at, a document type declaration (where entities that
// grow without bounds come from) is refused, and so are tags that are as long as a file.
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

// Element names come without their prefix. One text may come in several pieces.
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

    // Each parser takes one document, in pieces that follow one another, and then wants to hear that it is whole.
    // False when it isn't well formed or an event stopped it.
    bool parse(const SourceFile& file, std::uint64_t begin, std::uint64_t end);
    bool parse(std::string_view text);
    bool finish();

    // For events: nothing more of the document is looked at.
    void stop(std::string problem);
    const std::string& problem() const { return problem_; }

    // Of the present event, or of what went wrong. The place is that in the file.
    std::uint64_t place() const;
    std::uint64_t placeBehind() const;
    std::uint64_t line() const;

private:
    struct Callbacks;

    bool parseBuffer(std::size_t size);
    bool check(int status);

    XmlEvents& events_;
    XML_ParserStruct* parser_;
    std::string problem_;
    std::exception_ptr thrown_;    // by an event: it must not cross the parser's C code
    std::uint64_t parsed_ = 0;     // bytes
    std::uint64_t shift_ = 0;      // from the parser's count of bytes to the place in the file; may be below 0
};

}    // namespace sdai
