// The program's arguments: a command, then its file names, with options anywhere among them.
//
//   const Arguments arguments(words);                       // export --as cobie house.ifc out.ifc
//   arguments.files[1];                                     // "out.ifc"
//   if (const char* word = arguments.find("--as")) ...      // "cobie"
#pragma once

#include <map>
#include <span>
#include <stdexcept>
#include <string_view>
#include <vector>

class ArgumentError : public std::invalid_argument {
public:
    using std::invalid_argument::invalid_argument;
};

class Arguments {
public:
    // Throws an ArgumentError if the arguments are invalid.
    explicit Arguments(std::span<char* const> words);

    // Returns the value after the option (empty if it has none), or null if the option isn't given.
    const char* find(std::string_view option) const;

    std::string_view command;    // "--help" if the user asks for help or gives no arguments
    std::vector<const char*> files;

private:
    std::map<std::string_view, const char*> options_;
};
