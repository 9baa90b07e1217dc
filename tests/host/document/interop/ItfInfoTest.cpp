#include <gtest/gtest.h>

#include "host/document/interop/ItfFilter.h"
#include "tests/SimpleGeometry.h"

namespace {

void expectPoint(const XYZ& actual, const XYZ& expected) {
    EXPECT_TRUE(vecAlmostEqual(actual, expected)) << actual.x << ' ' << actual.y << ' ' << actual.z;
}

}    // namespace

TEST(ItfImportInfo, ConvertsFileUnitsToFeet) {
    ItfImportExportInfo common;
    common.setLinearScale(1 / 0.3048);    // a file in metres
    ItfImportInfo info(common);
    info.pushTrf(Trf::translation({3.048, 0, 0}));
    info.pushTrf({kY, -kX, kZ, {0, 3.048, 0}});    // a quarter turn within the first transform
    expectPoint(info.transformPointIfNecessary({0.3048, 0, 0}), {10, 11, 0});
    expectPoint(info.transformVectorIfNecessary({2, 0, 0}), {0, 2, 0});

    // Unlike transformVectorIfNecessary, transformVectorIfNecessary2 applies the scale of a transform.
    info.pushTrf({kX * 2, kY * 2, kZ * 2, {}});
    expectPoint(info.transformVectorIfNecessary({1, 0, 0}), {0, 1, 0});
    expectPoint(info.transformVectorIfNecessary2({1, 0, 0}), {0, 2, 0});
    info.popTrf();
    info.popTrf();
    expectPoint(info.transformPointIfNecessary({0, 0, 0}), {10, 0, 0});
}

TEST(ItfExportInfo, ConvertsFeetToFileUnits) {
    ItfImportExportInfo common;
    common.setLinearScale(304.8);    // a file in millimetres
    ItfExportInfo info(common);
    info.pushTransform(Trf::translation({0, 0, -10}));    // to a storey at a height of 10 ft
    info.pushTransform({kY, -kX, kZ, {5, 0, 0}});         // places the symbol of an instance
    expectPoint(info.projectIfNecessary({1, 0, 12}, false), {5 * 304.8, 304.8, 2 * 304.8});
    expectPoint(info.projectIfNecessary(kX, true), kY);
    info.popTransform();
    info.popTransform();
    info.popTransform();    // one too many does no harm
    expectPoint(info.projectIfNecessary({1, 0, 0}, false), {304.8, 0, 0});
}

TEST(ExportLayerTable, IgnoresCase) {
    ExportLayerTable table;
    table.set("Doors", "", -1, {"IfcDoor", ""});
    table.set("Doors", "Hardware", -1, {"IfcDiscreteAccessory", "HANDLE"});
    ExportLayerInfo info;
    EXPECT_TRUE(table.lookup("DOORS", "hardware", -1, info));
    EXPECT_EQ(info.getIFCClass(), "IfcDiscreteAccessory");
    EXPECT_EQ(info.getPredefinedType(), "HANDLE");
    EXPECT_FALSE(table.lookup("Doors", "Glass", -1, info));
    EXPECT_FALSE(table.lookup("Doors", "", 7, info));
}
