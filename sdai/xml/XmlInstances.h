// Creates instances from the elements in the population of an ifcXML document.
//
// Instances contain attributes, and attributes contain values. A value that is an instance is either nested in full or
// just a reference. A stack of frames keeps track of the nesting.
//
// Whatever doesn't fit the schema is reported, and kept if the model can hold it. Instances inside unknown elements are
// also read, because others may refer to them.
#pragma once

#include <string>
#include <vector>

#include "sdai/files/ReadData.h"
#include "sdai/xml/XmlIds.h"
#include "sdai/xml/XmlParser.h"

namespace sdai {

class XmlInstances {
public:
    // The parser is only used for positions, and to stop if the document exceeds a limit.
    XmlInstances(const Schema& schema, XmlParser& parser) : schema_(schema), parser_(parser) {}

    void startElement(std::string_view name, XmlAttributes attributes);
    void endElement();
    void text(std::string_view piece);
    void endPopulation() { reportStrayText(); }

    // Returns true if an id is missing or isn't like "i123".
    bool hasNonNumericIds() const { return ids_.hasKeys(); }

    // Returns what was read. References are still numbers, as after reading a STEP file.
    ReadData takeData();

private:
    // The meaning of an open XML element.
    enum class Role : std::uint8_t {
        Outside,    // the population itself, or an element that is left out
        Instance,
        Value,    // the value of an attribute, or a part of it
    };
    // An open XML element. If a field is only for one role, its comment begins with that role.
    struct Frame {
        Role role;
        bool isFilled = false;              // Value: given by an element, a reference or xsi:nil, not by text
        bool isWholeAggregate = false;      // Value: the whole aggregate, not a member
        std::uint8_t depth = 0;             // Value: nesting depth inside the instance
        std::uint16_t attribute = kNone;    // Instance: expected next; Value: the one it belongs to
        EntityIndex entity = kNone;         // these three describe the innermost instance
        std::uint32_t number = 0;
        Value* values = nullptr;
        const Domain* domain = nullptr;    // Value: what the element may contain
        TypeIndex type = kNone;            // Value: its defined type in a select
        std::int32_t position = -1;        // in an aggregate; -1 if not given
        std::size_t firstMember = 0;       // Value of an aggregate: where its members start in members_
        Value value{};
    };
    struct Member {
        Value value;
        std::int32_t position = -1;
    };
    // XML attributes that any element may have.
    struct CommonAttributes {
        CommonAttributes() = default;
        explicit CommonAttributes(XmlAttributes attributes);
        std::string_view id, reference;
        bool nil = false;
        std::int32_t position = -1;
    };

    void readXmlAttributes(XmlAttributes attributes);
    void startElementOutsideInstance(std::string_view name, const CommonAttributes& common);
    void startInstance(EntityIndex entity, const CommonAttributes& common);
    Instance& addInstance();
    void startAttribute(std::string_view name, const CommonAttributes& common);
    void startContent(std::string_view name, const CommonAttributes& common);
    void startDefinedType(TypeIndex type, const Domain& wanted, const CommonAttributes& common);
    void startSkippedElement() { push(Role::Outside); }
    Frame& startValue(const Domain& domain, const CommonAttributes& common);
    Frame& startValueOrReference(const Domain& domain, const CommonAttributes& common);
    Frame& push(Role role);

    Value finish(const Frame& frame);
    Value finishAggregate(const Frame& frame);
    Value parseText(const Domain& domain, std::string_view text);
    void storeInParent(Value value, const Frame& child);
    void reportStrayText();

    const Domain& domainOfContent(const Domain& holder) const;
    // Reports a fault that is `bytesBefore` bytes before the current event.
    void note(FileFault fault, std::size_t bytesBefore = 0);

    const Schema& schema_;
    XmlParser& parser_;
    ReadData data_;
    Arena arena_;    // the instances and their values
    Arena offsetArena_;
    XmlIds ids_;
    std::vector<Frame> frames_{{Role::Outside}};
    std::vector<Member> members_;    // of all aggregates that are open, the innermost last
    std::string text_;               // since the last tag
};

}    // namespace sdai
