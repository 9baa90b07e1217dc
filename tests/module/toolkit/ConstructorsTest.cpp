// Checks the constructors of all entities but geometry, representations and styles against the schema, and the special
// rules of some.
#include <fstream>

#include "IFCFileWriteOptions.h"
#include "host/document/model/BuiltInParameters.h"
#include "tests/module/toolkit/ConstructorTrial.h"

namespace {

// GoogleTest constructs this anew for each test, so each test starts with an open transaction of
// its own, even if another one has committed.
class Constructors : public ConstructorTrial {};

// The attributes that the first arguments of many constructors set. Only WALL, for walls, covers all arguments.
#define ROOT "GlobalId OwnerHistory Name Description "
// The blank at the end is needed, because adjacent literals are joined as they are: without it,
// PRODUCT "Tag" would end in the single word "RepresentationTag".
#define PRODUCT ROOT "ObjectType ObjectPlacement Representation "
// Here Tag comes before Representation, while PRODUCT has them in the order of the schema. The
// constructors of walls take them in this order, so the two macros can't replace each other.
#define WALL ROOT "ObjectType ObjectPlacement Tag Representation"
// Goes up to the Tag that types of products share; the attributes of the single type are appended.
// IfcWindowStyle needs this, since its constructor takes the operation before the construction,
// and the schema has them the other way round.
#define TYPE_PRODUCT ROOT "ApplicableOccurrence HasPropertySets RepresentationMaps Tag "

// An entry without names claims that the constructor has exactly one parameter for each attribute
// that isn't derived, in the order of the schema. The last entries belong to functions that fill
// in the attributes of a supertype: they get an entity of a concrete type, such as IfcTendon for
// createReinforcingElement, and attributes that aren't listed must stay unset. The two "-" of
// IfcTransportElement are its element and its symbol.
TEST_F(Constructors, SetTheAttributesOfElements) {
    tryAll({
#define X(Entity) {"Ifc" #Entity, &IFCFileOwner::create##Entity},
        IFC_TAGGED_ELEMENTS(X)
#undef X
            {"IfcRampFlight", &IFCFileOwner::createRampFlight},
        {"IfcWall", &IFCFileOwner::createWall, WALL},
        {"IfcWallStandardCase", &IFCFileOwner::createWallStandardCase, WALL},
        {"IfcCurtainWall", &IFCFileOwner::createCurtainWall, WALL},
        {"IfcDoor", &IFCFileOwner::createDoor},
        {"IfcWindow", &IFCFileOwner::createWindow},
        {"IfcStairFlight", &IFCFileOwner::createStairFlight},
        {"IfcFooting", &IFCFileOwner::createFooting},
        {"IfcCovering", &IFCFileOwner::createCovering},
        {"IfcBuildingElementProxy", &IFCFileOwner::createBuildingElementProxy},
        {"IfcDistributionControlElement", &IFCFileOwner::createDistributionControlElement},
        {"IfcDistributionPort", &IFCFileOwner::createDistributionPort},
        {"IfcReinforcingBar", &IFCFileOwner::createReinforcingBar},
        {"IfcReinforcingMesh", &IFCFileOwner::createReinforcingMesh},
        {"IfcRoof", &IFCFileOwner::createRoof, ROOT "ObjectType ObjectPlacement Tag ShapeType Representation"},
        {"IfcSlab", &IFCFileOwner::createSlab, ROOT "ObjectType ObjectPlacement Tag PredefinedType Representation"},
        {"IfcStair", &IFCFileOwner::createStair, PRODUCT "Tag ShapeType -"},
        {"IfcRamp", &IFCFileOwner::createRamp, PRODUCT "Tag ShapeType -"},
        {"IfcTransportElement", &IFCFileOwner::createTransportElement,
         PRODUCT "Tag OperationType CapacityByWeight CapacityByNumber - -"},
        {"IfcBuildingElementPart", &IFCFileOwner::createBuildingElementComponent, PRODUCT "Tag"},
        {"IfcProjectionElement", &IFCFileOwner::createFeatureElement, PRODUCT "Tag"},
        {"IfcOpeningElement", &IFCFileOwner::createFeatureElementSubtraction, PRODUCT "Tag"},
        {"IfcTendon", &IFCFileOwner::createReinforcingElement, PRODUCT "Tag SteelGrade"},
    });
}

// A handle, text or number that lands in the wrong place is noticed, because each attribute
// expects a value of its own.
TEST_F(Constructors, SetTheAttributesOfSpatialStructure) {
    using Angle = const std::vector<int>&;
    // createSite exists with the elevation as a double and as an IFCMeasureValue, so its type has
    // to be spelled out. Both entries expect the same text, since the measure is made from the
    // same number. createSpatialStructureElement fills in only what all spatial elements share, so
    // the elevation of its storey must stay unset.
    tryAll({
        {"IfcSite", overload<IFCAnyHandle(IFC_SPATIAL_STRUCTURE_PARAMETERS, Angle, Angle, double, const IFCLabel&,
                                          const IFCAnyHandle&)>(&IFCFileOwner::createSite)},
        {"IfcSite", overload<IFCAnyHandle(IFC_SPATIAL_STRUCTURE_PARAMETERS, Angle, Angle, const IFCMeasureValue&,
                                          const IFCLabel&, const IFCAnyHandle&)>(&IFCFileOwner::createSite)},
        {"IfcBuilding", &IFCFileOwner::createBuilding},
        {"IfcBuildingStorey", &IFCFileOwner::createBuildingStorey},
        {"IfcSpace", &IFCFileOwner::createSpace},
        {"IfcBuildingStorey", &IFCFileOwner::createSpatialStructureElement, PRODUCT "LongName CompositionType"},
    });
}

// Sets of related entities get a single member, so a list such as "(#12)" is expected for them.
TEST_F(Constructors, SetTheAttributesOfRelationships) {
    using Handle = const IFCAnyHandle&;
    // createRelDefinesByProperties has one overload for a set of objects and another for a single
    // object; this is the one for sets. It takes neither a name nor a description, hence the
    // explicit list, and both must stay unset. createRelConnectsElements and createRelAssigns fill
    // in the part of a supertype, so their entries name a concrete relation.
    tryAll({
        {"IfcRelConnectsPathElements", &IFCFileOwner::createRelConnectsPathElements},
        {"IfcRelConnectsPorts", &IFCFileOwner::createRelConnectsPorts},
        {"IfcRelConnectsPortToElement", &IFCFileOwner::createRelConnectsPortToElement},
        {"IfcRelSpaceBoundary", &IFCFileOwner::createRelSpaceBoundary},
        {"IfcRelFillsElement", &IFCFileOwner::createRelFillsElement},
        {"IfcRelVoidsElement", &IFCFileOwner::createRelVoidsElement},
        {"IfcRelAggregates", &IFCFileOwner::createRelAggregates},
        {"IfcRelContainedInSpatialStructure", &IFCFileOwner::createRelContainedInSpatialStructure},
        {"IfcRelDefinesByType", &IFCFileOwner::createRelDefinesByType},
        {"IfcRelAssignsToGroup", &IFCFileOwner::createRelAssignsToGroup},
        {"IfcRelAssignsToActor", &IFCFileOwner::createRelAssignsToActor},
        {"IfcRelAssociatesMaterial", &IFCFileOwner::createRelAssociatesMaterial},
        {"IfcRelDefinesByProperties",
         overload<IFCAnyHandle(const IFCLabel&, Handle, Handle, const std::set<IFCAnyHandle>&)>(
             &IFCFileOwner::createRelDefinesByProperties),
         "GlobalId OwnerHistory RelatingPropertyDefinition RelatedObjects"},
        {"IfcRelConnectsWithRealizingElements", &IFCFileOwner::createRelConnectsElements,
         ROOT "ConnectionGeometry RelatingElement RelatedElement"},
        {"IfcRelAssignsToProduct", &IFCFileOwner::createRelAssigns, ROOT "RelatedObjects RelatedObjectsType"},
    });
}

// createProperty and createSimpleProperty set the same two attributes, so both are tried on the
// same type, whose remaining attributes must stay unset. In IfcMaterialLayerSetUsage, a flag
// selects the literal of an enumeration. Here any literal passes; that false gives .NEGATIVE. is
// checked in ConvertTheirArguments.
TEST_F(Constructors, SetTheAttributesOfPropertiesAndMaterials) {
    // clang-format off
    tryAll({
        {"IfcPropertySingleValue",      &IFCFileOwner::createPropertySingleValue},
        {"IfcPropertyEnumeratedValue",  &IFCFileOwner::createPropertyEnumeratedValue},
        {"IfcPropertyListValue",        &IFCFileOwner::createPropertyListValue},
        {"IfcPropertySet",              &IFCFileOwner::createPropertySet},
        {"IfcElementQuantity",          &IFCFileOwner::createElementQuantity},
        {"IfcQuantityArea",             &IFCFileOwner::createQuantityArea},
        {"IfcQuantityLength",           &IFCFileOwner::createQuantityLength},
        {"IfcQuantityVolume",           &IFCFileOwner::createQuantityVolume},
        {"IfcPropertyReferenceValue",   &IFCFileOwner::createProperty, "Name Description"},
        {"IfcPropertyReferenceValue",   &IFCFileOwner::createSimpleProperty, "Name Description"},
        {"IfcMaterial",                 &IFCFileOwner::createMaterial},
        {"IfcMaterialLayer",            &IFCFileOwner::createMaterialLayer, "Material LayerThickness"},
        {"IfcMaterialLayerSet",         &IFCFileOwner::createMaterialLayerSet},
        {"IfcMaterialLayerSetUsage",    &IFCFileOwner::createMaterialLayerSetUsage},
        {"IfcDoorLiningProperties",     &IFCFileOwner::createDoorLiningProperties},
        {"IfcDoorPanelProperties",      &IFCFileOwner::createDoorPanelProperties},
        {"IfcWindowLiningProperties",   &IFCFileOwner::createWindowLiningProperties},
        {"IfcWindowPanelProperties",    &IFCFileOwner::createWindowPanelProperties},
    });
    // clang-format on
}

// The dimensions of an IfcSIUnit are derived, so its constructor has no parameter for them, and
// its arguments start with the type of the unit.
TEST_F(Constructors, SetTheAttributesOfProjects) {
    using Handle = const IFCAnyHandle&;
    // createNamedUnit has an overload with dimensions and one without. The first is tried on
    // IfcContextDependentUnit, where dimensions are an ordinary attribute, the second on
    // IfcSIUnit, where they are derived. Of the overloads of createOwnerHistory, only the one with
    // all eight arguments is tried here; the one with two is covered by ConvertTheirArguments.
    tryAll({
        {"IfcSIUnit", &IFCFileOwner::createSIUnit},
        {"IfcConversionBasedUnit", &IFCFileOwner::createConversionBasedUnit},
        {"IfcDimensionalExponents", &IFCFileOwner::createDimensionalExponents},
        {"IfcMeasureWithUnit", &IFCFileOwner::createMeasureWithUnit},
        {"IfcUnitAssignment", &IFCFileOwner::createUnitAssignment},
        {"IfcPerson", &IFCFileOwner::createPerson},
        {"IfcOrganization", &IFCFileOwner::createOrganization},
        {"IfcPersonAndOrganization", &IFCFileOwner::createPersonAndOrganization},
        {"IfcPostalAddress", &IFCFileOwner::createPostalAddress},
        {"IfcApplication", &IFCFileOwner::createApplication},
        {"IfcOwnerHistory",
         overload<IFCAnyHandle(Handle, Handle, IFCState::Enum, IFCChangeAction::Enum, int, Handle, Handle, int)>(
             &IFCFileOwner::createOwnerHistory)},
        {"IfcOccupant", &IFCFileOwner::createOccupant},
        {"IfcProject", &IFCFileOwner::createProject},
        {"IfcZone", &IFCFileOwner::createZone},
        {"IfcGroup", &IFCFileOwner::createGroup, ROOT "ObjectType"},
        {"IfcContextDependentUnit", overload<void(Handle, IFCUnitsType::Enum, Handle)>(&IFCFileOwner::createNamedUnit),
         "UnitType Dimensions"},
        {"IfcSIUnit", overload<void(Handle, IFCUnitsType::Enum)>(&IFCFileOwner::createNamedUnit), "UnitType"},
    });
}

TEST_F(Constructors, SetTheAttributesOfTypes) {
// Not in the order of the schema: the third argument sets ElementType, and Name comes last.
// Swapping the two would go unnoticed by the compiler if both have the same type, but not here, as
// each expects the name of its attribute as its text.
#define ELEMENT_TYPE \
    "GlobalId OwnerHistory ElementType Description ApplicableOccurrence HasPropertySets RepresentationMaps Tag Name"
    // X names both the entity and its constructor after its argument: FanType becomes "IfcFanType"
    // and createFanType. The two "-" are the element and the symbol, which set nothing.
    // createSystemFurnitureElementType has no such parameters, so its entry ends with the
    // attributes.
    tryAll({
#define X(Entity) {"Ifc" #Entity, &IFCFileOwner::create##Entity, "PredefinedType " ELEMENT_TYPE " - -"},
        IFC_ELEMENT_TYPES(X) X(PipeSegmentType)
#undef X
            {"IfcFurnitureType", &IFCFileOwner::createFurnitureType, "AssemblyPlace " ELEMENT_TYPE " - -"},
        {"IfcSystemFurnitureElementType", &IFCFileOwner::createSystemFurnitureElementType, ELEMENT_TYPE},
        {"IfcDoorStyle", &IFCFileOwner::createDoorStyle},
        {"IfcWindowStyle", &IFCFileOwner::createWindowStyle,
         TYPE_PRODUCT "OperationType ConstructionType ParameterTakesPrecedence Sizeable"},
    });
}

// --- rules of single constructors ------------------------------------------------------------------------------------

TEST_F(Constructors, ConvertTheirArguments) {
    IFCFileOwner& f = *file;
    // Becomes "$" in the record. It isn't the same as a literal "", which some constructors turn
    // into a default.
    const IFCLabel no;          // unset label
    const IFCAnyHandle nil;     // unset entity
    // Also becomes "$", as in the IfcSpace below, while the elevation 0.0 of the IfcSite is a
    // value and is written as "0.".
    const IFCMeasureValue _;    // unset measure
    // Leaves an attribute unset in the cases below. Only createRelConnectsPathElements writes its
    // empty lists, as "()".
    const std::set<IFCAnyHandle> none;
    const IFCAnyHandle wall = f.createInstance("IfcWall");
    // The number is asked for rather than written out, so the expected text doesn't depend on what
    // the file already contains.
    const std::string wallList = "(" + numberOf(wall) + ")";

    // Only the type varies. It is the eighth argument but the ninth value in the record, because
    // the representation, passed last, is the seventh value. An empty type becomes .FLOOR., and
    // "base slab" loses its blank and becomes .BASESLAB.
    const auto slab = [&](const char* type) { return f.createSlab(no, nil, no, no, no, nil, no, type, nil); };
    // Unlike for slabs, the blank becomes an underscore: "Flat Roof" gives .FLAT_ROOF.
    const auto roof = [&](const char* type) { return f.createRoof(no, nil, no, no, no, nil, no, type, nil); };
    // A known construction is converted, an unknown one such as "bronze" becomes .USERDEFINED.,
    // and an empty one .NOTDEFINED. The flags differ from each other, so that swapping them would
    // show.
    const auto door = [&](const char* construction) {
        constexpr auto kOperation = IFCDoorStyleOperation::UserDefined;
        return f.createDoorStyle(no, nil, no, no, no, none, {}, no, kOperation, construction, true, false);
    };
    // An empty construction stays unset here, in contrast to doors. The operation is passed first
    // but written second, and the flags are the reverse of those for doors.
    const auto window = [&](const char* construction) {
        constexpr auto kOperation = IFCWindowStyleOperation::SinglePanel;
        return f.createWindowStyle(no, nil, no, no, no, none, {}, no, kOperation, construction, false, true);
    };
    constexpr auto kPart = IFCElementComposition::Partial;
    constexpr auto kStart = IFCConnectedWallDataLocation::AtStart, kEnd = IFCConnectedWallDataLocation::AtEnd;
    constexpr auto kLength = IFCUnitsType::Length;
    constexpr auto kMetre = IFCUnitsName::Metre;

    struct Case {
        IFCAnyHandle created;
        std::string expected;
    };
    // All entities are created before the first comparison, so a constructor that throws ends the
    // test without comparing any record. createComplexProperty uses the name twice: "Size" appears
    // in both places, but "" leaves the name unset and still writes '' as the usage. The value
    // None of an enumeration gives "$", as for the prefix of a unit. createRelDefinesByProperties
    // puts a single wall into a list, and createOwnerHistory with two arguments fills in
    // .NOCHANGE. and the time 0.
    const Case cases[] = {
        {slab(""), "IFCSLAB($,$,$,$,$,$,$,$,.FLOOR.)"},
        {slab("base slab"), "IFCSLAB($,$,$,$,$,$,$,$,.BASESLAB.)"},
        {roof("Flat Roof"), "IFCROOF($,$,$,$,$,$,$,$,.FLAT_ROOF.)"},
        {door("aluminium wood"), "IFCDOORSTYLE($,$,$,$,$,$,$,$,.USERDEFINED.,.ALUMINIUM_WOOD.,.T.,.F.)"},
        {door("bronze"), "IFCDOORSTYLE($,$,$,$,$,$,$,$,.USERDEFINED.,.USERDEFINED.,.T.,.F.)"},
        {door(""), "IFCDOORSTYLE($,$,$,$,$,$,$,$,.USERDEFINED.,.NOTDEFINED.,.T.,.F.)"},
        {window("WOOD"), "IFCWINDOWSTYLE($,$,$,$,$,$,$,$,.WOOD.,.SINGLE_PANEL.,.F.,.T.)"},
        {window(""), "IFCWINDOWSTYLE($,$,$,$,$,$,$,$,$,.SINGLE_PANEL.,.F.,.T.)"},

        {f.createStair(no, nil, no, no, no, nil, nil, "5", "", 0), "IFCSTAIR($,$,$,$,$,$,$,'5',$)"},
        {f.createSite(no, nil, no, no, no, nil, nil, no, kPart, {}, {}, 0.0, no, nil),
         "IFCSITE($,$,$,$,$,$,$,$,.PARTIAL.,$,$,0.,$,$)"},
        {f.createSpace(no, nil, no, no, no, nil, nil, no, kPart, false, _),
         "IFCSPACE($,$,$,$,$,$,$,$,.PARTIAL.,.INTERNAL.,$)"},
        {f.createReinforcingBar(no, nil, no, no, no, nil, nil, no, no, _, _, _, 2, ""),
         "IFCREINFORCINGBAR($,$,$,$,$,$,$,$,$,$,$,$,.SHEAR.,$)"},

        {f.createRelSpaceBoundary(no, nil, no, no, nil, nil, nil, IFCSpaceBoundaryType::Virtual, false),
         "IFCRELSPACEBOUNDARY($,$,$,$,$,$,$,.VIRTUAL.,.INTERNAL.)"},
        {f.createRelConnectsPathElements(no, nil, no, no, nil, nil, nil, {}, {}, kStart, kEnd),
         "IFCRELCONNECTSPATHELEMENTS($,$,$,$,$,$,$,(),(),.ATSTART.,.ATEND.)"},
        {f.createRelAssignsToGroup(no, nil, no, no, none, IFCObjectType::None, nil),
         "IFCRELASSIGNSTOGROUP($,$,$,$,$,$,$)"},
        {f.createRelDefinesByProperties(no, nil, nil, wall), "IFCRELDEFINESBYPROPERTIES($,$,$,$," + wallList + ",$)"},

        {f.createComplexProperty("Size", none), "IFCCOMPLEXPROPERTY('Size',$,'Size',$)"},
        {f.createComplexProperty("", none), "IFCCOMPLEXPROPERTY($,$,'',$)"},
        {f.createStringProperty("Mark", "A 1"), "IFCPROPERTYSINGLEVALUE('Mark',$,IFCLABEL('A 1'),$)"},
        {f.createIntegerProperty(nullptr, "Count", 3), "IFCPROPERTYSINGLEVALUE('Count',$,IFCINTEGER(3),$)"},
        {f.createMaterialLayerSetUsage(nil, IFCLayerSetDirection::Axis2, false, 0.0),
         "IFCMATERIALLAYERSETUSAGE($,.AXIS2.,.NEGATIVE.,0.)"},

        {f.createSIUnit(kLength, IFCUnitsPrefix::Milli, kMetre), "IFCSIUNIT(*,.LENGTHUNIT.,.MILLI.,.METRE.)"},
        {f.createSIUnit(kLength, IFCUnitsPrefix::None, kMetre), "IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.)"},
        {f.createPostalAddress(IFCAddressType::None, no, no, no, {}, no, "Berlin", no, no, no),
         "IFCPOSTALADDRESS($,$,$,$,$,$,'Berlin',$,$,$)"},
        {f.createOwnerHistory(nil, nil), "IFCOWNERHISTORY($,$,$,.NOCHANGE.,$,$,$,0)"},
    };
    // If an entity doesn't exist, recordOf returns "nothing", so the comparison fails with a
    // readable text.
    for (const Case& c : cases) EXPECT_EQ(recordOf(c.created), c.expected);
}

TEST_F(Constructors, MostlyRequireATransaction) {
    // Ends the transaction of the fixture, so the calls below run without one.
    transaction.commit();
    const char* const kMessage = "A transaction is required for this operation.";
    const int before = count(IFCEntityType::IfcRoot);
    EXPECT_REFUSED(file->createColumn({}, {}, {}, {}, {}, {}, {}, {}), InvalidOperationException, kMessage);
    constexpr auto kElement = IFCElementComposition::Element;
    EXPECT_REFUSED(file->createSite({}, {}, {}, {}, {}, {}, {}, {}, kElement, {}, {}, 0.0, {}, {}),
                   InvalidOperationException, kMessage);
    EXPECT_REFUSED(file->createStringProperty("A", "B"), InvalidOperationException, kMessage);
    // A refused call must not leave a half-finished entity behind. This has to be compared before
    // the next line, which does create one.
    EXPECT_EQ(count(IFCEntityType::IfcRoot), before);
    // The exception to the rule: ramp flights are created without a transaction.
    EXPECT_TRUE(file->createRampFlight({}, {}, {}, {}, {}, {}, {}, {}).hasValue());
}

// Fixes the order of the checks: first the element, then the symbol, and only then the
// transaction. As no transaction is open, a constructor that checked it first would throw the
// wrong exception for the missing arguments.
TEST_F(Constructors, ReportMissingElementsBeforeMissingTransactions) {
    transaction.commit();
    const SomeElementType type;
    const auto createFanType = [&](const Element* element, const ElementType* symbol) {
        return file->createFanType({}, {}, {}, {}, {}, {}, {}, {}, {}, {}, element, symbol);
    };
    const auto createElevator = [&](const Element* element, const ElementType* symbol) {
        return file->createTransportElement({}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, element, symbol);
    };
    // Matches the name of the argument as well as the type of the exception, since both missing
    // arguments throw the same type.
    const auto throwsForMissing = [](const char* argument) {
        return ::testing::Throws<ArgumentNullException>(
            ::testing::Property(&ArgumentException::argumentName, AString(argument)));
    };
    EXPECT_THAT([&] { createFanType(nullptr, nullptr); }, throwsForMissing("familyInstance"));
    EXPECT_THAT([&] { createFanType(&type, nullptr); }, throwsForMissing("familySymbol"));
    EXPECT_THAT([&] { createElevator(nullptr, nullptr); }, throwsForMissing("familyInstance"));
    EXPECT_THAT([&] { createElevator(&type, nullptr); }, throwsForMissing("familySymbol"));
    // With both arguments present, the missing transaction is all that is left to complain about.
    EXPECT_THROW(createFanType(&type, &type), InvalidOperationException);

    const IFCTransaction next(*file);
    // Types of pipe segments accept a missing element and symbol, so with a transaction the call
    // succeeds.
    EXPECT_TRUE(file->createPipeSegmentType({}, {}, {}, {}, {}, {}, {}, {}, {}, {}, nullptr, nullptr).hasValue());
}

// A relation without its RelatingObject would be written without an error, and the parts would be lost.
TEST_F(Constructors, RefuseToAggregateUnderDeletedEntities) {
    IFCAnyHandle site = file->createInstance("IfcSite");
    // Delete() empties the handle that it is called on. The copy keeps the id of the entity that
    // is gone, which is the case to test; an empty handle would be a different one.
    const IFCAnyHandle deleted = site;
    site.Delete();
    // The transaction of the fixture is still open, so the exception must come from the deleted
    // entity.
    EXPECT_THROW(file->createRelAggregates({}, {}, {}, {}, deleted, {}), InvalidOperationException);
}

TEST_F(Constructors, FillTheHeaderOfTheFile) {
    // The organizations are left empty and are expected as (''), a list with one empty text, not
    // as an empty list.
    file->createHeader({"ViewDefinition [CoordinationView]"}, "House", {"Ann", "Bo"}, {}, "Preprocessor", "", "Nobody");
    const FileUtil::AutoCleanTempFolder folder;
    IFCFileWriteOptions options;
    options.setFileName(FileUtil::joinPath(folder.getPath(), "house.ifc"));
    file->write(options);

    std::ifstream stream(options.getFileName().toUtf8());
    // Reads the whole file; the {} is the iterator that marks the end of the stream.
    const std::string text(std::istreambuf_iterator<char>(stream), {});
    EXPECT_THAT(text, ::testing::HasSubstr("FILE_DESCRIPTION(('ViewDefinition [CoordinationView]'),"));
    EXPECT_THAT(text, ::testing::HasSubstr("FILE_NAME('House',"));
    // FILE_NAME is checked in two parts, because the time stamp between the name and the authors
    // changes with each run.
    EXPECT_THAT(text, ::testing::HasSubstr(",('Ann','Bo'),(''),'Preprocessor','','Nobody');"));
}

}    // namespace
