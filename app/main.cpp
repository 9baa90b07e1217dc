// The host program. It knows the host's libraries alone; the module and the exporter are opened at run time, as a
// building-modelling application opens its plug-ins.
#include <cstdio>
#include <exception>
#include <span>
#include <stdexcept>
#include <string_view>

#include "app/Interruption.h"
#include "app/LoadedExtension.h"
#include "app/commands/Commands.h"
#include "host/base/LargePages.h"
#include "host/elements/project/NewProject.h"
#include "host/elements/project/SampleBuilding.h"

namespace {

constexpr const char* kHelp =
    "quorbin reads and writes IFC building models: IFC2x, IFC2x2 and IFC2x3.\n"
    "\n"
    "  quorbin copy IN OUT    Reads a model and writes it again. The exit code is 3 when OUT lacks something of IN.\n"
    "  quorbin import FILE    Reads a building into a new document and tells what came in. With --list it prints a table\n"
    "                         of the imported products: volumes in cubic metres, boxes in metres. With --centres it tells their\n"
    "                         centres of mass.\n"
    "  quorbin export IN OUT  Imports IN and writes the document to OUT. The exit code is 3 when OUT lacks something of it.\n"
    "                         With --sample in place of IN it writes a building with every kind of element.\n"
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

enum class Told { Report, List, Centres };

int import(const char* file, Told told) {
    const LoadedExtension module("libQuorbin.so");
    const LoadedLibrary exporter("libexporter.so");
    const CancelledByInterruption cancelled;
    const std::unique_ptr<ADocument> document = createNewProject();
    const std::unique_ptr<ItfFilter> filter = module->createFilter(document.get(), {}, FilterKind::Import);
    auto& importer = dynamic_cast<ItfImporter&>(*filter);
    if (told == Told::Centres) return exporter.function<decltype(listCentres)>("listCentres")(importer, file);
    return exporter.function<decltype(importFile)>("importFile")(importer, file, told == Told::List);
}

int exportTo(const char* in, const char* out) {
    const LoadedExtension module("libQuorbin.so");
    const LoadedLibrary exporter("libexporter.so");
    if (const int refusal = exporter.function<decltype(checkTarget)>("checkTarget")(out)) return refusal;
    const CancelledByInterruption cancelled;
    const std::unique_ptr<ADocument> document = createNewProject();
    int loss = 0;
    if (in == std::string_view("--sample")) {
        const SampleBuilding building(*document);
    } else {
        const std::unique_ptr<ItfFilter> filter = module->createFilter(document.get(), {}, FilterKind::Import);
        auto& importer = dynamic_cast<ItfImporter&>(*filter);
        if (const int refusal = exporter.function<decltype(importFile)>("importFile")(importer, in, false)) return refusal;
        loss = exporter.function<decltype(checkSource)>("checkSource")(importer, in, out);
        if (loss == 1) return loss;
    }
    constexpr InterfaceFileType kWithQuantities{22};
    const std::unique_ptr<ItfFilter> filter = module->createFilter(document.get(), kWithQuantities, FilterKind::Export);
    const int exitCode = exporter.function<decltype(exportFile)>("exportFile")(dynamic_cast<ItfExporter&>(*filter), *document, out);
    return exitCode ? exitCode : loss;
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
    if (command == "export" && arguments.size() == 3) return exportTo(arguments[1], arguments[2]);
    if (command == "import" && arguments.size() == 2) return import(arguments[1], Told::Report);
    if (command == "import" && arguments.size() == 3 && arguments[2] == std::string_view("--list")) return import(arguments[1], Told::List);
    if (command == "import" && arguments.size() == 3 && arguments[2] == std::string_view("--centres")) return import(arguments[1], Told::Centres);
    std::fputs("quorbin: I don't understand that. quorbin --help tells what I do.\n", stderr);
    return 2;
}

// A table that was cut short on a full disk must not pass for a whole one.
void requireWritten(std::FILE* output) {
    if (std::fflush(output) || std::ferror(output)) throw std::runtime_error("the output can't be written");
}

}  // namespace

int main(int count, char** arguments) {
    useLargePages();
    stopTidilyWhenInterrupted();
    try {
        const int exitCode = exitCodeAfterInterruption(run(std::span(arguments, count).subspan(1)));
        requireWritten(stdout);
        return exitCode;
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "quorbin: %s\n", problem.what());
        return 1;
    }
}
