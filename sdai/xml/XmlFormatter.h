// Formats instances for an ifcXML document, each with its number, and with references to the others.
//
// A value that doesn't fit the schema is wrapped in an element that names its type, so that it survives a round trip.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "sdai/store/Model.h"

namespace sdai {

// Something that an XML document can't express.
struct XmlLoss {
    std::uint32_t instance;    // its STEP number
    const char* problem;
};

class XmlFormatter {
public:
    // The text is appended to `out`.
    XmlFormatter(const Schema& schema, std::string& out, std::vector<XmlLoss>& losses)
        : schema_(schema), out_(out), losses_(losses) {}

    // Appends the instance as one element, followed by a line break.
    void appendInstance(const Instance& instance);

private:
    static constexpr int kNoPosition = -1;    // for elements that aren't members of an aggregate

    void appendElement(std::string_view name, DomainIndex domain, Value value, int position);
    void appendWrapped(Value value, int position);
    void appendMember(DomainIndex domain, Value value, int position);
    void appendContent(DomainIndex domain, Value value);
    void appendTyped(const TypedValue& typed, int position);
    void appendReference(std::uint32_t id, int position);
    void appendText(DomainIndex domain, std::string_view text);
    void appendBinary(std::string_view stepDigits);
    void open(std::string_view name, int position);
    void close(std::string_view name) { out_.append("</").append(name) += '>'; }

    bool fits(DomainIndex domain, Value value) const;
    void note(const char* problem) { losses_.push_back({instanceNumber_, problem}); }

    const Schema& schema_;
    std::string& out_;
    std::vector<XmlLoss>& losses_;
    std::uint32_t instanceNumber_ = 0;
};

}    // namespace sdai
