// Round trips: a small building is exported and imported again.
#include "ExporterIFCUtils.h"
#include "IFCFileWriteOptions.h"
#include "IFCProductWrapper.h"
#include "ImporterIFC.h"
#include "host/base/FileUtil.h"
#include "host/document/display/GGroup.h"
#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/StyleSettings.h"
#include "host/elements/annotation/TextNote.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/project/NewProject.h"
#include "module/common/GlobalId.h"
#include "module/export/geometry/ExtrudedSolids.h"
#include "module/export/geometry/ShapeRepresentations.h"
#include "tests/SimpleGeometry.h"
#include "tests/module/common/Near.h"
#include "tests/module/export/session/OpenExport.h"

namespace {

// Lengths are in feet.
struct Body {
    const char* name;
    std::vector<CurveLoop> outlines;
    Plane plane;
    XYZ direction;
    double depth;
    double volume;
    XYZ min, max;
};

CurveLoop roundedOutline() {
    CurveLoop loop;
    loop.append(GLine({0, 0, 0}, {12, 0, 0}));
    loop.append(GArc({12, 3, 0}, 3, -kY, kX, 0, kPi));
    loop.append(GLine({12, 6, 0}, {0, 6, 0}));
    loop.append(GLine({0, 6, 0}, {0, 0, 0}));
    return loop;
}
class WrittenBuilding : public OpenExport {
protected:
    struct Thing final : ElementKind<Thing> {};

    IFCAnyHandle createUnits() {
        const IFCAnyHandle radian =
            file.createSIUnit(IFCUnitsType::PlaneAngle, IFCUnitsPrefix::None, IFCUnitsName::Radian);
        const IFCAnyHandle degree = file.createConversionBasedUnit(
            file.createDimensionalExponents(0, 0, 0, 0, 0, 0, 0), IFCUnitsType::PlaneAngle, "DEGREE",
            file.createMeasureWithUnit(IFCValue::createAsPlaneAngleMeasure(kPi / 180), radian));
        return file.createUnitAssignment(
            {file.createSIUnit(IFCUnitsType::Length, IFCUnitsPrefix::Milli, IFCUnitsName::Metre), degree});
    }

    // Writes a project with one building that contains these products.
    void writeBuilding(const std::set<IFCAnyHandle>& products, const IFCAnyHandle& context) {
        const auto guid = [] { return *IFCLabel::createGUID(); };
        const auto createPlacement = [&] { return file.createLocalPlacement({}, file.createAxis2Placement3D()); };
        const auto aggregate = [&](const IFCAnyHandle& whole, const IFCAnyHandle& part) {
            file.createRelAggregates(guid(), {}, {}, {}, whole, {part});
        };
        const IFCAnyHandle project =
            file.createProject(guid(), {}, "Project", {}, {}, {}, {}, {context}, createUnits());
        const IFCAnyHandle building = file.createInstance("IfcBuilding"),
                           storey = file.createInstance("IfcBuildingStorey");
        for (const IFCAnyHandle& part : {building, storey}) {
            part.set("GlobalId", guid());
            part.set("ObjectPlacement", createPlacement());
            part.setEnum("CompositionType", "ELEMENT");
        }
        aggregate(project, building);
        aggregate(building, storey);
        file.createRelContainedInSpatialStructure(guid(), {}, {}, {}, products, storey);
    }

    IFCAnyHandle createContext() {
        return file.createGeometricRepresentationContext({}, "Model", 3, {}, file.createAxis2Placement3D(), {});
    }

    void save(IFCTransaction& transaction) {
        transaction.commit();
        IFCFileWriteOptions options;
        options.setFileName(path);
        file.write(options);
    }

    // Writes each body as a product, and saves the file. `materialId` is their material in the document, if any.
    void write(std::span<const Body> bodies, ElementId materialId = {}) {
        IFCTransaction transaction(file);
        const IFCAnyHandle context = createContext();
        session.set3DContextHandle(context, "Body");
        const Element& element = document.add(std::make_unique<Thing>());
        std::set<IFCAnyHandle> products;
        for (const Body& body : bodies) {
            const IFCAnyHandle solid = createExtrudedSolid(session, body.outlines, body.plane, body.direction,
                                                           body.depth * session.getLinearScale());
            ASSERT_TRUE(solid.hasValue());
            products.insert(file.createBuildingElementProxy(
                *IFCLabel::createGUID(), {}, body.name, {}, {},
                file.createLocalPlacement({}, file.createAxis2Placement3D()),
                file.createProductDefinitionShape({}, {}, {createBodyOfItems(session, element, "SweptSolid", {solid})}),
                {}, IFCElementComposition::Element));
        }
        if (materialId.isValid()) {
            const IFCAnyHandle material = file.createMaterial(document.getElement(materialId)->getName());
            session.associateMaterialAndStyle(materialId, material);
            file.createRelAssociatesMaterial(*IFCLabel::createGUID(), {}, {}, {}, products, material);
        }
        writeBuilding(products, context);
        save(transaction);
    }

    std::unique_ptr<ADocument> read() {
        std::unique_ptr<ADocument> imported = createNewProject();
        ImporterIFC importer({}, imported.get());
        Trf placement;
        EXPECT_EQ(importer.beginImport(path, "building", placement, false, false, {}, 1, nullptr, 1, nullptr),
                  ItfGenericError::Success);
        EXPECT_EQ(importer.import(nullptr, nullptr), ItfGenericError::Success);
        EXPECT_EQ(importer.endImport(), ItfGenericError::Success);
        EXPECT_THAT(importer.getGenericUserWarnings(), ::testing::IsEmpty());
        return imported;
    }

    const FileUtil::AutoCleanTempFolder folder;
    const std::string path = folder.getPath().toUtf8() + "/building.ifc";
};

TEST_F(WrittenBuilding, KeepsItsBodies) {
    session.setLinearScale(304.8);
    const Plane front{kX, kUp, -kY, {}};
    const CurveLoop wall = CurveLoop::polygon({{0, 0, 0}, {20, 0, 0}, {20, 0, 10}, {0, 0, 10}});
    const CurveLoop door = CurveLoop::polygon({{3, 0, 1}, {3, 0, 8}, {6, 0, 8}, {6, 0, 1}});
    const Body bodies[] = {
        {"Slab", {roundedOutline()}, {}, kUp, 1, 72 + 4.5 * kPi, {0, 0, 0}, {15, 6, 1}},
        {"Wall",
         {wall, door, circle({12, 0, 5}, 2, kX, kUp)},
         front,
         kY,
         0.5,
         89.5 - 2 * kPi,
         {0, 0, 0},
         {20, 0.5, 10}},
        {"Column",
         {CurveLoop::polygon({{1, 1, 0}, {2, 1, 0}, {2, 3, 0}, {1, 3, 0}})},
         {},
         {0, 0.6, 0.8},
         8,
         16,
         {1, 1, 0},
         {2, 9, 8}},
    };
    ASSERT_NO_FATAL_FAILURE(write(bodies));
    const std::unique_ptr<ADocument> imported = read();
    for (const Body& body : bodies) {
        SCOPED_TRACE(body.name);
        const auto instances = imported->getElements<FamilyInstance>();
        const auto instance = std::ranges::find_if(instances, [&](const auto* e) { return e->getName() == body.name; });
        ASSERT_NE(instance, instances.end());
        BBox box;
        ASSERT_EQ((*instance)->getGRep()->getBBox(box), 0);
        EXPECT_NEAR((*instance)->getGRep()->getVolume(), body.volume, 2e-3 * body.volume);
        EXPECT_TRUE(vecAlmostEqual(box.min, body.min, 1e-3)) << ::testing::PrintToString(box.min);
        EXPECT_TRUE(vecAlmostEqual(box.max, body.max, 1e-3)) << ::testing::PrintToString(box.max);
    }
}

TEST_F(WrittenBuilding, KeepsItsTexts) {
    session.setLinearScale(304.8);
    session.getIFCExportInfo().getImportExportInfo().setViewScale(100);
    const TextStyle style{.font = "Courier", .size = 0.01, .color = packColor(255, 0, 0)};
    const ElementId type = document.add(std::make_unique<TextNoteAttributes>("Small", style)).getId();
    const TextData data{{5, 6, 0}, kY, -kX, 0.1, 0.02};
    const TextNote& note =
        document.add(std::make_unique<TextNote>(ElementId(), type, "Lift", data, kAlignRight | kAlignBottom));

    IFCTransaction transaction(file);
    const IFCAnyHandle context = createContext();
    session.set2DContextHandle(context);
    const auto wrapper = IFCAPIProductWrapper::create(&exporter, true);
    ASSERT_EQ(ExporterIFCUtils::exportTextNoteElement(exporter, &note, wrapper.get()), 0);
    writeBuilding(wrapper->getElements(), context);
    save(transaction);

    const std::unique_ptr<ADocument> imported = read();
    const std::vector<TextNote*> notes = imported->getElements<TextNote>();
    ASSERT_EQ(notes.size(), 1u);
    EXPECT_EQ(notes[0]->getTextString(), "Lift");
    EXPECT_EQ(notes[0]->getAlign(), kAlignRight | kAlignBottom);
    const TextData& importedData = notes[0]->getTextData();
    EXPECT_THAT(importedData.origin, Near(data.origin));
    EXPECT_THAT(importedData.x, Near(data.x));
    EXPECT_THAT(importedData.y, Near(data.y));
    EXPECT_NEAR(importedData.width, data.width, 1e-9);
    EXPECT_NEAR(importedData.height, data.height, 1e-9);
    const auto* const textType = imported->getElementAs<TextNoteAttributes>(notes[0]->getTypeId());
    EXPECT_EQ(textType->getName(), "Small");
    EXPECT_EQ(textType->getStyle().font, style.font);
    EXPECT_NEAR(textType->getStyle().size, style.size, 1e-9);
    EXPECT_EQ(textType->getStyle().color, style.color);
}

// Drafting patterns have a size on paper, but files contain their size in the model. Export and import both assume a
// scale of 1:100, so the size on paper is kept.
TEST_F(WrittenBuilding, KeepsItsMaterials) {
    session.setLinearScale(304.8);
    StyleSettings& settings = *document.getStyleSettingsForWrite();
    const FillPattern hatch{
        .name = "Hatch",
        .grids = {{.angle = kPi / 4, .origin = {0.1, 0.2}, .deltas = {0, 0.02}, .dashes = {0.03, 0.01, 0, 0.01}}}};
    const Material glass{.name = "Glass",
                         .color = packColor(10, 200, 255),
                         .transparency = 0.75f,
                         .smoothness = 96,
                         .shininess = 10,
                         .cutPatternId = settings.getFillPatternTableForWrite()->add(hatch),
                         .cutPatternColor = packColor(0, 0, 255)};
    const Body pane{"Pane", {CurveLoop::polygon({{0, 0, 0}, {3, 0, 0}, {3, 0.1, 0}, {0, 0.1, 0}})}, {}, kUp, 4, 1.2, {},
                    {}};
    // The file has the material twice: as the body's style and as the pane's material.
    const ElementId material = settings.getMaterialTableForWrite()->add(glass);
    session.getCurrentExporter().materialId = material;
    ASSERT_NO_FATAL_FAILURE(write({&pane, 1}, material));

    const std::unique_ptr<ADocument> imported = read();
    const auto instances = imported->getElements<FamilyInstance>();
    ASSERT_EQ(instances.size(), 1u);
    const Geometry* const solid = instances[0]->getGRep()->getGeometry();
    const Material* const importedMaterial =
        solid ? imported->getStyleSettings()->getMaterialTable()->get(solid->faces()[0].getMaterialId()) : nullptr;
    ASSERT_TRUE(importedMaterial);
    Material expected = glass;
    expected.cutPatternId = importedMaterial->cutPatternId;
    EXPECT_EQ(*importedMaterial, expected);

    const FillPattern* const pattern =
        imported->getStyleSettings()->getFillPatternTable()->get(importedMaterial->cutPatternId);
    ASSERT_TRUE(pattern && pattern->grids.size() == 1);
    EXPECT_EQ(pattern->name, "Hatch");
    EXPECT_EQ(pattern->target, FillPatternTarget::Drafting);
    const auto near = [](const auto& values) { return ::testing::Pointwise(::testing::DoubleNear(1e-9), values); };
    EXPECT_NEAR(pattern->grids[0].angle, hatch.grids[0].angle, 1e-9);
    EXPECT_THAT(pattern->grids[0].origin, near(hatch.grids[0].origin));
    EXPECT_THAT(pattern->grids[0].deltas, near(hatch.grids[0].deltas));
    EXPECT_THAT(pattern->grids[0].dashes, near(hatch.grids[0].dashes));
}

}    // namespace
