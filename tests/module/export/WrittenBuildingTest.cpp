// A small building that is written from outlines of the host, and what an import makes of the file.
#include "IFCFileWriteOptions.h"
#include "ImporterIFC.h"
#include "host/base/FileUtil.h"
#include "host/components/FamilyInstance.h"
#include "host/display/GGroup.h"
#include "host/model/BuiltInCategories.h"
#include "host/project/NewProject.h"
#include "module/common/GlobalId.h"
#include "module/common/ShapeRepresentations.h"
#include "tests/module/common/ExportSession.h"
#include "tests/module/common/Near.h"

namespace {

constexpr XYZ kX{1, 0, 0}, kY{0, 1, 0}, kUp{0, 0, 1};

// In feet, as all that the host has.
struct Body {
    const char* name;
    std::vector<CurveLoop> outlines;
    Plane plane;
    XYZ direction;
    double depth;
    double volume;
    XYZ min, max;
};

CurveLoop rounded() {
    CurveLoop loop;
    loop.append(GLine({0, 0, 0}, {12, 0, 0}));
    loop.append(GArc({12, 3, 0}, 3, -kY, kX, 0, kPi));
    loop.append(GLine({12, 6, 0}, {0, 6, 0}));
    loop.append(GLine({0, 6, 0}, {0, 0, 0}));
    return loop;
}
CurveLoop circle(const XYZ& center, double radius) {
    CurveLoop loop;
    loop.append(GArc(center, radius, kX, kUp));
    return loop;
}

class WrittenBuilding : public ExportSession {
protected:
    struct Thing final : ElementKind<Thing> {};

    IFCAnyHandle createUnits() {
        const IFCAnyHandle radian = file.createSIUnit(IFCUnitsType::PlaneAngle, IFCUnitsPrefix::None, IFCUnitsName::Radian);
        const IFCAnyHandle degree = file.createConversionBasedUnit(
            file.createDimensionalExponents(0, 0, 0, 0, 0, 0, 0), IFCUnitsType::PlaneAngle, "DEGREE",
            file.createMeasureWithUnit(IFCValue::createAsPlaneAngleMeasure(kPi / 180), radian));
        return file.createUnitAssignment({file.createSIUnit(IFCUnitsType::Length, IFCUnitsPrefix::Milli, IFCUnitsName::Metre), degree});
    }

    // A project with one building, whose products these are.
    void writeBuilding(const crs::Set<IFCAnyHandle>& products, const IFCAnyHandle& context) {
        const auto guid = [] { return *IFCLabel::createGUID(); };
        const auto place = [&] { return file.createLocalPlacement({}, file.createAxis2Placement3D()); };
        const auto own = [&](const IFCAnyHandle& whole, const IFCAnyHandle& part) {
            file.createRelAggregates(guid(), {}, {}, {}, whole, {part});
        };
        const IFCAnyHandle project = file.createProject(guid(), {}, "Project", {}, {}, {}, {}, {context}, createUnits());
        const IFCAnyHandle building = file.createInstance("IfcBuilding"), storey = file.createInstance("IfcBuildingStorey");
        for (const IFCAnyHandle& part : {building, storey}) {
            part.set("GlobalId", guid());
            part.set("ObjectPlacement", place());
            part.setEnum("CompositionType", "ELEMENT");
        }
        own(project, building);
        own(building, storey);
        file.createRelContainedInSpatialStructure(guid(), {}, {}, {}, products, storey);
    }

    void write(std::span<const Body> bodies, const std::string& path) {
        IFCTransaction transaction(file);
        const IFCAnyHandle context = file.createGeometricRepresentationContext({}, "Model", 3, {}, file.createAxis2Placement3D(), {});
        session.set3DContextHandle(context, "Body");
        const Element& element = document.add(std::make_unique<Thing>());
        crs::Set<IFCAnyHandle> products;
        for (const Body& body : bodies) {
            IFCAnyHandleOwner shape;
            ASSERT_EQ(createBodyShapeRepresentation(session, element, OST_GenericModel, body.outlines, body.plane, body.direction,
                                                    body.depth * session.getLinearScale(), shape), 0);
            products.insert(file.createBuildingElementProxy(
                *IFCLabel::createGUID(), {}, body.name, {}, {}, file.createLocalPlacement({}, file.createAxis2Placement3D()),
                file.createProductDefinitionShape({}, {}, {shape.relinquish()}), {}, IFCElementComposition::Element));
        }
        writeBuilding(products, context);
        transaction.commit();
        IFCFileWriteOptions options;
        options.setFileName(path);
        file.write(options);
    }
};

TEST_F(WrittenBuilding, ComesBackAsItWas) {
    session.setLinearScale(304.8);
    const Plane front{kX, kUp, -kY, {}};
    const CurveLoop wall = CurveLoop::polygon({{0, 0, 0}, {20, 0, 0}, {20, 0, 10}, {0, 0, 10}});
    const CurveLoop door = CurveLoop::polygon({{3, 0, 1}, {3, 0, 8}, {6, 0, 8}, {6, 0, 1}});
    const Body bodies[] = {
        {"Slab",   {rounded()},                                          {},    kUp,           1,   72 + 4.5 * kPi,   {0, 0, 0},    {15, 6, 1}},
        {"Wall",   {wall, door, circle({12, 0, 5}, 2)},                  front, kY,            0.5, 89.5 - 2 * kPi,   {0, 0, 0},    {20, 0.5, 10}},
        {"Column", {CurveLoop::polygon({{1, 1, 0}, {2, 1, 0}, {2, 3, 0}, {1, 3, 0}})}, {}, {0, 0.6, 0.8}, 8, 16,      {1, 1, 0},    {2, 9, 8}},
    };
    const FileUtil::AutoCleanTempFolder folder;
    const std::string path = folder.getPath().toUtf8() + "/building.ifc";
    ASSERT_NO_FATAL_FAILURE(write(bodies, path));

    const std::unique_ptr<ADocument> read = createNewProject();
    ImporterIFC importer({}, read.get());
    Trf placement;
    ASSERT_EQ(importer.beginImport(path, "building", placement, false, false, {}, 1, nullptr, 1, nullptr), ItfGenericError::Success);
    ASSERT_EQ(importer.import(nullptr, nullptr), ItfGenericError::Success);
    ASSERT_EQ(importer.endImport(), ItfGenericError::Success);
    EXPECT_THAT(importer.getGenericUserWarnings(), ::testing::IsEmpty());

    for (const Body& body : bodies) {
        SCOPED_TRACE(body.name);
        const auto instances = read->getElements<FamilyInstance>();
        const auto found = std::ranges::find_if(instances, [&](const auto* e) { return e->getName() == body.name; });
        ASSERT_NE(found, instances.end());
        Outline box;
        ASSERT_EQ((*found)->getGRep()->getBBox(box), 0);
        EXPECT_NEAR((*found)->getGRep()->getVolume(), body.volume, 2e-3 * body.volume);
        EXPECT_TRUE(vecAlmostEqual(box.min, body.min, 1e-3)) << ::testing::PrintToString(box.min);
        EXPECT_TRUE(vecAlmostEqual(box.max, body.max, 1e-3)) << ::testing::PrintToString(box.max);
    }
}

}  // namespace
