// Describes two-dimensional curves of a file.
#pragma once

#include <gtest/gtest.h>

#include "IFCHandleOrValue.h"
#include "module/common/NamedAttributes.h"

// Returns "line 0,0 4,0 4,3 0,0 closed" or "arc 0..180, line 4,0 0,0 reversed", for example. A line counts as closed if
// its first and last point are the same entity. The text of a composite curve that isn't closed ends with ", open".
inline std::string describe(const IFCAnyHandle& curve) {
    if (!curve.hasValue()) return "nothing";
    const auto number = [](double value) {
        return AString::format("%g", std::abs(value) < 1e-9 ? 0. : value).toUtf8();
    };
    if (curve.isTypeOf("IfcPolyline")) {
        std::vector<IFCAnyHandle> points;
        curve.get("Points", points);
        std::string text = "line";
        for (const IFCAnyHandle& point : points)
            text += " " + number(getCoordinates(point)[0]) + "," + number(getCoordinates(point)[1]);
        return points.front() == points.back() ? text + " closed" : text;
    }
    if (curve.isTypeOf("IfcTrimmedCurve")) {
        const auto trim = [&](const char* name) {
            std::vector<IFCHandleOrValue> trims;
            curve.get(name, trims);
            return number(trims.at(0).getValue().getEDMVal()->asDouble());
        };
        return (curve.get("BasisCurve").isTypeOf("IfcCircle") ? "arc " : "ellipse ") + trim("Trim1") + ".." +
               trim("Trim2");
    }
    if (!curve.isTypeOf("IfcCompositeCurve")) return curve.getTypeName().toUtf8();
    std::vector<IFCAnyHandle> segments;
    curve.get("Segments", segments);
    std::string text;
    for (const IFCAnyHandle& segment : segments) {
        EXPECT_TRUE(segment == segments.back() || segment.getEnum("Transition") == "CONTINUOUS");
        EXPECT_TRUE(segment.get("ParentCurve").isType(IFCEntityType::IfcBoundedCurve));
        bool sameSense = false;
        segment.get("SameSense", sameSense);
        text += (text.empty() ? "" : ", ") + describe(segment.get("ParentCurve")) + (sameSense ? "" : " reversed");
    }
    return segments.back().getEnum("Transition") == "CONTINUOUS" ? text : text + ", open";
}
