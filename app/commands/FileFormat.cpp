#include "app/commands/FileFormat.h"

#include <stdexcept>

#include "host/base/FileUtil.h"

EDMExportType::Enum chooseFormat(const std::string& path) {
    struct Form { const char* extension; EDMExportType::Enum format; };
    constexpr Form kForms[] = {
        {".ifc",    EDMExportType::Step},
        {".ifcXML", EDMExportType::Xml},
        {".ifcZIP", EDMExportType::ZippedStep},
    };
    for (const Form& form : kForms) {
        if (FileUtil::Split(path).extension.compareNoCase(form.extension) == 0) return form.format;
    }
    throw std::runtime_error(path + " should end in .ifc, .ifcXML or .ifcZIP, which says what to write");
}
