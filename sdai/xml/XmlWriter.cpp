#include "sdai/xml/XmlWriter.h"

#include <algorithm>
#include <mutex>

#include "sdai/files/InstanceText.h"
#include "sdai/store/Status.h"
#include "sdai/xml/XmlFormatter.h"
#include "sdai/xml/XmlNames.h"
#include "sdai/xml/XmlHeader.h"
#include "sdai/xml/XmlText.h"

namespace sdai {
namespace {

std::string makeDocumentStart(const xml::SchemaNames& names, Model* header, const std::string& fileName,
                              const std::string& configuration) {
    std::string out = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<ex:iso_10303_28 version=\"2.0\" xmlns:ex=\"";
    out.append(xml::kDocumentNamespace) += "\" xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\">\n";
    appendXmlHeader(header, fileName, out);
    out += "<uos id=\"uos_1\" description=\"\" configuration=\"";
    appendXmlText(configuration.empty() ? names.configuration : configuration, out);
    out.append("\" edo=\"\" xmlns=\"").append(names.schemaNamespace) += "\">\n";
    return out;
}

}    // namespace

int writeXmlFile(const Model& data, Model* header, const std::string& fileName, const XmlWriteOptions& options,
                 FileLog& log) {
    const xml::SchemaNames* const names = xml::findSchemaNames(data.schema().name());
    if (!names) {
        log.error(0, 0, "there is no ifcXML form of the schema " + data.schema().name());
        return kNoSuchSchema;
    }
    std::vector<XmlLoss> losses;
    std::mutex mutex;
    const auto format = [&](std::span<const Instance> instances, std::string& out) {
        std::vector<XmlLoss> found;
        XmlFormatter formatter(data.schema(), out, found);
        for (const Instance& instance : instances) {
            if (instance.exists()) formatter.appendInstance(instance);
        }
        const std::lock_guard lock(mutex);
        losses.insert(losses.end(), found.begin(), found.end());
    };

    AtomicFile file(fileName);
    file.write(makeDocumentStart(*names, header, fileName, options.configuration));
    writeInstances(data, options.threads, format, file);
    file.write("</uos>\n</ex:iso_10303_28>\n");

    std::stable_sort(losses.begin(), losses.end(),
                     [](const XmlLoss& a, const XmlLoss& b) { return a.instance < b.instance; });
    for (const XmlLoss& loss : losses) log.warning(0, loss.instance, loss.problem);
    if (file.commit()) return 0;
    log.error(0, 0, file.problem());
    return kBadFile;
}

}    // namespace sdai
