// A cache for shapes that a file defines once and shows many times. Call it instead of the reader:
//
//   return session.getShapeCache().read(representation, session, target, &readItems);
//
// A shape is cached when it is read for the second time, and copied from then on. One that is only shown, and never
// edited, cut or measured, is cached at once and becomes instances. If a shape is tilted or stretched differently, it
// is read again, since readers may treat it differently.
#pragma once

#include <list>
#include <unordered_map>

#include "module/import/shapes/ProductShape.h"
#include "module/import/shapes/RepresentationReader.h"
#include "module/import/shapes/curves/Curves.h"

class ShapeCache {
public:
    using Reader = Err (*)(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target);

    // Does the same as the reader, but copies the shape if it is cached.
    Err read(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target, Reader reader);

    // Copies or reads an outline (a profile or curve) that several solids may share. It is read in its own coordinate
    // system and then placed. If the coordinate system around it scales, it is read each time instead.
    using OutlineReader = Err (*)(const IFCAnyHandle& outline, ImportSession& session, std::vector<CurveLoops>& areas);
    Err readOutline(const IFCAnyHandle& outline, ImportSession& session, std::vector<CurveLoops>& areas,
                    OutlineReader reader);
    // Records that an outline is used. Returns false the first time, because an outline that only one solid has needn't
    // be kept.
    bool registerUse(const IFCAnyHandle& outline) { return !outlines_.try_emplace(outline.stepId()).second; }
    // Returns true if all loops are known to be closed, and not to cross themselves or each other. This is checked for
    // a profile's second solid, and the result holds for all later ones.
    bool validateIfReused(const IFCAnyHandle& profile, const std::vector<CurveLoops>& areas, ImportSession& session);

private:
    // All that affects the result, apart from the file.
    struct ReadingContext {
        Trf frame;    // in feet
        XYZ axisScales;
        double viewScale;
        bool isDrawn, isRecorded, noMeshForLargeShells;
        ExtrusionRules rules;

        ReadingContext(ImportSession& session, const ShapeTarget& target);
        friend bool operator==(const ReadingContext&, const ReadingContext&) = default;
        // Returns the transform from the earlier frame to this one, or nothing if the shape must be read again.
        std::optional<Trf> findMove(const ReadingContext& earlier) const;
    };
    struct CachedShape {
        Err result = 0;
        AString reason{};
        int readings = 0;    // how many readings a copy counts as; see ReadingGuard
        ProductShape shape{};
    };
    struct Variant {
        ReadingContext context;
        std::optional<CachedShape> cachedShape{};    // no value until the shape is kept
    };

    static CachedShape readShape(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target,
                                 Reader reader);
    static Err readAndKeep(Variant& variant, const ReadingContext& context, const IFCAnyHandle& representation,
                           ImportSession& session, const ShapeTarget& target, Reader reader);
    static Err add(CachedShape cached, const ShapeTarget& target);

    std::unordered_map<int, std::list<Variant>> shapes_;    // by the numbers of representations in the file
    std::unordered_map<int, std::vector<CurveLoops>> outlines_;
    std::unordered_map<int, std::optional<bool>> profileValidity_;
};
