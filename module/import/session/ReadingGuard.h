// Keeps files from sending the import in circles: a curve that is trimmed from itself, a product that is part of its
// own part, maps that hold two maps each, forty deep. Every reader that may meet its own kind again opens a scope
// first:
//
//   const ReadingScope reading(session, Reading::Curve, curve);
//   if (!reading) return kNotImported;    // the user has been told
#pragma once

#include <unordered_set>
#include <vector>

#include "IFCAnyHandle.h"

class ImportSession;

// A product may rightly be looked at for its category while it is being imported, so each purpose has its own circle.
enum class Reading { Spatial, Product, Category, Item, Curve, Profile, Unit, Property };

class ReadingGuard {
public:
    // Deeper than any building, and safe on a stack of 8 MB.
    static constexpr std::size_t kMaxDepth = 250;
    // How often one product may read again what it has read already, as the shapes of maps are, and properties of
    // properties. What doubles needs depth to become much, and stands with all their seats have two or three maps
    // inside each other.
    static constexpr int kMaxRepeats = 100'000, kMaxShallowRepeats = 600'000, kShallow = 4;

    bool enter(Reading what, const IFCAnyHandle& entity);
    void leave();
    // Whether it alone took more than half of what a product may read. What came of it is incomplete, and
    // may be enormous.
    bool isEndless(const IFCAnyHandle& entity) const { return endless_.contains(entity); }
    // Copies of what was read before count like readings of it, but are held apart: a product that may not copy any
    // more can still read.
    bool allowCopy(int readings);
    int getReadings() const { return budgets_.back().all; }    // of this product so far, with what it copied
    int getRefusals() const { return refusals_; }              // in this import
    // The user hears of each entity once, and only of the first that a product can't afford.
    bool isNewlyRefused(const IFCAnyHandle& entity);

private:
    struct Open {
        Reading what;
        IFCAnyHandle entity;
        int repeatsBefore;
    };
    // Of one product or storey.
    struct Budget {
        int readings = 0, repeats = 0, shallowRepeats = 0, copies = 0, all = 0;
        bool isSpent = false, isTold = false;
        std::unordered_set<std::uint64_t> seen;    // and for what: a line of a drawing is an item and a curve
    };
    bool isAffordable(Reading what, const IFCAnyHandle& entity);
    bool isDeep(Reading what) const;

    std::vector<Open> open_;
    std::vector<Budget> budgets_{1};
    std::set<IFCAnyHandle> refused_, endless_;
    int refusals_ = 0;
};

class ReadingScope {
public:
    ReadingScope(ImportSession& session, Reading what, const IFCAnyHandle& entity);
    ~ReadingScope() {
        if (entered_) guard_.leave();
    }
    ReadingScope(const ReadingScope&) = delete;
    ReadingScope& operator=(const ReadingScope&) = delete;

    explicit operator bool() const { return entered_; }

private:
    ReadingGuard& guard_;
    bool entered_;
};
