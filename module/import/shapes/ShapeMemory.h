// Shapes that a file holds once and shows many times. Who shows one asks here first:
//
//   return session.getShapeMemory().read(representation, session, target, &readItems);
//
// What comes again is kept, and copied from then on. What nobody is going to change is kept at once, and shown by
// instances. What readers make of a shape depends on the way it stands, so one that leans or is stretched otherwise
// than before is read anew.
#pragma once

#include <list>
#include <unordered_map>

#include "module/import/shapes/ProductShape.h"
#include "module/import/shapes/RepresentationReader.h"
#include "module/import/shapes/curves/Curves.h"

class ShapeMemory {
public:
    using Reader = Err (*)(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target);

    // Answers what the reader would, and puts into the target what that would put there.
    Err read(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target, Reader reader);

    // The same for an outline, a profile or a curve, which many solids have in common. It is read in a frame of its
    // own, and placed.
    using OutlineReader = Err (*)(const IFCAnyHandle& outline, ImportSession& session, std::vector<CurveLoops>& areas);
    Err readOutline(const IFCAnyHandle& outline, ImportSession& session, std::vector<CurveLoops>& areas,
                    OutlineReader reader);
    // Whether somebody asked the same before. What only one solid has needn't be kept.
    bool comesAgain(const IFCAnyHandle& outline) { return !outlines_.try_emplace(outline.stepId()).second; }
    // True when it is known that all loops are closed, and none crosses itself or another. It's found out for a
    // profile's second solid, and holds for all others.
    bool isSound(const IFCAnyHandle& profile, const std::vector<CurveLoops>& areas, ImportSession& session);

private:
    // All that readers heed beside the file.
    struct Circumstances {
        Trf frame;    // in feet
        XYZ axisScales;
        double viewScale;
        bool isDrawn, isRecorded, noMeshForLargeShells;
        ExtrusionRules rules;

        Circumstances(ImportSession& session, const ShapeTarget& target);
        friend bool operator==(const Circumstances&, const Circumstances&) = default;
        // How a shape of then gets where it is now. Nothing when it must be read anew.
        std::optional<Trf> findMove(const Circumstances& then) const;
    };
    struct Made {
        Err result = 0;
        AString reason{};
        int readings = 0;    // that a copy counts for
        ProductShape shape{};
    };
    struct Known {
        Circumstances circumstances;
        std::optional<Made> made{};    // since it was read a second time
    };

    static Made make(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target,
                     Reader reader);
    static Err makeAndKeep(Known& known, const Circumstances& now, const IFCAnyHandle& representation,
                           ImportSession& session, const ShapeTarget& target, Reader reader);
    static Err add(Made made, const ShapeTarget& target);

    std::unordered_map<int, std::list<Known>> shapes_;    // by the numbers of their representations
    std::unordered_map<int, std::vector<CurveLoops>> outlines_;
    std::unordered_map<int, std::optional<bool>> soundProfiles_;
};
