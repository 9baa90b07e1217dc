#include "host/document/model/DesignOptions.h"

DesignOptionSet::~DesignOptionSet() = default;
DesignOption::~DesignOption() = default;
DesignOptionMgr::~DesignOptionMgr() = default;

void DesignOptionSet::setPrimaryOptionId(ElementId id) {
    change();
    primaryId_ = id;
}
