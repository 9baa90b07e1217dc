#include "app/Arguments.h"

#include <algorithm>
#include <string>

namespace {

struct Option {
    std::string_view name;
    bool needsValue = false;
    bool replacesFile = false;    // the option takes the place of the first file
};
struct Command {
    std::string_view name;
    std::vector<std::string_view> files;    // their names in the help text
    std::vector<Option> options;
};

const Command& findCommand(std::string_view name) {
    static const Command kCommands[] = {
        {"--help", {}, {}},
        {"--version", {}, {}},
        {"copy", {"IN", "OUT"}, {}},
        {"import", {"FILE"}, {{"--list"}, {"--centres"}}},
        {"export", {"IN", "OUT"}, {{"--sample", false, true}, {"--as", true}}},
    };
    const auto command = std::ranges::find(kCommands, name, &Command::name);
    if (command == std::end(kCommands)) throw ArgumentError("there is no command " + std::string(name));
    return *command;
}

}    // namespace

Arguments::Arguments(std::span<char* const> words) : command(words.empty() ? "--help" : words[0]) {
    if (command == "-h" || command == "help") command = "--help";
    const Command& definition = findCommand(command);
    const std::string name(command);
    std::size_t numReplacedFiles = 0;
    for (std::size_t i = 1; i < words.size(); ++i) {
        const std::string_view word = words[i];
        if (!word.starts_with("--")) {
            files.push_back(words[i]);
            continue;
        }
        if (word == "--help") {
            command = word;
            return;
        }
        const auto option = std::ranges::find(definition.options, word, &Option::name);
        if (option == definition.options.end()) throw ArgumentError(name + " has no option " + words[i]);
        if (option->needsValue && i + 1 == words.size()) throw ArgumentError(std::string(word) + " needs a value");
        const bool isFirstOccurrence =
            options_.insert_or_assign(option->name, option->needsValue ? words[++i] : "").second;
        numReplacedFiles += isFirstOccurrence && option->replacesFile;
    }
    const std::size_t numFilesNeeded = definition.files.size() - numReplacedFiles;
    if (files.size() < numFilesNeeded)
        throw ArgumentError(name + " needs a file name for " +
                            std::string(definition.files[numReplacedFiles + files.size()]));
    if (files.size() > numFilesNeeded)
        throw ArgumentError(name + " doesn't expect the argument " + files[numFilesNeeded]);
}

const char* Arguments::find(std::string_view option) const {
    const auto found = options_.find(option);
    return found == options_.end() ? nullptr : found->second;
}
