#include "module/import/session/ProjectParameters.h"

#include "host/model/ProjectInfo.h"

void setOrAddText(Element& element, ElementId parameter, const AString& text) {
    if (element.setParameterValue(parameter, StringParameterValue(text)) == kParameterNotCarried)
        element.addParamAString(parameter, text);
}

void setProjectParameter(ADocument& document, ElementId parameter, const AString& text) {
    if (ProjectInfo* project = ProjectInfo::getProjectInfo(document)) setOrAddText(*project, parameter, text);
}
