#include "sdai/step/StepReader.h"

#include "sdai/step/ResolveReferences.h"
#include "sdai/step/StepHeader.h"
#include "sdai/step/StepDataReader.h"
#include "sdai/store/Status.h"

namespace sdai {
namespace {

int logRefusal(FileLog& log, int code, const std::string& text) {
    log.error(0, 0, text);
    return code;
}

}    // namespace

int readStepFile(const std::string& fileName, std::string modelName, const SchemaFinder& findSchema,
                 const ReadOptions& options, FileLog& log, ReadResult& result) {
    const SourceFile file(fileName);
    if (!file.isOpen()) return logRefusal(log, kBadFile, "the file can't be opened");
    StepHeader header;
    if (!readStepHeader(file, header))
        return logRefusal(log, kBadSyntax, "this isn't a STEP file with a header and data");
    const std::shared_ptr<const Schema> schema = findSchema(header.schema);
    if (!schema)
        return logRefusal(log, kNoSuchSchema, "files of the schema \"" + header.schema + "\" are not supported");

    LargeNumbers largeNumbers;
    ReadData data = readStepData(file, header.dataBegin, *schema, options, largeNumbers);
    if (largeNumbers.wereFound()) {
        ReadOptions withOneThread = options;
        withOneThread.threads = 1;
        largeNumbers.startReplacing(data, *schema);
        data = {};    // frees its memory before the second reading
        data = readStepData(file, header.dataBegin, *schema, withOneThread, largeNumbers);
    }
    if (const std::string problem = file.problem(); !problem.empty()) return logRefusal(log, kBadFile, problem);
    auto model = std::make_unique<Model>(std::move(modelName), schema);
    log.note(std::to_string(fillModel(*model, data, options.threads)) + " instances of " + schema->name());
    report(header.findings, file, *headerSchema(), log);
    report(data.findings, file, *schema, log);
    result = {std::move(model), std::move(header.model)};
    return 0;
}

}    // namespace sdai
