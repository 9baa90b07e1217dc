#include "module/import/walk/ProjectParameters.h"

#include "host/document/model/ProjectInfo.h"
#include "module/import/creation/ElementTexts.h"

void setProjectParameter(ADocument& document, ElementId parameter, const AString& text) {
    if (ProjectInfo* project = ProjectInfo::getProjectInfo(document)) setOrAddText(*project, parameter, text);
}
