// If an external exporter passes null, an exception names the argument.
#include <functional>

#include "ExporterIFCUtils.h"
#include "IFCExportBodyParams.h"
#include "IFCFamilyInstanceExtrusion.h"
#include "host/base/Exceptions.h"
#include "host/elements/spaces/RoomElem.h"
#include "tests/module/export/session/OpenExport.h"

namespace {

class NullArguments : public OpenExport {
protected:
    // Returns the open session for ExporterIFC, null for pointers, and an empty value for everything else.
    template <class T>
    decltype(auto) makeArgument() {
        using Plain = std::remove_cvref_t<T>;
        if constexpr (std::is_same_v<Plain, ExporterIFC>) return (exporter);
        else if constexpr (std::is_reference_v<T>) return empty<Plain>();
        else return T{};
    }
    template <class T>
    static T& empty() {
        static T value{};
        return value;
    }
    template <class Result, class... Arguments>
    std::string getExceptionMessage(Result (*function)(Arguments...)) {
        try {
            function(makeArgument<Arguments>()...);
            return "nothing";
        } catch (const ArgumentNullException& exception) {
            return AString(exception.what()).toUtf8();
        }
    }
};

TEST_F(NullArguments, AreNamedInExceptions) {
    using U = ExporterIFCUtils;
    const IFCTransaction transaction(file);
#define ROW(function, argument) \
    { #function, getExceptionMessage(&U::function), argument }
    struct Row {
        const char* function;
        std::string message;
        const char* argument;
    };
    // clang-format off
    const Row rows[] = {
        ROW(computeRoofProjectedArea,         "pElem"),
        ROW(getRoomBoundaryAsCurveLoopArray,  "spatialElement"),
        ROW(getLegacyCurtainSubElements,      "element"),
        ROW(getTransformForDoorOrWindow,      "familyInstance"),
        ROW(getIFCClassName,                  "element"),
        ROW(getIFCType,                       "element"),
        ROW(createBodyRepresentation,         "element"),
        ROW(exportSharedShapes,               "familyInstance"),
        ROW(createMappedShape,                "familyInstance"),
        ROW(createTypeObject,                 "element"),
        ROW(getLegacyStairOrRampComponents,   "element"),
        ROW(isWallJoinedToTop,                "wall"),
        ROW(getWallBaseOffset,                "wall"),
        ROW(getWallHeightDirection,           "wall"),
        ROW(hasElevationProfile,              "pVWall"),
        ROW(getWallTrimmedCurve,              "pVWall"),
        ROW(isWallBaseRectangular,            "wall"),
        ROW(isCurveLoopConvexWithOpenings,    "inputCurveLoop"),
        ROW(getConnectedWalls,                "pWallElem"),
        ROW(getAttachedColumns,               "pWallElem"),
        ROW(getGeometryFromInplaceWall,       "pFamInstWallElem"),
        ROW(createCurtainWallPropertySet,     "pElem"),
        ROW(createColumnPropertySet,          "pElem"),
        ROW(createCoveringPropertySet,        "elem"),
        ROW(createSitePropertySet,            "pElem"),
        ROW(createWallBaseQuantities,         "pElem"),
        ROW(createNonCOBIERoomQuantities,     "roomElem"),
        ROW(createAlternateGUID,              "pElement"),
        ROW(createParameterSetGUID,           "pElement"),
        ROW(createProjectLevelGUID,           "document"),
        ROW(endExportInternal,                "exporterIFC"),
        ROW(updateBuildingPlacement,          "exporterIFC"),
        ROW(getFamilyName,                    "elemType"),
        ROW(getOriginalSymbol,                "familyInstance"),
        ROW(usesInstanceGeometry,             "familyInstance"),
        ROW(getRebarGeometry,                 "rebar"),
        ROW(getMinSymbolHeight,               "symbol"),
        ROW(areSolidsEqual,                   "first"),
    };
    // clang-format on
#undef ROW
    for (const Row& row : rows) EXPECT_THAT(row.message, ::testing::HasSubstr(row.argument)) << row.function;
}

TEST_F(NullArguments, OfOverloadsAreReportedWithTheirFunction) {
    using U = ExporterIFCUtils;
    const IFCTransaction transaction(file);
    const Exporter& currentExporter = exporter.getCurrentExporter();
    IFCAnyHandle handle;
    Plane plane;
    struct Row {
        const char* function;
        std::function<void()> call;
        const char* argument;
    };
#define CALL(function, argument, ...)                                \
    {                                                                \
        #function, [&] { (void)U::function(__VA_ARGS__); }, argument \
    }
    // clang-format off
    const Row rows[] = {
        CALL(exportCurtainElement,             "element",          exporter, nullptr, nullptr),
        CALL(exportCurtainElement,             "element",          currentExporter, nullptr, nullptr, nullptr),
        CALL(exportFamilyInstanceElement,      "element",          exporter, nullptr, nullptr),
        CALL(exportFamilyInstanceElement,      "element",          currentExporter, nullptr, nullptr, nullptr),
        CALL(exportFilledRegionElement,        "filledRegion",     exporter, nullptr, nullptr),
        CALL(exportFilledRegionElement,        "filledRegion",     currentExporter, nullptr, nullptr, nullptr),
        CALL(exportTextNoteElement,            "element",          exporter, nullptr, nullptr),
        CALL(exportTextNoteElement,            "element",          currentExporter, nullptr, nullptr, nullptr),
        CALL(exportSiteSurfaceElement,         "siteSurface",      currentExporter, nullptr, nullptr, nullptr),
        CALL(exportSweepHostElement,           "element",          exporter, nullptr, nullptr),
        CALL(exportSweepHostElement,           "element",          currentExporter, nullptr, nullptr, nullptr),
        CALL(exportWallSweepElement,           "element",          currentExporter, nullptr, nullptr, nullptr),
        CALL(exportRoomElement,                "roomElem",         exporter, nullptr, nullptr),
        CALL(exportRoomElement,                "roomElem",         currentExporter, nullptr, nullptr),
        CALL(exportHostObject,                 "hostObject",       exporter, nullptr, nullptr, ElementId(), IFCLayerSetDirection::Axis2),
        CALL(exportHostObject,                 "hostObject",       exporter, nullptr, nullptr, nullptr, IFCLayerSetDirection::Axis2),
        CALL(exportRoofAsContainer,            "pRoofBase",        exporter, {}, nullptr, nullptr),
        CALL(exportRoofAsContainer,            "pRoofBase",        exporter, {}, nullptr, nullptr, nullptr),
        CALL(exportSlabAsExtrusion,            "pCeilingAndFloor", exporter, nullptr, nullptr, handle, nullptr, nullptr, nullptr, nullptr),
        CALL(exportSlabAsExtrusion,            "pCeilingAndFloor", exporter, nullptr, nullptr, nullptr, handle, nullptr, nullptr, nullptr, nullptr, plane),
        CALL(exportFamilyInstanceAsExtrusion,  "familyInstance",   exporter, nullptr, false, nullptr, ElementId(), nullptr),
        CALL(correctCurveLoopOrientation,      "pExtrusionLoops",  static_cast<Arr<CurveLoop>*>(nullptr), nullptr, XYZ()),
        CALL(correctCurveLoopOrientation,      "pExtrusionLoops",  static_cast<Arr<CurveLoop*>*>(nullptr), nullptr, XYZ()),
        CALL(getLegacyStairsProperties,        "pElement",         exporter, nullptr),
        CALL(getLegacyStairsProperties,        "pElement",         exporter, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr),
        CALL(getLoopsFromTopBottomFace,        "wall",             nullptr),
        CALL(getLoopsFromTopBottomFace,        "wall",             exporter, nullptr),
        CALL(canExportWallGeometryAsExtrusion, "element",          nullptr),
        CALL(canExportWallGeometryAsExtrusion, "element",          nullptr, nullptr),
        CALL(isWallCompletelyClipped,          "pVWall",           nullptr, nullptr),
        CALL(isWallCompletelyClipped,          "pVWall",           nullptr, exporter, nullptr),
        CALL(addClippingsToBaseExtrusion,      "wall",             exporter, nullptr, nullptr, handle, nullptr),
        CALL(addClippingsToBaseExtrusion,      "wall",             exporter, nullptr, XYZ(), nullptr, nullptr, handle, nullptr),
    };
    // clang-format on
#undef CALL
    for (const Row& row : rows) {
        SCOPED_TRACE(row.function);
        try {
            row.call();
            ADD_FAILURE() << "no exception";
        } catch (const ArgumentNullException& exception) {
            EXPECT_THAT(AString(exception.what()).toUtf8(), ::testing::HasSubstr(row.argument));
            EXPECT_TRUE(exception.getFunctionId().qualifiedName().ends_with(row.function))
                << exception.getFunctionId().qualifiedName();
        }
    }
}

}    // namespace
