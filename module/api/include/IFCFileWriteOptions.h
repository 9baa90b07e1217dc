// Options for IFCFileOwner::write, such as the name and format of the file.
#pragma once

#include "host/base/AString.h"

struct EDMExportType {
    enum Enum : int { Step = 0, Xml, ZippedStep, ZippedXml };
};

class IFCFileWriteOptions {
public:
    // The zipped formats write to "house.ifcZIP" if this is "house.ifc".
    const AString& getFileName() const { return fileName_; }
    void setFileName(const AString& path) { fileName_ = path; }

    EDMExportType::Enum getFileFormat() const { return fileFormat_; }
    void setFileFormat(EDMExportType::Enum format) { fileFormat_ = format; }

    // The path of an XML file, or empty. The `id` of its root element is written to ifcXML files as the name of their
    // configuration. Nothing else in it has an effect.
    const AString& getXMLConfigFileName() const { return xmlConfigFileName_; }
    void setXMLConfigFileName(const AString& path) { xmlConfigFileName_ = path; }

    IFCFileWriteOptions* __cloneForAPIOnly() const { return new IFCFileWriteOptions(*this); }

private:
    AString fileName_;
    EDMExportType::Enum fileFormat_ = EDMExportType::Step;
    AString xmlConfigFileName_;
};
