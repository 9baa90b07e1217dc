// The host program. It knows the host's libraries alone; the module and the exporter are opened at run time, as a
// building-modelling application opens its plug-ins.
#include <cstdio>
#include <exception>
#include <span>
#include <string_view>

#include "app/Interruption.h"
#include "app/LoadedExtension.h"
#include "app/exporter/Exporter.h"

namespace {

constexpr const char* kHelp =
    "quorbin reads and writes IFC building models: IFC2x, IFC2x2 and IFC2x3.\n"
    "\n"
    "  quorbin copy IN OUT    Reads a model and writes it again.\n"
    "  quorbin --version      Says which module does it.\n"
    "\n"
    "The extension of a file says what it holds: .ifc STEP, .ifcXML ifcXML, .ifcZIP a packed file. What is wrong\n"
    "with a file that was read or written stands in a log beside it, house.ifc.log for house.ifc.\n";

// The module is closed after the exporter, which uses it.
int copy(const char* in, const char* out) {
    LoadedLibrary module("libQuorbin.so");
    LoadedLibrary exporter("libexporter.so");
    return exporter.function<decltype(copyFile)>("copyFile")(in, out);
}

int printVersion() {
    const LoadedExtension module("libQuorbin.so");
    const auto& [major, minor, build, revision] = module->getVersion();
    std::printf("%s %d.%d.%d.%d\n", module->getDisplayName().toUtf8().c_str(), major, minor, build, revision);
    return 0;
}

int run(std::span<char*> arguments) {
    const std::string_view command = arguments.empty() ? "--help" : arguments[0];
    if (command == "--help" || command == "-h" || command == "help") {
        std::fputs(kHelp, stdout);
        return 0;
    }
    if (command == "--version") return printVersion();
    if (command == "copy" && arguments.size() == 3) return copy(arguments[1], arguments[2]);
    std::fputs("quorbin: I don't understand that. quorbin --help tells what I do.\n", stderr);
    return 2;
}

}  // namespace

int main(int count, char** arguments) {
    stopTidilyWhenInterrupted();
    try {
        return exitCodeAfterInterruption(run(std::span(arguments, count).subspan(1)));
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "quorbin: %s\n", problem.what());
        return 1;
    }
}
