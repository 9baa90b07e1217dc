// A prism as programs write it that know faces alone:
//
//   const std::string text = writePrismOfFaces(1000, {{0, 0, 0}, {4, 0, 0}, {4, 0.2, 0}, {0, 0.2, 0}}, {0, 0, 2.5});
//
// #1000 is the solid. Its parts take the numbers behind it.
#pragma once

#include <string>
#include <vector>

#include "host/geometry/curves/XYZ.h"

inline std::string writePrismOfFaces(int solid, const std::vector<XYZ>& outline, const XYZ& path) {
    std::string text, faces;
    int last = solid + 1;
    const auto add = [&](const std::string& entity) { return text += "#" + std::to_string(++last) + "=" + entity + ";", "#" + std::to_string(last); };
    const auto addFace = [&](const std::vector<std::string>& corners) {
        std::string points;
        for (const std::string& corner : corners) points += (points.empty() ? "" : ",") + corner;
        faces += (faces.empty() ? "" : ",") + add("IFCFACE((" + add("IFCFACEOUTERBOUND(" + add("IFCPOLYLOOP((" + points + "))") + ",.T.)") + "))");
    };
    std::vector<std::string> ends[2];
    for (int end : {0, 1})
        for (const XYZ& corner : outline) {
            const XYZ p = corner + path * end;
            ends[end].push_back(add("IFCCARTESIANPOINT((" + std::to_string(p.x) + "," + std::to_string(p.y) + "," + std::to_string(p.z) + "))"));
        }
    for (const auto& end : ends) addFace(end);
    for (std::size_t i = 0, n = outline.size(); i < n; ++i) {
        addFace({ends[0][i], ends[0][(i + 1) % n], ends[1][(i + 1) % n]});    // triangles, as many programs have them
        addFace({ends[0][i], ends[1][(i + 1) % n], ends[1][i]});
    }
    return text + "#" + std::to_string(solid) + "=IFCFACETEDBREP(#" + std::to_string(solid + 1) + ");#" + std::to_string(solid + 1) + "=IFCCLOSEDSHELL((" + faces + "));";
}

// The same as #60 of ProductFile.
inline std::string writeBlockOfFaces(int solid) { return writePrismOfFaces(solid, {{0, 0, 0}, {4, 0, 0}, {4, 0.2, 0}, {0, 0.2, 0}}, {0, 0, 2.5}); }
