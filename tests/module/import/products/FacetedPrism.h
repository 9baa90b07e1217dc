// Returns the records of a prism that is written as a solid of flat faces, as many programs do:
//
//   const std::string text = writePrismOfFaces(1000, {{0, 0, 0}, {4, 0, 0}, {4, 0.2, 0}, {0, 0.2, 0}}, {0, 0, 2.5});
//
// #1000 is the solid. Its parts have the numbers after it.
#pragma once

#include <string>
#include <vector>

#include "host/geometry/curves/XYZ.h"

// The hole, if any, is drawn in the plane of the outline, and goes right through the prism.
inline std::string writePrismOfFaces(int solid, const std::vector<XYZ>& outline, const XYZ& extrusion,
                                     const std::vector<XYZ>& hole = {}) {
    std::string text, faces;
    int lastNumber = solid + 1;
    const auto add = [&](const std::string& entity) {
        const std::string id = "#" + std::to_string(++lastNumber);
        text += id + "=" + entity + ";";
        return id;
    };
    const auto addBound = [&](const char* kind, const std::vector<std::string>& corners) {
        std::string points;
        for (const std::string& corner : corners) points += (points.empty() ? "" : ",") + corner;
        return add(kind + ("(" + add("IFCPOLYLOOP((" + points + "))") + ",.T.)"));
    };
    const auto addFace = [&](const std::string& bounds) {
        faces += (faces.empty() ? "" : ",") + add("IFCFACE((" + bounds + "))");
    };
    std::vector<std::string> outer[2], inner[2];
    for (int end : {0, 1})
        for (const auto& [points, corners] : {std::pair(&outline, &outer[end]), std::pair(&hole, &inner[end])})
            for (const XYZ& point : *points) {
                const XYZ p = point + extrusion * end;
                corners->push_back(add("IFCCARTESIANPOINT((" + std::to_string(p.x) + "," + std::to_string(p.y) + "," +
                                       std::to_string(p.z) + "))"));
            }
    for (int end : {0, 1}) {
        const std::string bound = addBound("IFCFACEOUTERBOUND", outer[end]);
        addFace(hole.empty() ? bound : bound + "," + addBound("IFCFACEBOUND", inner[end]));
    }
    for (const auto* ends : {outer, inner})
        for (std::size_t i = 0, n = ends[0].size(); i < n; ++i) {    // triangles, as many programs write them
            addFace(addBound("IFCFACEOUTERBOUND", {ends[0][i], ends[0][(i + 1) % n], ends[1][(i + 1) % n]}));
            addFace(addBound("IFCFACEOUTERBOUND", {ends[0][i], ends[1][(i + 1) % n], ends[1][i]}));
        }
    return text + "#" + std::to_string(solid) + "=IFCFACETEDBREP(#" + std::to_string(solid + 1) + ");#" +
           std::to_string(solid + 1) + "=IFCCLOSEDSHELL((" + faces + "));";
}

// Returns the entities of an IfcFacetedBrep with the shape of the block #60 in ProductFile.
inline std::string writeBlockOfFaces(int solid) {
    return writePrismOfFaces(solid, {{0, 0, 0}, {4, 0, 0}, {4, 0.2, 0}, {0, 0.2, 0}}, {0, 0, 2.5});
}
