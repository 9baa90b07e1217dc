// A document with a level and a wall type, and functions that add or measure elements.
#pragma once

#include <gtest/gtest.h>

#include "host/document/display/GGroup.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Transaction.h"
#include "host/elements/components/ImportSymbol.h"
#include "host/elements/shells/Openings.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"

struct Building {
    ADocument document;
    Level& level = document.add(std::make_unique<Level>("Ground floor", 10));
    BasicWallType& type = document.add(std::make_unique<BasicWallType>(1));

    VWall& addWall(std::unique_ptr<GCurve> curve, double height = 8) {
        return *makeNewWall(document, std::move(curve), type.getId(), level.getId(), height);
    }
    VWall& addWall(const XYZ& from, const XYZ& to, double height = 8) {
        return addWall(std::make_unique<GLine>(from, to), height);
    }

    Element& addPrism(const CurveLoop& outline, const XYZ& direction, double depth) {
        auto solid = std::make_unique<Geometry>();
        EXPECT_EQ(solid->extrudeCurveLoops({&outline, 1}, direction, depth), 0);
        auto graphics = std::make_unique<GRep>();
        graphics->attachSubNode(std::move(solid));
        return *createImportSymbolAndInstance(document, "Prism", OST_GenericModel, std::move(graphics));
    }
    void subtractPrism(const HostObj& host, const CurveLoop& outline, const XYZ& direction, double depth) {
        EXPECT_EQ(voidElementForIFC(document, addPrism(outline, direction, depth).getId(), host.getId()), 0);
    }
};

inline double volumeOf(const Element& element) {
    return element.getGeometry() ? element.getGeometry()->getVolume() : 0;
}

// Returns the volume within the triangles, and checks that they are watertight. Returns 0 if there is no geometry.
inline double meshVolumeOf(const Element& element) {
    if (!element.getGeometry()) return 0;
    EXPECT_FALSE(element.getGeometry()->isGeometryOpen());
    EXPECT_TRUE(element.getGeometry()->getFacets().getBoundaries().empty());
    return element.getGeometry()->getFacets().getVolume();
}

inline void expectBox(const Element& element, const XYZ& min, const XYZ& max, double tolerance = 1e-9) {
    BBox box;
    ASSERT_TRUE(element.getGeometry());
    ASSERT_EQ(element.getGeometry()->computeBBoxes(box), 0);
    for (int i : {0, 1, 2}) {
        EXPECT_NEAR(box.min[i], min[i], tolerance) << "axis " << i;
        EXPECT_NEAR(box.max[i], max[i], tolerance) << "axis " << i;
    }
}

inline double areaOf(const Element& element) { return element.getParameterValue(HOST_AREA_COMPUTED)->asDouble(); }
