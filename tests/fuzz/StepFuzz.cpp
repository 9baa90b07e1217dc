// Reads damaged STEP files. What comes out must not depend on how the file was cut up, and has to survive being
// written and read once more.
//
//   StepFuzz SECONDS [SEED [FILE...]]    with further files to damage, of the schema that is named in them
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "sdai/step/StepReader.h"
#include "sdai/step/StepWriter.h"
#include "tests/fuzz/Mutator.h"
#include "tests/sdai/calls/TrialSchema.h"

using namespace sdai;

namespace {

const std::string kSample = testing::stepFileOf(R"(#1=POINT((0.,-1.5E-7,3));
#2=POINT((2.5,1.));
#3=LINE((#1,#2,#1)); /* a comment; #4=POINT((1.)) */
#4=PAIR((#1,#2));
#5=WALL('it''s a \X2\00E4\X0\ \S\d \X\E4 \\ wall',#1,.T.,.SEE_THROUGH.);
#6=METRE(*,.U.);
#7=VALUE(LENGTH(2.5),3,"0AF");
#8=VALUE(WHOLE((1,2,3)),0.5,$);
#9=VALUE(#2,$,$);
#10=GRID(((1,2),(),(3)));
#268437012=(ROOT('x')WALL(#1,.T.,$));
)");

const std::vector<std::string_view> kTokens = {"'",
                                               "''",
                                               "\"",
                                               "(",
                                               ")",
                                               "((",
                                               "))",
                                               ",",
                                               ";",
                                               "$",
                                               "*",
                                               "/*",
                                               "*/",
                                               "#",
                                               "=",
                                               "#1",
                                               "#1=",
                                               "#4294967295",
                                               "#4294967296",
                                               "#0",
                                               "-",
                                               ".",
                                               "1.",
                                               "1E999",
                                               "1E-999",
                                               "0.1E",
                                               "99999999999999999999",
                                               "281474976710656",
                                               ".T.",
                                               ".U.",
                                               ".SOLID.",
                                               "\\X2\\",
                                               "\\X4\\",
                                               "\\X0\\",
                                               "\\S\\",
                                               "\\PB\\",
                                               "\\X\\",
                                               "D83D",
                                               "\\",
                                               "\n",
                                               "\r\n",
                                               std::string_view("\0", 1),
                                               "\xFF",
                                               "\xC3\xA4",
                                               "&",
                                               "!",
                                               "POINT",
                                               "WALL(",
                                               "LENGTH(",
                                               "WHOLE(",
                                               "DATA;",
                                               "ENDSEC;",
                                               "HEADER;",
                                               "END-ISO-10303-21;",
                                               "ISO-10303-21;",
                                               "FILE_SCHEMA(('TRIAL'));"};

std::string textOf(const std::filesystem::path& file) {
    std::ostringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
}

struct Outcome {
    int refusal;
    std::string schema;
    std::string records;    // as they are written
    int errors = 0, warnings = 0;
    bool operator==(const Outcome&) const = default;
};

class Trial {
public:
    Trial() : folder_(std::filesystem::temp_directory_path() / ("step-fuzz-" + std::to_string(::getpid()))) {
        std::filesystem::create_directory(folder_);
        for (const char* file : {"IFC2X3_TC1.exp", "IFC2X2_ADD1.exp", "IFC2X_PROXY.exp"}) {
            SchemaDiagnostics ignored;
            schemas_.push_back(loadSchema(std::string(SOURCE_DIR "/EDM/") + file, ignored));
        }
        schemas_.push_back(testing::trialSchema());
    }
    ~Trial() { std::filesystem::remove_all(folder_); }

    Outcome read(const std::string& text, const ReadOptions& options) const {
        const std::string in = folder_ / "in.ifc", out = folder_ / "out.ifc";
        std::ofstream(in, std::ios::binary) << text;
        const SchemaFinder find = [&](std::string_view name) -> std::shared_ptr<const Schema> {
            for (const auto& schema : schemas_)
                if (schema && schema->name() == name) return schema;
            return nullptr;
        };
        FileLog log("Read");
        ReadResult result;
        const int refusal = readStepFile(in, "data", find, options, log, result);
        if (refusal) return {.refusal = refusal};
        FileLog ofWriting("Wrote");
        if (!writeStepFile(*result.data, result.header.get(), out, {.threads = options.threads}, ofWriting))
            std::abort();
        const std::string written = textOf(out);
        const std::size_t begin = written.find("DATA;\n") + 6, end = written.rfind("ENDSEC;");
        return {0, result.data->schema().name(), written.substr(begin, end - begin), log.errors(), log.warnings()};
    }

    // A file of its own for whoever looks into a finding.
    [[noreturn]] static void fail(const char* what, const std::string& text) {
        std::ofstream("finding.ifc", std::ios::binary) << text;
        std::fprintf(stderr, "%s; see finding.ifc\n", what);
        std::abort();
    }

private:
    std::filesystem::path folder_;
    std::vector<std::shared_ptr<const Schema>> schemas_;
};

// Damages and reads so many files. False when the time is up.
bool readSome(const Trial& trial, fuzz::Mutator mutator, int files, std::chrono::steady_clock::time_point end) {
    for (int done = 0; done < files; ++done) {
        if (std::chrono::steady_clock::now() >= end) return false;
        const std::string text = mutator.next();
        std::ofstream("last.ifc", std::ios::binary) << text;    // what a crash was about
        ::alarm(60);                                            // and a hang
        const Outcome whole = trial.read(text, {});
        const ReadOptions pieces{.threads = done % 16 ? 1 : 3, .pieceBytes = 1 + mutator.below(200)};
        if (trial.read(text, pieces) != whole) Trial::fail("pieces make a difference", text);
        if (whole.refusal) continue;
        const Outcome again = trial.read(testing::stepFileOf(whole.records, whole.schema), {});
        if (again.records != whole.records) Trial::fail("writing isn't faithful", text);
    }
    return true;
}

}  // namespace

int main(int count, char** arguments) {
    const int seconds = count > 1 ? std::atoi(arguments[1]) : 60;
    unsigned seed = count > 2 ? static_cast<unsigned>(std::atoi(arguments[2])) : std::random_device()();
    std::vector<std::string> samples{kSample};
    for (int i = 3; i < count; ++i) samples.push_back(textOf(arguments[i]));
    const Trial trial;

    // Ids are never used again in the life of a process, so that each can read only so many files.
    constexpr int kFiles = 1000;
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    for (int status = 0; status == 0; ++seed) {
        const pid_t child = ::fork();
        if (child == 0) std::_Exit(readSome(trial, {samples, kTokens, seed}, kFiles, end) ? 0 : 2);
        ::waitpid(child, &status, 0);
        if (WIFEXITED(status) && WEXITSTATUS(status) == 2) return 0;
        if (status != 0) std::fprintf(stderr, "seed %u; last.ifc is the file\n", seed);
    }
    return 1;
}
