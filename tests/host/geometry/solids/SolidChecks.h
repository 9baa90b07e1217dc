// Makes simple solids, and checks what holds for every solid.
#pragma once

#include <gtest/gtest.h>

#include "host/geometry/solids/Geometry.h"
#include "tests/SimpleGeometry.h"

// The loops are extruded in one call, so an outline can be passed together with its holes. A
// failed extrusion is reported, but the solid is returned anyway and the calling test goes on with
// it.
inline std::unique_ptr<Geometry> prism(const std::vector<CurveLoop>& loops, double height) {
    auto solid = std::make_unique<Geometry>();
    EXPECT_EQ(solid->extrudeCurveLoops(loops, kZ, height, 99), 0);
    return solid;
}

// Both corners are absolute, while rectangle() and prism() take sizes. From (1, 1, 0) to (3, 4, 2)
// gives a rectangle of 2 x 3 at z = 0, extruded by 2.
inline std::unique_ptr<Geometry> box(const XYZ& from, const XYZ& to) {
    return prism({rectangle(from.x, from.y, to.x - from.x, to.y - from.y, from.z)}, to.z - from.z);
}

// Checks that each edge has two faces, that the triangles are watertight, and that all faces point outwards.
inline void expectValidSolid(const Geometry& solid) {
    EXPECT_FALSE(solid.isGeometryOpen());
    for (const Edge& edge : solid.edges()) {
        // The ASSERT leaves this function before a missing face is dereferenced below. It does not
        // end the test that called it.
        ASSERT_TRUE(edge.getFace(0) && edge.getFace(1));
        EXPECT_NE(edge.getFace(0), edge.getFace(1));
        EXPECT_EQ(edge.getOtherFace(*edge.getFace(0)), edge.getFace(1));
    }
    const FacetedTopology& facets = solid.getFacets();
    EXPECT_TRUE(facets.getBoundaries().empty());
    EXPECT_GT(facets.getVolume(), 0);
    // Triangles only approximate curved faces, hence the tolerance of one percent here and for the
    // areas below.
    EXPECT_NEAR(facets.getVolume(), solid.getVolume(), 0.01 * solid.getVolume());
    for (const Face& face : solid.faces()) {
        SCOPED_TRACE(testing::Message() << "face " << face.getId());
        double area = 0;
        const XYZ normal = face.getOutwardNormal();
        for (const Triangle& t : face.getTriangles()) {
            const XYZ a = facets.points[t[0]], b = facets.points[t[1]], c = facets.points[t[2]];
            // The length of the cross product is twice the area of the triangle. For a unit
            // normal, its dot product with the cross product reaches the same value when both
            // point the same way, so 0.999 allows about 2.6 degrees between them and 0.9 about 26.
            const double doubledArea = vecLength(vecCross(b - a, c - a));
            EXPECT_GT(doubledArea, 1e-9);
            if (UV at; face.isPlanar()) {
                EXPECT_GT(vecDot(vecCross(b - a, c - a), normal), 0.999 * doubledArea);
            } else if (face.getSurface().projectPntToSurf((a + b + c) / 3, at) == 0) {
                // The normal of the surface does not depend on which side the solid is, so it is
                // turned around for reversed faces. If the centre of a triangle cannot be
                // projected, its direction is not checked, but its area still counts.
                const XYZ outwards = face.getSurface().evaluate(at).normal * (face.isReversed() ? -1. : 1.);
                EXPECT_GT(vecDot(vecCross(b - a, c - a), outwards), 0.9 * doubledArea);
            }
            area += doubledArea / 2;
        }
        EXPECT_NEAR(area, face.getArea(), 0.01 * face.getArea());
        // Outlines run counter-clockwise about the outward normal, and holes clockwise.
        if (face.isPlanar()) {
            for (int i = 0; i < face.numLoops(); ++i)
                EXPECT_EQ(convertEdgeLoopToCurveLoop(face.getLoop(i)).isCCW(normal), face.getLoop(i).shouldBeCCW());
        }
    }
}
