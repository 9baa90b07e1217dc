// What the user typed after the program's name: a command, options in any place, and files.
//
//   const Arguments arguments(typed);                       // export --as cobie house.ifc out.ifc
//   arguments.files[1];                                     // "out.ifc"
//   if (const char* word = arguments.find("--as")) ...      // "cobie"
#pragma once

#include <map>
#include <span>
#include <stdexcept>
#include <string_view>
#include <vector>

// Says what is wrong with them.
class ArgumentError : public std::invalid_argument {
public:
    using std::invalid_argument::invalid_argument;
};

class Arguments {
public:
    // An ArgumentError for what no command takes, and for a file that is missing.
    explicit Arguments(std::span<char* const> typed);

    // The word after the option; an empty one for an option that needs none. Null when it isn't given.
    const char* find(std::string_view option) const;

    std::string_view command;    // "--help" when nothing was typed
    std::vector<const char*> files;

private:
    std::map<std::string_view, const char*> options_;
};
