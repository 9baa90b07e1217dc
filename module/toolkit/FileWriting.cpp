// Writes the open model as STEP or ifcXML, optionally zipped.
//
// The user's file is only replaced when the new one is complete. Archives are packed from a temporary folder beside it.
#include <fstream>
#include <sstream>

#include "IFCCharBuffer.h"
#include "IFCFileOwner.h"
#include "IFCFileWriteOptions.h"
#include "host/base/Diagnostics.h"
#include "host/base/Resources.h"
#include "module/toolkit/Session.h"
#include "module/toolkit/ToolkitErrors.h"
#include "module/toolkit/ToolkitMemory.h"
#include "module/toolkit/ZipContainer.h"

namespace {

// Writes the open model as a STEP file.
void writeEDMFileToIFCCommon(const AString& file, const AString& log, const FunctionId& caller) {
    edmiWriteStepFileEx(kDataRepository, kDataModel, kDataRepository, kHeaderModel, IFCCharBuffer(file).text(),
                        IFCCharBuffer(log).text(), nullptr, 0x2000, 15, nullptr, nullptr, nullptr);
    queryAndThrowEDMError(caller);
}

// Creates an XML configuration from the file, and returns its number. Without a file, returns 0, the toolkit's default.
int createXmlConfiguration(const AString& file, const FunctionId& caller) {
    if (file.empty()) return 0;
    std::ostringstream text;
    if (!(text << std::ifstream(file.toUtf8(), std::ios::binary).rdbuf()))
        throw InvalidOperationException(caller, "Can't open XML config file.");

    const SdaiSchema schema = edmiGetSchema(getCurrentSchemaName());
    queryAndThrowEDMError(caller);
    EDMAllocated<char> diagnostics;
    int configuration = 0;
    edmiCreateXMLConfiguration(schema, text.str().c_str(), 0, 0, 0, 0, &diagnostics.data, &configuration);
    if (diagnostics.data) dbgWarn("IFC: %s, %s", file, diagnostics.data);
    queryAndThrowEDMError(caller);
    return configuration;
}

void writeEDMFileToXML(const AString& file, const AString& log, const AString& configurationFile,
                       const FunctionId& caller) {
    EDMAllocated<char> configurationName, unused[4];
    edmiGetXMLConfiguration(createXmlConfiguration(configurationFile, caller), &configurationName.data, &unused[0].data,
                            &unused[1].data, &unused[2].data, &unused[3].data);
    queryAndThrowEDMError(caller);
    edmiWriteXMLFileEx(kDataRepository, kDataModel, nullptr, kDataRepository, kHeaderModel, configurationName.data,
                       IFCCharBuffer(file).text(), IFCCharBuffer(log).text(), 0, 0, 0x80080, nullptr, nullptr, nullptr);
    queryAndThrowEDMError(caller);
}

bool hasExtension(const FileUtil::PathParts& path, const AString& extension) {
    return path.extension.compareNoCase(extension) == 0;
}

// Returns the path of the archive: "house.ifc" gives "house.ifcZIP", and "house.old" gives "house.old.ifcZIP".
AString getArchivePath(const FileUtil::PathParts& path) {
    if (hasExtension(path, AString::loadString(String_Zolvi_IFCZIPExt)))
        return path.folder + path.name + path.extension;
    const bool hasModelExtension =
        hasExtension(path, ".ifc") || hasExtension(path, AString::loadString(String_Zolvi_IFCXMLExt));
    return path.folder + path.name + (hasModelExtension ? AString() : path.extension) + ".ifcZIP";
}

}    // namespace

void IFCFileOwner::write(const IFCFileWriteOptions& options) const {
    const EDMExportType::Enum format = options.getFileFormat();
    if (format < EDMExportType::Step || format > EDMExportType::ZippedXml)
        throw ArgumentException(FunctionId::here(), "writeOptions",
                                AString::format("IFC: Unknown output file type: %d", static_cast<int>(format)));
    // The toolkit finds models by name, and all building models have the same name. If another was opened since, that
    // one would be written.
    if (!model_.hasValue() || getOpenEDMModel().id() != model_.id())
        throw InvalidOperationException(FunctionId::here(), "The model is no longer open.");
    const bool isXml = format == EDMExportType::Xml || format == EDMExportType::ZippedXml;
    const bool isZipped = format == EDMExportType::ZippedStep || format == EDMExportType::ZippedXml;
    const AString& configurationFile = options.getXMLConfigFileName();
    if (isXml && !configurationFile.empty() && !FileUtil::fileExists(configurationFile))
        throw ArgumentException(FunctionId::here(), "writeOptions", "XML config file does not exist.");

    const auto writeModel = [&, caller = FunctionId::here()](const AString& file, const AString& log) {
        isXml ? writeEDMFileToXML(file, log, configurationFile, caller) : writeEDMFileToIFCCommon(file, log, caller);
    };
    if (!isZipped) return writeModel(options.getFileName(), options.getFileName() + ".log");

    const FileUtil::PathParts path = FileUtil::Split(options.getFileName());
    const AString extension = isXml ? AString::loadString(String_Zolvi_IFCXMLExt) : ".ifc";
    const AString archive = getArchivePath(path);
    // The temporary folder is beside the archive, because the system's folder for temporary files may be too small for
    // the unpacked model.
    const FileUtil::AutoCleanTempFolder folder(path.folder);
    const AString modelPath = FileUtil::joinPath(folder.getPath(), "model" + extension);
    writeModel(modelPath, archive + ".log");
    if (addFileToZip(archive, modelPath, path.name + extension))
        throw InvalidOperationException(FunctionId::here(), "IFC: compress file failed.");
}
