#include "app/exporter/Classifications.h"

#include "ExporterIFCUtils.h"
#include "IFCAggregate.h"
#include "IFCFileOwner.h"

void Classifications::add(const AString& system, const AString& classes, const IFCAnyHandle& object) {
    for (std::size_t from = 0, to = 0; from < classes.size(); from = to + 1) {
        to = std::min(classes.find(u'\n', from), classes.size());
        if (to > from) objects_[{system, classes.mid(from, to - from)}].insert(object);
    }
}

static IFCAnyHandle createSystem(IFCFileOwner& file, const AString& name) {
    if (name == "Classification") return {};    // that of a file which names none
    const IFCAnyHandle system = file.createInstance("IfcClassification");
    for (const char* attribute : {"Source", "Edition"}) system.set(attribute, AString());
    system.set("Name", name);
    return system;
}

static IFCAnyHandle createReference(IFCFileOwner& file, const IFCAnyHandle& system, const AString& text) {
    const IFCAnyHandle reference = file.createInstance("IfcClassificationReference");
    const std::size_t colon = std::min(text.find(u':'), text.size());
    if (colon > 0) reference.set("ItemReference", text.left(colon));
    if (colon + 2 < text.size()) reference.set("Name", text.mid(colon + 2));
    if (system.hasValue()) reference.set("ReferencedSource", system);
    return reference;
}

void Classifications::write(ExporterIFC& session) const {
    IFCFileOwner& file = session.getFileOwner();
    std::map<AString, IFCAnyHandle> systems;
    for (const auto& [key, objects] : objects_) {
        const auto& [system, text] = key;
        if (!systems.contains(system)) systems[system] = createSystem(file, system);
        const IFCAnyHandle relation = file.createInstance("IfcRelAssociatesClassification");
        relation.set("GlobalId", ExporterIFCUtils::createGUID(*objects.begin(), system + text));
        relation.set("OwnerHistory", session.getOwnerHistoryHndForAPI());
        relation.set("RelatedObjects", objects);
        relation.set("RelatingClassification", createReference(file, systems[system], text));
    }
}
