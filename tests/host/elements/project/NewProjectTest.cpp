#include <gmock/gmock.h>

#include "host/document/model/StyleSettings.h"
#include "host/elements/project/NewProject.h"
#include "host/elements/shells/VWall.h"
#include "host/elements/sketch/DatumPlane.h"

TEST(NewProject, ContainsEverythingThatItsElementsReferTo) {
    const std::unique_ptr<ADocument> document = createNewProject();
    const StyleSettings& styles = *document->getStyleSettings();
    for (ElementId category : {OST_Walls, OST_Floors, OST_Roofs, OST_Ceilings, OST_TextNotes, OST_RoomTags})
        EXPECT_TRUE(document->getElementAs<ElementType>(document->getDefaultTypeId(category))) << category.asInt();
    for (const HostObjAttr* type : document->getElements<HostObjAttr>())
        for (const CompoundStructureLayer& layer : type->getCompoundStructure().getLayers())
            EXPECT_TRUE(styles.getMaterialTable()->get(layer.materialId)) << type->getName();
    // The materials of walls, floors and roofs have cut patterns. One with a misspelled name wouldn't be found.
    int numWithCutPattern = 0;
    for (ElementId id : styles.getMaterialTable()->getIds())
        numWithCutPattern +=
            styles.getFillPatternTable()->get(styles.getMaterialTable()->get(id)->cutPatternId) != nullptr;
    EXPECT_EQ(numWithCutPattern, 3);
    EXPECT_EQ(document->getStyleSettingsForWrite()->getSolidFillPatternId(),
              styles.getFillPatternTable()->findByName("Solid Fill"));

    const Level& level = document->add(std::make_unique<Level>("Level 1", 0));
    const VWall* wall = makeNewWall(*document, std::make_unique<GLine>(XYZ(), XYZ(10, 0, 0)),
                                    document->getDefaultTypeId(OST_Walls), level.getId(), 10);
    ASSERT_TRUE(wall && wall->getGeometry());
    EXPECT_NEAR(wall->getGeometry()->getVolume(), 10 * 10 * 0.2 / 0.3048, 1e-9);
}
