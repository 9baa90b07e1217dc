#include "sdai/step/StepFormatter.h"

#include "sdai/step/StepNumbers.h"
#include "sdai/step/StepText.h"

namespace sdai {

void StepFormatter::appendRecord(const Instance& instance) {
    const Entity& entity = schema_.entities()[instance.entity];
    out_ += '#';
    appendInteger(instance.stepId, out_);
    out_ += '=';
    out_ += entity.upperName;
    char separator = '(';
    if (entity.attributes.empty()) out_ += separator;
    const Value* value = instance.values;
    for (const Attribute& attribute : entity.attributes) {
        out_ += separator;
        if (attribute.derived) {
            out_ += '*';
        } else {
            appendValue(*value, attribute.domain);
        }
        ++value;
        separator = ',';
    }
    out_ += ");";
}

void StepFormatter::appendValue(Value value, DomainIndex domain) {
    switch (value.kind()) {
        case Value::Kind::Unset: out_ += '$'; break;
        case Value::Kind::Real: appendStepReal(value.asReal(), out_); break;
        case Value::Kind::Integer: appendInteger(value.asInteger(), out_); break;
        case Value::Kind::Logical: out_.append(&".F..U..T."[3 * value.asLogical()], 3); break;
        case Value::Kind::Text: appendText(value.asText(), domain); break;
        case Value::Kind::Binary: out_.append(1, '"').append(value.asText()).append(1, '"'); break;
        case Value::Kind::Aggregate: appendElements(*value.asAggregate(), domain); break;
        case Value::Kind::Typed: appendTyped(*value.asTyped()); break;
        case Value::Kind::Enumeration: {
            const DefinedType& type = schema_.types()[schema_.domain(domain).base];
            out_.append(1, '.').append(type.literals[value.asEnumeration()]).append(1, '.');
            break;
        }
        case Value::Kind::Instance: {
            const FoundInstance target = findInstance(value.asInstance());
            if (!target) {
                out_ += '$';
                break;
            }
            out_ += '#';
            appendInteger(target.instance->stepId, out_);
            break;
        }
    }
}

void StepFormatter::appendText(std::string_view text, DomainIndex domain) {
    const bool isString = domain != kNone && schema_.domain(domain).kind == Domain::Kind::String;
    if (!isString && isUnknownLiteral(text)) {
        out_ += text;
    } else {
        appendStepText(text, out_);
    }
}

void StepFormatter::appendElements(const Aggregate& aggregate, DomainIndex domain) {
    const bool expectsAggregate = domain != kNone && schema_.domain(domain).kind == Domain::Kind::Aggregate;
    const DomainIndex elementDomain = expectsAggregate ? schema_.domain(domain).element : kNone;
    out_ += '(';
    bool first = true;
    for (const Value value : aggregate.elements()) {
        if (!first) out_ += ',';
        first = false;
        appendValue(value, elementDomain);
    }
    out_ += ')';
}

void StepFormatter::appendTyped(const TypedValue& typed) {
    const DefinedType& type = schema_.types()[typed.type];
    out_ += type.upperName;
    out_ += '(';
    appendValue(typed.value, type.domain);
    out_ += ')';
}

}    // namespace sdai
