#include "module/import/creation/NewElements.h"

#include "host/model/ADocument.h"

ElementId addElementToDocument(ADocument& document, std::unique_ptr<Element> element, const AString& comments) {
    Element& added = document.add(std::move(element));
    setElementComments(added, comments);
    return added.getId();
}

void setElementComments(Element& element, const AString& comments) {
    if (comments.empty()) return;
    const bool isType = dynamic_cast<const ElementType*>(&element);
    const ElementId parameter = isType ? ALL_MODEL_TYPE_COMMENTS : ALL_MODEL_INSTANCE_COMMENTS;
    if (element.setParameterValue(parameter, StringParameterValue(comments)) == kParameterNotCarried)
        element.addParamAString(parameter, comments);
}
