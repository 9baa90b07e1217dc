#include "module/import/creation/LevelElementCreator.h"

#include "host/base/Resources.h"
#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/Names.h"
#include "host/elements/components/ImportMemory.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"
#include "module/import/creation/ElementCreatorSet.h"

LevelElementCreator::~LevelElementCreator() = default;

// Returns an unused name. The wanted one may be taken by another storey of the file, or by a level of the document.
static AString makeNewLevelName(ADocument& document, const AString& wanted) {
    if (!wanted.empty()) return makeNameUnique<Level>(document, wanted);
    const auto isFree = [&](const AString& name) { return isNameFree<Level>(document, name); };
    return getOrCreateNewItemNumber(document).getNewItemNumber(OST_Levels,
                                                               AString::loadString(IDS_FIRST_LEVEL_NAME_NEW), isFree);
}

Err LevelElementCreator::createInternal() {
    ADocument& document = getDocument();
    const AString name = makeNewLevelName(document, shownName_.empty() ? nameInFile_ : shownName_);
    const Level& level = document.add(std::make_unique<Level>(name, elevation_));
    setElementId(level.getId());
    if (!nameInFile_.empty()) rememberNameInFile(level, nameInFile_);
    rememberFileOf(level);
    const DBViewPlan* view = DBViewPlan::create(document, level.getId(), name);
    if (!view) return 1;
    getSet().getStoreys().setPlan(level.getId(),
                                  {view->getId(), document.add(std::make_unique<SketchPlane>(view->getId())).getId()});
    return 0;
}
