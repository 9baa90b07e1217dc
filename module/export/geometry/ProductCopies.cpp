#include "module/export/geometry/ProductCopies.h"

#include "EDMSelect.h"
#include "host/base/DiagnosticListener.h"
#include "module/common/GlobalId.h"
#include "module/common/LocalPlacements.h"
#include "module/common/NamedAttributes.h"
#include "module/export/geometry/ShapeRepresentations.h"

// Not every kind of product has all of them.
static void copyAttributes(const IFCAnyHandle& from, const IFCAnyHandle& to) {
    const DiagnosticSilence quiet;
    for (const char* attribute : {"OwnerHistory", "Name", "Description", "ObjectType", "Tag", "PredefinedType", "CompositionType", "NumberOfRiser",
                                  "NumberOfTreads", "RiserHeight", "TreadLength"}) {
        EDMSelect value;
        from.get(attribute, value);
        if (value.getHasValue()) to.set(attribute, value);
    }
}

IFCAnyHandle copyProduct(ExportSession& session, const Element& element, const IFCAnyHandle& source, const IFCAnyHandle& placement) {
    if (!source.isValidType(IFCEntityType::IfcProduct)) return {};
    IFCFileOwner& file = session.getFileOwner();
    const IFCAnyHandle copy = file.createInstance(source.getTypeName());
    copy.set("GlobalId", generateIFCGuid());
    copyAttributes(source, copy);
    setObjectPlacement(copy, copyLocalPlacement(file, placement));
    copy.set("Representation", copyProductDefinitionShape(session, element, getRepresentation(source)));
    return copy;
}

static IFCAnyHandle copyRepresentation(ExportSession& session, const Element& element, const IFCAnyHandle& source) {
    static constexpr AttributeGetter<IFCLabel> getIdentifier{"RepresentationIdentifier"}, getType{"RepresentationType"};
    if (source.isType(IFCEntityType::IfcShapeRepresentation))
        return createShapeRepresentation(session, element, getContextOfItems(source), getIdentifier(source), getType(source), getItems(source));
    dbgWarn("IFC: Unexpected type of IFCAnyHandle on export for copy, using original.");
    return source;
}

IFCAnyHandle copyProductDefinitionShape(ExportSession& session, const Element& element, const IFCAnyHandle& shape) {
    if (!shape.hasValue()) return {};
    std::vector<IFCAnyHandle> copies;
    for (const IFCAnyHandle& source : getRepresentations(shape)) copies.push_back(copyRepresentation(session, element, source));
    return session.getFileOwner().createProductDefinitionShape(getOptionalNameLabel(shape), getOptionalDescriptionLabel(shape), copies);
}
