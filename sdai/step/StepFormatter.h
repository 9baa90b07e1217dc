// Formats instances as in a STEP file: "#45=IFCWALL('3Ep4…',#2,'Wall',$,$,#44,$,$);".
#pragma once

#include <cstdint>
#include <string>

#include "sdai/schema/Schema.h"
#include "sdai/store/Model.h"

namespace sdai {

class StepFormatter {
public:
    // The text is appended to `out`.
    StepFormatter(const Schema& schema, std::string& out) : schema_(schema), out_(out) {}

    // Adds no line break.
    void appendRecord(const Instance& instance);

    // `domain` is the type that the schema declares, or kNone if any value is allowed.
    void appendValue(Value value, DomainIndex domain);

private:
    void appendText(std::string_view text, DomainIndex domain);
    void appendElements(const Aggregate& aggregate, DomainIndex domain);
    void appendTyped(const TypedValue& typed);

    const Schema& schema_;
    std::string& out_;
};

}    // namespace sdai
