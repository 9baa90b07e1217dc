// What a project says of itself: its name, address and the ids that other programs know it by, all as parameters.
#pragma once

#include "host/document/model/ADocument.h"

class ProjectInfo final : public ElementKind<ProjectInfo> {
public:
    ProjectInfo();
    ~ProjectInfo() override;

    static ProjectInfo* getProjectInfo(const ADocument& document);    // null in a family
};
