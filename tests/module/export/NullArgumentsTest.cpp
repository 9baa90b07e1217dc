// External exporters are told by name which pointer they forgot, before anything is written.
#include "ExporterIFCUtils.h"
#include "IFCExportBodyParams.h"
#include "IFCFamilyInstanceExtrusion.h"
#include "host/base/Exceptions.h"
#include "host/elements/spaces/RoomElem.h"
#include "tests/module/export/session/OpenExport.h"

namespace {

class NullArguments : public OpenExport {
protected:
    // Null for pointers, the session for what wants one, and something empty for everything else.
    template <class T> decltype(auto) make() {
        using Plain = std::remove_cvref_t<T>;
        if constexpr (std::is_same_v<Plain, ExporterIFC>) return (exporter);
        else if constexpr (std::is_reference_v<T>) return empty<Plain>();
        else return T{};
    }
    template <class T> static T& empty() {
        static T value{};
        return value;
    }
    template <class Result, class... Arguments> std::string findMissing(Result (*function)(Arguments...)) {
        try {
            function(make<Arguments>()...);
            return "nothing";
        } catch (const ArgumentNullException& refusal) {
            return AString(refusal.what()).toUtf8();
        }
    }
};

TEST_F(NullArguments, AreNamed) {
    using U = ExporterIFCUtils;
    const IFCTransaction transaction(file);
#define ROW(function, argument) {#function, findMissing(&U::function), argument}
    struct Row { const char* function; std::string refusal; const char* argument; };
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
    for (const Row& row : rows) EXPECT_THAT(row.refusal, ::testing::HasSubstr(row.argument)) << row.function;
}

}  // namespace
