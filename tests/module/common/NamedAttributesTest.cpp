#include "module/common/NamedAttributes.h"

#include "IFCGeometryUtils.h"
#include "sdai/schema/Schema.h"
#include "tests/SourceTree.h"
#include "tests/module/toolkit/OpenFile.h"

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

TEST(NamedAttributeTable, NamesWhatTheSchemaDeclares) {
    struct Case {
        const char* entity;
        std::vector<const char*> attributes;
    };
    const Case cases[] = {
        {"IfcDoor",
         {getObjectPlacement.attribute, setObjectPlacement.attribute, getRepresentation.attribute,
          getObjectType.attribute, getNameLabel.attribute, getOptionalNameLabel.attribute,
          getOptionalDescriptionLabel.attribute, setOverallHeight.attribute, setOverallWidth.attribute, "Decomposes"}},
        {"IfcLocalPlacement",
         {getPlacementRelTo.attribute, setPlacementRelTo.attribute, getRelativePlacement.attribute,
          setRelativePlacement.attribute}},
        {"IfcAxis2Placement3D", {getLocation.attribute}},
        {"IfcCartesianPoint", {getCoordinates.attribute}},
        {"IfcDirection", {getDirectionRatios.attribute}},
        {"IfcDoorStyle", {getRepresentationMaps.attribute}},
        {"IfcShapeRepresentation",
         {getContextOfItems.attribute, getItems.attribute, getRepresentationIdentifierLabel.attribute,
          getRepresentationTypeLabel.attribute}},
        {"IfcGeometricSet", {getElements.attribute}},
        {"IfcFacetedBrep", {getOuter.attribute}},
        {"IfcClosedShell", {getCfsFaces.attribute}},
        {"IfcFace", {getBounds.attribute}},
        {"IfcFaceBound", {getBound.attribute, "Orientation"}},
        {"IfcPolyLoop", {getPolygon.attribute}},
        {"IfcRelVoidsElement", {getRelatedOpeningElement.attribute}},
    };
    sdai::SchemaDiagnostics diagnostics;
    const auto schema = sdai::loadSchema(inSourceTree("EDM/IFC2X3_TC1.exp"), diagnostics);
    for (const Case& c : cases) {
        for (const char* attribute : c.attributes) {
            EXPECT_TRUE(schema->findAttribute(schema->findEntity(c.entity), attribute)) << c.entity << "." << attribute;
        }
    }
}

class NamedAttributes : public OpenFile {
protected:
    IFCTransaction transaction{*file};
    DiagnosticRecorder recorder;
};

TEST_F(NamedAttributes, FindRepresentationsOfProductsAndShapes) {
    const IFCAnyHandle body = file->createShapeRepresentation({}, "Body", "Brep", {});
    const IFCAnyHandle shape = file->createProductDefinitionShape(body);
    const IFCAnyHandle note = file->createAnnotation({}, {}, {}, {}, {}, {}, shape);
    EXPECT_THAT(getRepresentations(shape), ElementsAre(body));
    EXPECT_THAT(getRepresentations(note), ElementsAre(body));
    EXPECT_THAT(getRepresentations(file->createAnnotation({}, {}, {}, {}, {}, {}, {})), IsEmpty());
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

TEST_F(NamedAttributes, DistinguishEmptyTextsFromMissingOnes) {
    const IFCAnyHandle unnamed = file->createAnnotation({}, {}, {}, {}, {}, {}, {});
    const IFCAnyHandle named = file->createAnnotation({}, {}, "Höhe", "", {}, {}, {});
    EXPECT_EQ(getNameLabel(named), AString("Höhe"));
    EXPECT_EQ(getNameLabel(unnamed), AString());
    EXPECT_EQ(getOptionalNameLabel(named).getString(), AString("Höhe"));
    EXPECT_FALSE(getOptionalNameLabel(unnamed).hasValue());
    EXPECT_TRUE(getOptionalDescriptionLabel(named).hasValue());
    EXPECT_THAT(getDecomposes(file->createInstance("IfcPerson")), IsEmpty())
        << "a person can't be part of an aggregate";
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

// --- for external exporters ------------------------------------------------------------------------------------------

TEST_F(NamedAttributes, AreAvailableToExternalExporters) {
    const IFCAnyHandle first = file->createFace({}), second = file->createFace({}), third = file->createFace({});
    EXPECT_TRUE(IFCGeometryUtils::boundaryHasSameSense(file->createFaceBound({}, EDMBoolean(true))));
    EXPECT_FALSE(IFCGeometryUtils::boundaryHasSameSense(file->createFaceBound({}, EDMBoolean(false))));
    EXPECT_FALSE(IFCGeometryUtils::boundaryHasSameSense(file->createFaceBound({}, {})));
    EXPECT_THAT(IFCGeometryUtils::getBoundaryPolygon(file->createFaceBound({}, {})), IsEmpty());
    const IFCAnyHandle shell = file->createClosedShell({second, first});
    EXPECT_THAT(IFCGeometryUtils::getClosedShellFaces(shell), ElementsAre(first, second));

    const IFCAnyHandle shape = file->createShapeRepresentation({}, {}, {}, {first, second});
    IFCGeometryUtils::addItemsToShape(shape, {third, second});
    EXPECT_THAT(getItems(shape), ElementsAre(first, second, third));

    const IFCAnyHandle axes = file->createAxis2Placement3D(), storeyPlacement = file->createLocalPlacement({}, axes);
    const IFCAnyHandle wallPlacement = file->createLocalPlacement(storeyPlacement, axes);
    EXPECT_EQ(IFCGeometryUtils::getPlacementRelToFromLocalPlacement(wallPlacement), storeyPlacement);
    IFCGeometryUtils::setRelativePlacement(wallPlacement, {});
    EXPECT_FALSE(IFCGeometryUtils::getRelativePlacementFromLocalPlacement(wallPlacement).hasValue());
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

}    // namespace
