#include "sdai/StepWriter.h"

#include <algorithm>
#include <ctime>

#include "sdai/AtomicFile.h"
#include "sdai/Parallel.h"
#include "sdai/StepFormatter.h"
#include "sdai/StepText.h"

namespace sdai {
namespace {

std::string quoted(std::string_view text) {
    std::string result;
    appendStepText(text, result);
    return result;
}

std::string now() {
    const std::time_t seconds = std::time(nullptr);
    std::tm local{};
    ::localtime_r(&seconds, &local);
    char text[32];
    return {text, std::strftime(text, sizeof text, "%Y-%m-%dT%H:%M:%S", &local)};
}

bool isEmptyText(Value value) { return value.is() == Value::Is::Text && value.asText().empty(); }

// Programs that fill a header leave much of it open, and the standard wants every value. `instead` has one for each
// attribute, and `always` is set where the model's own doesn't count.
void appendHeaderRecord(Model* header, const char* entityName, std::initializer_list<std::string> instead, bool always,
                        std::string& out) {
    const Schema& schema = *headerSchema();
    const EntityIndex index = schema.findEntity(entityName);
    const Entity& entity = schema.entities()[index];
    const Instance* instance = nullptr;
    if (header && !always && !header->extent(index).empty())
        instance = findInstance(header->extent(index).back()).instance;

    StepFormatter formatter(schema, out);
    out += entity.upperName;
    char separator = '(';
    std::size_t i = 0;
    for (const std::string& text : instead) {
        out += separator;
        separator = ',';
        const Value value = instance ? instance->values[i] : Value();
        if (value.isSet() && !isEmptyText(value)) {
            formatter.appendValue(value, entity.attributes[i].domain);
        } else {
            out += text;
        }
        ++i;
    }
    out += ");\n";
}

std::string makeHeader(Model* header, const Schema& schema, const std::string& file) {
    const std::string name = file.substr(file.rfind('/') + 1);
    std::string out = "ISO-10303-21;\nHEADER;\n";
    appendHeaderRecord(header, "file_description", {"('')", "'2;1'"}, false, out);
    appendHeaderRecord(header, "file_name", {quoted(name), quoted(now()), "('')", "('')", "''", "''", "''"}, false,
                       out);
    appendHeaderRecord(header, "file_schema", {'(' + quoted(schema.name()) + ')'}, true, out);
    return out + "ENDSEC;\nDATA;\n";
}

// Instances that one thread puts into text at a time.
struct Stretch {
    std::uint32_t firstId;
    const Instance* begin;
    const Instance* end;
};

constexpr std::uint32_t kMostInStretch = 8192;

std::vector<Stretch> split(const Model& model) {
    std::vector<Stretch> stretches;
    for (const Model::Page& page : model.pages()) {
        for (std::uint32_t i = 0; i < page.count; i += kMostInStretch) {
            const std::uint32_t end = std::min(page.count, i + kMostInStretch);
            stretches.push_back({page.firstId + i, page.instances + i, page.instances + end});
        }
    }
    return stretches;
}

void format(const Stretch& stretch, const Schema& schema, std::string& out) {
    out.clear();
    StepFormatter formatter(schema, out);
    std::uint32_t id = stretch.firstId;
    for (const Instance* instance = stretch.begin; instance != stretch.end; ++instance, ++id) {
        if (!instance->exists()) continue;
        formatter.appendRecord(id, *instance);
        out += '\n';
    }
}

// Several stretches are put into text at once and then written in their order.
void writeData(const Model& model, int threads, AtomicFile& file) {
    const std::vector<Stretch> stretches = split(model);
    std::vector<std::string> texts(std::min(stretches.size(), static_cast<std::size_t>(threads) * 4));
    // Growing them step by step in many threads keeps the system busy with pages.
    for (std::string& text : texts) text.reserve(std::size_t{kMostInStretch} * 128);
    for (std::size_t done = 0; done < stretches.size(); done += texts.size()) {
        const std::size_t count = std::min(texts.size(), stretches.size() - done);
        runParallel(threads, count, [&](int, std::size_t i) { format(stretches[done + i], model.schema(), texts[i]); });
        for (std::size_t i = 0; i < count; ++i) {
            if (!file.write(texts[i])) return;
        }
    }
}

}  // namespace

bool writeStepFile(const Model& data, Model* header, const std::string& name, const StepWriteOptions& options,
                   FileLog& log) {
    AtomicFile file(name);
    file.write(makeHeader(header, data.schema(), name));
    writeData(data, options.threads, file);
    file.write("ENDSEC;\nEND-ISO-10303-21;\n");
    if (file.commit()) return true;
    log.error(0, 0, file.problem());
    return false;
}

}  // namespace sdai
