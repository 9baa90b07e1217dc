// Checks the constructors of geometry, representations and styles against the schema, and the special rules of some.
#include "IFCHandleOrValue.h"
#include "host/geometry/curves/Surface.h"
#include "tests/module/toolkit/ConstructorTrial.h"

namespace {

using Handle = const IFCAnyHandle&;
using Handles = const std::vector<IFCAnyHandle>&;
using HandleSet = const std::set<IFCAnyHandle>&;

class GeometryConstructors : public ConstructorTrial {};

TEST_F(GeometryConstructors, SetTheAttributesOfPlacements) {
    tryAll({
        {"IfcCartesianPoint", overload<IFCAnyHandle(const std::vector<double>&)>(&IFCFileOwner::createCartesianPoint)},
        {"IfcDirection", &IFCFileOwner::createDirection},
        {"IfcAxis2Placement2D", &IFCFileOwner::createAxis2Placement2D},
        {"IfcAxis2Placement3D", overload<IFCAnyHandle(Handle, Handle, Handle)>(&IFCFileOwner::createAxis2Placement3D)},
        {"IfcLocalPlacement", &IFCFileOwner::createLocalPlacement},
        {"IfcCartesianTransformationOperator3D", &IFCFileOwner::createCartesianTransformationOperator3D},
    });
}

TEST_F(GeometryConstructors, SetTheAttributesOfCurvesAndProfiles) {
    tryAll({
        {"IfcPolyline", &IFCFileOwner::createPolyline},
        {"IfcPolyLoop", &IFCFileOwner::createPolyLoop},
        {"IfcCircle", &IFCFileOwner::createCircle},
        {"IfcEllipse", &IFCFileOwner::createEllipse},
        {"IfcCompositeCurve", &IFCFileOwner::createCompositeCurve},
        {"IfcCompositeCurveSegment", &IFCFileOwner::createCompositeCurveSegment},
        {"IfcArbitraryOpenProfileDef", &IFCFileOwner::createArbitraryOpenProfileDef},
        {"IfcArbitraryClosedProfileDef",
         overload<IFCAnyHandle(IFC_PROFILE_PARAMETERS, Handle)>(&IFCFileOwner::createArbitraryClosedProfileDef)},
        {"IfcArbitraryProfileDefWithVoids", &IFCFileOwner::createArbitraryProfileDefWithVoids},
        {"IfcRectangleProfileDef", &IFCFileOwner::createRectangleProfileDef},
        {"IfcCircleProfileDef", &IFCFileOwner::createCircleProfileDef},
        {"IfcCircleProfileDef", &IFCFileOwner::createProfileDef, "ProfileType ProfileName"},
        {"IfcCircleProfileDef", &IFCFileOwner::createParameterizedProfileDef, "ProfileType ProfileName Position"},
        {"IfcArbitraryClosedProfileDef",
         overload<void(Handle, IFC_PROFILE_PARAMETERS, Handle)>(&IFCFileOwner::createArbitraryClosedProfileDef),
         "ProfileType ProfileName OuterCurve"},
    });
}

TEST_F(GeometryConstructors, SetTheAttributesOfSurfacesAndSolids) {
    tryAll({
        {"IfcPlane", &IFCFileOwner::createPlane},
        {"IfcCurveBoundedPlane",
         overload<IFCAnyHandle(Handle, Handle, HandleSet)>(&IFCFileOwner::createCurveBoundedPlane)},
        {"IfcSurfaceOfLinearExtrusion", &IFCFileOwner::createSurfaceOfLinearExtrusion},
        {"IfcExtrudedAreaSolid", &IFCFileOwner::createExtrudedAreaSolid},
        {"IfcHalfSpaceSolid", overload<IFCAnyHandle(Handle, const EDMBoolean&)>(&IFCFileOwner::createHalfSpaceSolid)},
        {"IfcPolygonalBoundedHalfSpace", &IFCFileOwner::createPolygonalBoundedHalfSpace},
        {"IfcBooleanClippingResult", &IFCFileOwner::createBooleanClippingResult},
        {"IfcPlane", &IFCFileOwner::createElementarySurface, "Position"},
        {"IfcSurfaceOfLinearExtrusion", &IFCFileOwner::createSweptSurface, "SweptCurve Position"},
        {"IfcExtrudedAreaSolid", &IFCFileOwner::createSweptAreaSolid, "SweptArea Position"},
        {"IfcHalfSpaceSolid", overload<void(Handle, Handle, const EDMBoolean&)>(&IFCFileOwner::createHalfSpaceSolid),
         "BaseSurface AgreementFlag"},
        {"IfcBooleanResult", &IFCFileOwner::createBooleanResult, "Operator FirstOperand SecondOperand"},

        {"IfcFace", &IFCFileOwner::createFace},
        {"IfcFaceBound", &IFCFileOwner::createFaceBound},
        {"IfcFaceOuterBound", &IFCFileOwner::createFaceOuterBound},
        {"IfcConnectedFaceSet", &IFCFileOwner::createConnectedFaceSet},
        {"IfcClosedShell", &IFCFileOwner::createClosedShell},
        {"IfcFacetedBrep", &IFCFileOwner::createFacetedBrep},
        {"IfcFaceBasedSurfaceModel", &IFCFileOwner::createFaceBasedSurfaceModel},
        {"IfcGeometricSet", &IFCFileOwner::createGeometricSet},
        {"IfcGeometricCurveSet", &IFCFileOwner::createGeometricCurveSet},
        {"IfcPlanarExtent", &IFCFileOwner::createPlanarExtent},
        {"IfcConnectionSurfaceGeometry", &IFCFileOwner::createConnectionSurfaceGeometry},
    });
}

TEST_F(GeometryConstructors, SetTheAttributesOfRepresentations) {
    using Label = const IFCLabel&;
    tryAll({
        {"IfcGeometricRepresentationContext", &IFCFileOwner::createGeometricRepresentationContext},
        {"IfcGeometricRepresentationSubContext", &IFCFileOwner::createGeometricRepresentationSubContext},
        {"IfcShapeRepresentation", &IFCFileOwner::createShapeRepresentation},
        {"IfcStyledRepresentation", &IFCFileOwner::createStyledRepresentation},
        {"IfcProductDefinitionShape",
         overload<IFCAnyHandle(Label, Label, Handles)>(&IFCFileOwner::createProductDefinitionShape)},
        {"IfcProductDefinitionShape", &IFCFileOwner::createProductDefintionShape},
        {"IfcMaterialDefinitionRepresentation", &IFCFileOwner::createMaterialDefinitionRepresentation},
        {"IfcRepresentationMap", &IFCFileOwner::createRepresentationMap},
        {"IfcMappedItem", &IFCFileOwner::createMappedItem},
        {"IfcTopologyRepresentation", &IFCFileOwner::createStyleModel,
         "ContextOfItems RepresentationIdentifier RepresentationType Items"},
        {"IfcProductRepresentation", &IFCFileOwner::createProductRepresentation, "Name Description Representations"},
    });
}

TEST_F(GeometryConstructors, SetTheAttributesOfPresentation) {
    tryAll({
        {"IfcColourRgb", &IFCFileOwner::createColourRgb},
        {"IfcDraughtingPreDefinedCurveFont", &IFCFileOwner::createDraughtingPreDefinedCurveFont},
        {"IfcCurveStyleFontPattern", &IFCFileOwner::createCurveStyleFontPattern},
        {"IfcCurveStyleFont", &IFCFileOwner::createCurveStyleFont},
        {"IfcFillAreaStyle", &IFCFileOwner::createFillAreaStyle},
        {"IfcSurfaceStyle", &IFCFileOwner::createSurfaceStyle},
        {"IfcTextStyle", &IFCFileOwner::createTextStyle},
        {"IfcTextStyleForDefinedFont", &IFCFileOwner::createTextStyleForDefinedFont},
        {"IfcTextLiteralWithExtent", &IFCFileOwner::createTextLiteralWithExtent},
        {"IfcPresentationStyleAssignment", &IFCFileOwner::createPresentationStyleAssignment},
        {"IfcStyledItem", &IFCFileOwner::createStyledItem},
        {"IfcAnnotation", &IFCFileOwner::createAnnotation},
        {"IfcAnnotationFillArea", &IFCFileOwner::createAnnotationFillArea},
        {"IfcPresentationLayerAssignment", &IFCFileOwner::createPresentationLayerAssignment},
    });
}

// --- rules of single constructors ------------------------------------------------------------------------------------

TEST_F(GeometryConstructors, ConvertTheirArguments) {
    IFCFileOwner& f = *file;
    const IFCAnyHandle nothing;
    const IFCAnyHandle point = f.createCartesianPoint(std::vector<double>{1, 2});
    const IFCAnyHandle colour = f.createColourRgb({}, 0, 0.5, 1);
    const IFCValue length = IFCValue::createAsPositiveLengthMeasure(0.5);
    const IFCHandleOrValue neither, parameter(IFCValue::createAsParameterValue(90)), atPoint(point);
    const IFCHandleOrValue factor(IFCValue::createAsNormalisedRatioMeasure(0.25)), diffuseColour(colour);

    struct Case {
        IFCAnyHandle created;
        std::string expected;
    };
    const Case cases[] = {
        {point, "IFCCARTESIANPOINT((1.,2.))"},
        {colour, "IFCCOLOURRGB($,0.,0.5,1.)"},
        {f.createCartesianPoint(std::vector<double>{}), "IFCCARTESIANPOINT(())"},
        {f.createDirection({0, 0, 2}), "IFCDIRECTION((0.,0.,2.))"},
        {f.createPolyline({}), "IFCPOLYLINE($)"},
        {f.createCircle({}, length), "IFCCIRCLE($,0.5)"},
        {f.createTrimmedCurve({}, atPoint, parameter, false, IFCTrimmingPreference::Parameter),
         "IFCTRIMMEDCURVE($,(" + numberOf(point) + "),(IFCPARAMETERVALUE(90.)),.F.,.PARAMETER.)"},
        {f.createTrimmedCurve({}, neither, parameter, true, IFCTrimmingPreference::Cartesian),
         "IFCTRIMMEDCURVE($,(),(IFCPARAMETERVALUE(90.)),.T.,.CARTESIAN.)"},
        {f.createRectangleProfileDef(IFCProfileType::Area, {}, {}, IFCMeasureValue::create(3), {}),
         "IFCRECTANGLEPROFILEDEF(.AREA.,$,$,3.,$)"},
        {f.createCurveBoundedPlane({}, {}, std::set<IFCAnyHandle>()), "IFCCURVEBOUNDEDPLANE($,$,())"},
        {f.createFace({}), "IFCFACE($)"},
        {f.createHalfSpaceSolid({}, {}), "IFCHALFSPACESOLID($,$)"},
        {f.createBooleanClippingResult(IFCBooleanOperator::Difference, {}, {}),
         "IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,$,$)"},

        {f.createGeometricRepresentationSubContext("Body", "Model", {}, 0, IFCGeometricProjection::PlanView, {}),
         "IFCGEOMETRICREPRESENTATIONSUBCONTEXT('Body','Model',*,*,*,*,$,0.,.PLAN_VIEW.,$)"},
        {f.createProductDefinitionShape(nothing), "IFCPRODUCTDEFINITIONSHAPE($,$,$)"},

        {f.createCurveStyle({}, {}, length, colour),
         "IFCCURVESTYLE($,$,IFCPOSITIVELENGTHMEASURE(0.5)," + numberOf(colour) + ")"},
        {f.createFillAreaStyleHatching({}, IFCHandleOrValue(length), {}, {}, IFCValue::createAsPlaneAngleMeasure(45)),
         "IFCFILLAREASTYLEHATCHING($,IFCPOSITIVELENGTHMEASURE(0.5),$,$,45.)"},
        {f.createSurfaceStyleRendering(colour, IFCValue::createAsNormalisedRatioMeasure(0.75), diffuseColour, factor,
                                       neither, neither, factor, 0, IFCReflectanceMethod::Phong),
         "IFCSURFACESTYLERENDERING(" + numberOf(colour) + ",0.75," + numberOf(colour) +
             ",IFCNORMALISEDRATIOMEASURE(0.25),$,$,IFCNORMALISEDRATIOMEASURE(0.25),IFCSPECULAREXPONENT(0.),.PHONG.)"},
        {f.createTextStyleFontModel("Notes", {"Arial", "Helvetica"}, {}, {}, {}, IFCMeasureValue::create(2)),
         "IFCTEXTSTYLEFONTMODEL('Notes',('Arial','Helvetica'),$,$,$,IFCPOSITIVELENGTHMEASURE(2.))"},
        {f.createTextStyleFontModel({}, {}, {}, {}, {}, {}), "IFCTEXTSTYLEFONTMODEL($,$,$,$,$,$)"},
    };
    for (const Case& c : cases) EXPECT_EQ(recordOf(c.created), c.expected);
}

TEST_F(GeometryConstructors, MostlyRequireATransaction) {
    const IFCAnyHandle axes = file->createAxis2Placement3D();
    const IFCAnyHandle placement = file->createLocalPlacement({}, axes);
    EXPECT_EQ(file->create3DAxisFromLocalPlacement(placement), axes);
    transaction.commit();
    const std::function<void()> refused[] = {
        [&] {
            file->createCartesianPoint(std::vector<double>{1, 2});
        },
        [&] { file->createCartesianPoint(XYZ(1, 2, 3)); },
        [&] { file->createAxis2Placement3D(); },
        [&] { file->create3DAxisFromLocalPlacement(placement); },
        [&] { file->createCurveBoundedPlane(std::vector<XYZ>{}, {}); },
        [&] { file->createShapeRepresentation({}, {}, {}, {}); },
        [&] { file->createColourRgb({}, 0, 0, 0); },
    };
    const int before = count(IFCEntityType::IfcRepresentationItem);
    for (const auto& create : refused)
        EXPECT_REFUSED(create(), InvalidOperationException, "A transaction is required for this operation.");
    EXPECT_EQ(count(IFCEntityType::IfcRepresentationItem), before);
    EXPECT_TRUE(file->createProductDefintionShape({}, {}, {}).hasValue());
}

}    // namespace
