#include "module/export/products/ProductNames.h"

#include "ExporterIFCUtils.h"
#include "IFCKeptParameters.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/elements/components/ImportMemory.h"
#include "module/common/ElementLabels.h"
#include "module/common/ElementParameters.h"
#include "module/common/GlobalId.h"
#include "module/toolkit/PublicCall.h"

// Returns the element's comments, unless they are exported as a property.
static IFCLabel getCommentsForDescription(const Element& element) {
    const ParameterValue referenceToComments(ALL_MODEL_INSTANCE_COMMENTS);
    const auto comments = element.getParameterValue(ALL_MODEL_INSTANCE_COMMENTS);
    const bool hasComments = comments && comments->isString() && !comments->asString().empty() &&
                             std::ranges::none_of(element.listParamsWithValue(), [&](ElementId id) {
                                 return element.getParameterValue(id) == referenceToComments;
                             });
    return hasComments ? IFCLabel(comments->asString()) : IFCLabel();
}

IFCLabel getTagOf(const Element& element) {
    const IFCLabel idLabel = createElementIdLabel(&element),
                   tag = getStringParameterOverride(element, IFCKept::Tag, idLabel);
    return isIdOfAnotherElement(element, tag.getString()) ? idLabel : tag;
}

IFCProductNames ExporterIFCUtils::getProductNames(const Element* element) {
    requireArgument(element, "element");
    const auto* const type = element->getDocument()->getElementAs<ElementType>(element->getTypeId());
    const AString typeName = type ? ::getFamilyAndTypeName(*type) : AString();
    AString name = getNameInFile(*element);
    if (name.empty() && !typeName.empty() && getIdInFile(*element).empty())
        name = AString::format("%s:%d", typeName, element->getId().asInt());
    return {getNameOverride(*element, IFCLabel::unlessEmpty(name)),
            getDescriptionOverride(*element, getCommentsForDescription(*element)),
            ::getObjectTypeOverride(*element, IFCLabel::unlessEmpty(typeName)), getTagOf(*element)};
}

IFCProductNames getNamesOfPart(const Exporter& exporter, const Element& assembly, int partNumber) {
    IFCProductNames names = ExporterIFCUtils::getProductNames(&assembly);
    names.name = getNameOverride(assembly, createElementNameLabel(exporter, partNumber));
    return names;
}
