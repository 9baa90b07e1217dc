// Puts instances as a STEP file has them: "#45=IFCWALL('3Ep4…',#2,'Wall',$,$,#44,$,$);".
//
// Also what a debugger or a log shows of an instance.
#pragma once

#include <cstdint>
#include <string>

#include "sdai/schema/Schema.h"
#include "sdai/store/Model.h"

namespace sdai {

class StepFormatter {
public:
    // The text grows at `out`.
    StepFormatter(const Schema& schema, std::string& out) : schema_(schema), out_(out) {}

    // Without a line end.
    void appendRecord(const Instance& instance);

    // `domain` is what the schema has there; none where anything may stand.
    void appendValue(Value value, DomainIndex domain);

private:
    void appendWhole(std::int64_t number);
    void appendText(std::string_view text, DomainIndex domain);
    void appendElements(const Aggregate& aggregate, DomainIndex domain);
    void appendTyped(const Typed& typed);

    const Schema& schema_;
    std::string& out_;
};

}    // namespace sdai
