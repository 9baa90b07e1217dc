// Inserts values into STEP records, and numbers the records from any number on.
//
//   fillIn("#1=IFCWALL('%',$,'%',$,$,$,$,$);", id, name)
//   numberRecords(100, "@0=IFCLOCALPLACEMENT($,@1);@1=IFCAXIS2PLACEMENT3D(#5,$,$);")    // #100 and #101
#pragma once

#include <string>
#include <string_view>

// Replaces each % in the text by the next value. There must be a % for each value, and further ones are kept.
template <class... Values>
std::string fillIn(std::string_view text, const Values&... values) {
    std::string filled;
    for (const std::string_view value : {std::string_view(values)...}) {
        const std::size_t mark = text.find('%');
        filled.append(text.substr(0, mark)).append(value);
        text.remove_prefix(mark + 1);
    }
    return filled.append(text);
}

inline std::string numberRecords(int firstNumber, std::string text) {
    for (std::size_t at = 0; (at = text.find('@', at)) != std::string::npos;) {
        std::size_t digits = 0;
        const int number = std::stoi(text.substr(at + 1), &digits);
        text.replace(at, digits + 1, "#" + std::to_string(firstNumber + number));
    }
    return text;
}
