#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "ExporterIFCUtils.h"
#include "IFCLabel.h"
#include "IFCProductWrapper.h"
#include "IFCTransaction.h"
#include "module/common/GlobalId.h"
#include "module/common/NamedAttributes.h"
#include "module/toolkit/IFCInverseManager.h"
#include "tests/module/export/session/OpenExport.h"

namespace {

class EndOfExport : public OpenExport {
protected:
    IFCAnyHandle getSingleInverse(const IFCAnyHandle& entity, const char* inverse) {
        std::set<IFCAnyHandle> found;
        getIFCInverseManager().getInverse(entity, inverse, found);
        EXPECT_LE(found.size(), 1u);
        return found.empty() ? IFCAnyHandle() : *found.begin();
    }
};

TEST_F(EndOfExport, RelatesOnlyExistingEntities) {
    constexpr ElementId kOffice{1}, kEmpty{2}, kUnwritten{3};
    IFCTransaction transaction(file);
    const auto create = [this](const char* entity) { return file.createInstance(entity); };
    const IFCAnyHandle office = create("IfcSpace"), empty = create("IfcSpace"), chair = create("IfcFurnishingElement");
    const IFCAnyHandle shape = create("IfcShapeRepresentation");
    IFCAnyHandle rolledBack;
    {
        const IFCTransaction uncommitted(file);
        rolledBack = create("IfcFurnishingElement");
    }
    exporter.registerSpatialElementHandle(kOffice, office);
    exporter.registerSpatialElementHandle(kEmpty, empty);
    for (const IFCAnyHandle& element : {chair, rolledBack}) exporter.relateSpatialElement(kOffice, element);
    exporter.relateSpatialElement(kEmpty, rolledBack);
    exporter.relateSpatialElement(kUnwritten, create("IfcFurnishingElement"));
    session.getPresentationLayerSetMapForWrite()["A-FURN"] = {shape, rolledBack, chair};    // the chair is no shape
    session.setBuilding(create("IfcBuilding"));
    session.getPresentationLayerSetMapForWrite()["A-GONE"] = {rolledBack};
    exporter.addBuildingStorey(kEmpty, *IFCLevelInfo::create(create("IfcBuildingStorey"), {}, 0, 0, 1, true));
    IFCAPIProductWrapper(&exporter, true)
        .addElementForAPI(chair, exporter.getBuildingStoreyForWrite(kEmpty), nullptr, true);
    const IFCAnyHandle type = create("IfcFurnitureType"), material = create("IfcMaterial");
    exporter.addTypeRelation(type, chair);
    exporter.addMaterialRelation(material, chair);

    ExporterIFCUtils::endExportInternal(&exporter);
    std::set<IFCAnyHandle> contained;
    getSingleInverse(office, "ContainsElements").get("RelatedElements", contained);
    EXPECT_THAT(contained, ::testing::ElementsAre(chair));
    EXPECT_FALSE(getSingleInverse(empty, "ContainsElements").hasValue());
    EXPECT_EQ(getSingleInverse(shape, "LayerAssignments").getString("Name"), "A-FURN");
    EXPECT_FALSE(exporter.findSpatialElementHandle(kOffice).hasValue()) << "the session is ready for another file";
    // The records of the building, storeys, types and materials remain, so that the exporter can still write their
    // relations.
    EXPECT_TRUE(exporter.getBuilding().hasValue());
    EXPECT_THAT(exporter.getBuildingStoreysForAPI().at(kEmpty)->getRelatedElements(), ::testing::ElementsAre(chair));
    EXPECT_TRUE(exporter.getTypeRelationMap().contains(type) && exporter.getMaterialRelationMap().contains(material));
    ASSERT_EQ(exporter.beginExport({}, 0), ItfGenericError::Success);
    EXPECT_TRUE(exporter.getBuildingStoreysForAPI().empty() && exporter.getTypeRelationMap().empty() &&
                exporter.getMaterialRelationMap().empty());
}

// A wrapper may outlive the transaction that rolled back its element.
TEST_F(EndOfExport, CountsOnlyExistingEntities) {
    {
        const auto wrapper = IFCAPIProductWrapper::create(&exporter, true);
        for (const char* entity : {"IfcBeam", "IfcColumn"}) {
            IFCTransaction transaction(file);
            wrapper->addElementForAPI(file.createInstance(entity), nullptr, nullptr, false);
            if (entity[3] == 'B') transaction.commit();
        }
    }
    EXPECT_THAT(session.entityCounts, ::testing::ElementsAre(::testing::Pair(AString("IfcBeam"), 1)));
}

using ProjectLevelIds = OpenExport;

TEST_F(ProjectLevelIds, AreUniqueAndStable) {
    using Type = IFCProjectLevelGUIDType;
    std::set<AString> ids;
    for (const Type::Enum type : {Type::Project, Type::Building, Type::Site})
        ids.insert(ExporterIFCUtils::createProjectLevelGUID(&document, type));
    EXPECT_EQ(ids.size(), 3u);
    forgetIssuedIFCGuids();
    EXPECT_TRUE(ids.contains(ExporterIFCUtils::createProjectLevelGUID(&document, Type::Site)))
        << "the same in every export";
}

}    // namespace
