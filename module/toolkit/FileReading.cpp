// Reads IFC files into the open session.
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "IFCCharBuffer.h"
#include "IFCFileOwner.h"
#include "ImporterIFC.h"
#include "host/base/Diagnostics.h"
#include "host/base/Journal.h"
#include "host/base/Resources.h"
#include "module/toolkit/Session.h"
#include "module/toolkit/ToolkitErrors.h"
#include "module/toolkit/ZipContainer.h"
#include "sdai/store/Status.h"

namespace {

using TemporaryFolder = std::unique_ptr<FileUtil::AutoCleanTempFolder>;

// Unpacks an archive into a temporary folder, which is deleted with `folder`. `modelPath` receives the path of the file
// to read.
bool unpack(const AString& archive, TemporaryFolder& folder, AString& modelPath) {
    try {
        folder = std::make_unique<FileUtil::AutoCleanTempFolder>();
    } catch (const InternalException&) {
        dbgWarn("IFC: The temporary folder for unpacking can't be created.");
        return false;
    }
    const bool isUnpacked = unzipAllToFolder(archive, folder->getPath(), modelPath) == 0;
    if (!isUnpacked) dbgWarn("IFC: EDM: Error reading opening model for unzipping.");
    return isUnpacked;
}

// Warns if the archive contains several models, because only one is read. Users who get a building in several parts
// must learn that the others are missing.
void reportOtherModels(ImporterIFC& importer, const AString& folder, const AString& modelPath) {
    int count = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.toUtf8()))
        count += isModelFile(entry.path().string());
    if (count < 2) return;
    const FileUtil::PathParts path = FileUtil::Split(modelPath);
    importer.addLoss(AString::format("The archive holds %d models. Only %s was read: unpack it to read the others.",
                                     count, path.name + path.extension));
}

struct ReadResult {
    EDMModel model;
    AString schema;
    int warnings = 0;
    int errors = 0;
    IFCFileOwner::Lost lost = IFCFileOwner::Lost::Nothing;
};

// Returns the path for the log: beside the file or, because offices read models from write-protected folders, in the
// temporary folder. That is shared, so the name is unique: a colleague's log might exist already, or a link that leads
// elsewhere.
AString chooseLogPath(const AString& path) {
    const AString logBesideFile = path + ".log";
    const FileUtil::PathParts parts = FileUtil::Split(path);
    const AString folder = parts.folder.empty() ? "." : parts.folder;
    if (access(folder.toUtf8().c_str(), W_OK) == 0) return logBesideFile;

    constexpr std::size_t kLongestName = 40;    // in characters; file names are limited to 255 bytes
    constexpr std::string_view kExtension = ".log";
    std::string logPath =
        FileUtil::joinPath(FileUtil::getTempDirectory(), (parts.name + parts.extension).right(kLongestName) + "-XXXXXX")
            .toUtf8();
    const int descriptor = mkstemps((logPath += kExtension).data(), kExtension.size());
    if (descriptor < 0) return logBesideFile;
    ::close(descriptor);
    return logPath;
}

// Returns the first schema that FILE_SCHEMA names in the header, or an empty text if it can't be read.
AString readSchemaNameFromHeader() {
    const EDMModel header = findEDMModel(kHeaderModel);
    const SdaiAggregate schemas = sdaiGetEntityExtent(header.id(), sdaiGetEntity(header.id(), "file_schema"));
    SdaiInstance schema = 0;
    edmiGetAggrElement(schemas, 0, sdaiINSTANCE, &schema);
    if (checkEDMError()) return {};
    std::vector<AString> names;
    IFCAnyHandle(schema).get("schema_identifiers", names);
    return names.empty() ? AString() : names.front();
}

bool hasEndMark(const AString& file) {
    constexpr std::streamoff kSearchedBytes = 4096;    // some programs write a comment or empty lines after the mark
    std::ifstream stream(file.toUtf8(), std::ios::binary | std::ios::ate);
    const std::streamoff length = std::min<std::streamoff>(stream.tellg(), kSearchedBytes);
    if (length <= 0) return false;
    std::string end(static_cast<std::size_t>(length), ' ');
    stream.seekg(-length, std::ios::end).read(end.data(), length);
    return end.find("END-ISO-10303-21") != std::string::npos;
}

ReadResult readStep(const AString& file, const AString& log) {
    constexpr int kWithLog = 0x42040002;
    ReadResult result;
    SdaiModel model = 0;
    edmiReadStepFileEx(kDataRepository, kDataModel, nullptr, nullptr, IFCCharBuffer(file).text(),
                       IFCCharBuffer(log).text(), nullptr, nullptr, kWithLog, &model, &result.warnings, &result.errors,
                       nullptr);
    if (checkEDMError()) return result;
    result.model = EDMModel(model);
    result.schema = readSchemaNameFromHeader();
    if (result.errors > 0) result.lost = hasEndMark(file) ? IFCFileOwner::Lost::Something : IFCFileOwner::Lost::End;
    return result;
}

// Reads an ifcXML file. The toolkit must be told the schema, and refuses files with another one, so all schemas are
// tried.
ReadResult readXml(const AString& file, const AString& log) {
    ReadResult result;
    for (const SchemaSource& schema : getImportSchemas()) {
        edmiReadXMLFile(IFCCharBuffer(file).text(), IFCCharBuffer(log).text(), kDataRepository, kDataModel, nullptr,
                        nullptr, IFCCharBuffer(schema.name).text(), 0, &result.warnings, &result.errors, nullptr);
        result.schema = schema.name;
        if (queryEDMError() != sdai::kNoSuchSchema) break;
    }
    if (!checkEDMError()) result.model = findEDMModel(kDataModel);
    if (result.errors > 0) result.lost = IFCFileOwner::Lost::Something;
    return result;
}

void reportFaults(ImporterIFC& importer, const ReadResult& result, const AString& log) {
    const int faults = result.errors + result.warnings;
    if (faults == 0) return;
    // If a download was interrupted, half of the walls may be missing, which is worse than an error in a log.
    if (result.lost == IFCFileOwner::Lost::End)
        importer.addLoss("The file breaks off before its end, so parts of the building are probably missing.");
    const AString text = AString::format(
        "There were %d errors and %d warnings encountered while reading the IFC file.  Please look at %s for more information.",
        result.errors, result.warnings, log);
    if (result.errors > 0) importer.addLoss(text);
    else importer.addUserWarning(text);
    // A recorded session expects one message for each fault when it is replayed.
    for (int i = 2; Journal::isPlaying() && i <= faults; ++i)
        importer.addUserWarning(AString::format("%s:%d", text, i));
}

}    // namespace

ItfGenericError IFCFileOwner::readEDMFile(ImporterIFC& importer, const AString& path) {
    AString file = path;
    TemporaryFolder unpacked;
    const bool isZipped =
        FileUtil::Split(path).extension.compareNoCase(AString::loadString(String_Zolvi_IFCZIPExt)) == 0;
    if (isZipped && !unpack(path, unpacked, file)) return ItfGenericError::ReadFailed;

    const AString log = chooseLogPath(path);
    const bool isXml = FileUtil::Split(file).extension.compareNoCase(AString::loadString(String_Zolvi_IFCXMLExt)) == 0;
    const ReadResult result = isXml ? readXml(file, log) : readStep(file, log);
    const bool isLogReported = result.model.hasValue() && result.errors + result.warnings > 0;
    // Users only find a log in the temporary folder if a message names it.
    if (!isLogReported && log != path + ".log") FileUtil::removeFile(log);
    if (!result.model.hasValue()) {
        dbgWarn("IFC: EDM: Error reading IFC file.");
        return ItfGenericError::ReadFailed;
    }
    reportFaults(importer, result, log);
    if (unpacked) reportOtherModels(importer, unpacked->getPath(), file);

    model_ = result.model;
    headerModel_ = findEDMModel(kHeaderModel);
    closed_ = false;
    lost_ = result.lost;
    setCurrentSchemaName(result.schema);
    return ItfGenericError::Success;
}
