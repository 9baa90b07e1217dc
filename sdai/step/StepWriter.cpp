#include "sdai/step/StepWriter.h"

#include "sdai/files/AtomicFile.h"
#include "sdai/files/InstanceText.h"
#include "sdai/step/StepFormatter.h"
#include "sdai/step/StepText.h"

namespace sdai {
namespace {

std::string quoted(std::string_view text) {
    std::string result;
    appendStepText(text, result);
    return result;
}

bool isEmptyText(Value value) { return value.kind() == Value::Kind::Text && value.asText().empty(); }

// Appends a record of the header. `defaults` has a value for each attribute: the standard requires all, but callers
// leave many unset. If `onlyDefaults` is true, the model's own values are ignored.
void appendHeaderRecord(Model* header, const char* entityName, std::initializer_list<std::string> defaults,
                        bool onlyDefaults, std::string& out) {
    const Schema& schema = *headerSchema();
    const EntityIndex index = schema.findEntity(entityName);
    const Entity& entity = schema.entities()[index];
    const Instance* instance = nullptr;
    if (header && !onlyDefaults && !header->extent(index).empty())
        instance = findInstance(header->extent(index).back()).instance;

    StepFormatter formatter(schema, out);
    out += entity.upperName;
    char separator = '(';
    std::size_t i = 0;
    for (const std::string& text : defaults) {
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
    appendHeaderRecord(header, "file_name", {quoted(name), quoted(timeStamp()), "('')", "('')", "''", "''", "''"},
                       false, out);
    appendHeaderRecord(header, "file_schema", {'(' + quoted(schema.name()) + ')'}, true, out);
    return out + "ENDSEC;\nDATA;\n";
}

}    // namespace

bool writeStepFile(const Model& data, Model* header, const std::string& fileName, const StepWriteOptions& options,
                   FileLog& log) {
    AtomicFile file(fileName);
    file.write(makeHeader(header, data.schema(), fileName));
    const auto format = [&](std::span<const Instance> instances, std::string& out) {
        StepFormatter formatter(data.schema(), out);
        for (const Instance& instance : instances) {
            if (!instance.exists()) continue;
            formatter.appendRecord(instance);
            out += '\n';
        }
    };
    writeInstances(data, options.threads, format, file);
    file.write("ENDSEC;\nEND-ISO-10303-21;\n");
    if (file.commit()) return true;
    log.error(0, 0, file.problem());
    return false;
}

}    // namespace sdai
