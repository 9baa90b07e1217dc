// Protects the import from circular references and excessive nesting: a curve trimmed from itself, a product that is
// part of its own part, mapped shapes that contain two others each, forty levels deep. Readers that may call themselves
// open a scope first:
//
//   const ReadingScope reading(session, Reading::Curve, curve);
//   if (!reading) return kNotImported;    // the user has been warned
#pragma once

#include <unordered_set>
#include <vector>

#include "IFCAnyHandle.h"

class ImportSession;

// Circular references are detected for each purpose separately: a product's category may be read during its import.
enum class Reading { Spatial, Product, Category, Item, Curve, Profile, Unit, Property };

class ReadingGuard {
public:
    // The deepest nesting of scopes. No building needs so many levels, and a stack of 8 MB is large enough for them.
    static constexpr std::size_t kMaxDepth = 250;
    // How often one product may read entities again, such as mapped shapes. Repetitions explode only in deep nesting,
    // so the limit is higher up to `kMaxShallowDepth` levels: grandstands with all their seats have two or three.
    static constexpr int kMaxRepeats = 100'000, kMaxShallowRepeats = 600'000, kMaxShallowDepth = 4;

    bool enter(Reading purpose, const IFCAnyHandle& entity);
    void leave();
    // Whether a product has reached its limit, largely because of this entity. The entity's data are incomplete, and
    // may be enormous.
    bool exceedsLimit(const IFCAnyHandle& entity) const { return overLimit_.contains(entity); }
    // Returns whether the product may copy a result that took this many readings, and counts them if so. Copies have
    // their own limit: a product that has reached it can still read.
    bool countCopyIfAllowed(int readings);
    int getReadings() const { return budgets_.back().readings; }    // by this product so far, including copies
    int getRefusals() const { return refusals_; }                   // in this import
    // Records that an entity wasn't read. Returns whether to warn the user: once for each entity, and only for the
    // first one beyond a product's limit.
    bool recordRefusal(const IFCAnyHandle& entity);

private:
    struct OpenReading {
        Reading purpose;
        IFCAnyHandle entity;
        int repeatsBefore;
    };
    // The readings of one product or spatial element.
    struct Budget {
        int readings = 0;    // including copies
        int multiplyingReadings = 0, repeats = 0, shallowRepeats = 0, copies = 0;
        bool isSpent = false, isReported = false;
        // Entities, each with the purpose of reading it: a line may be read as an item and as a curve.
        std::unordered_set<std::uint64_t> seen;
    };
    bool spendReading(Reading purpose, const IFCAnyHandle& entity);
    bool isDeep(Reading purpose) const;

    std::vector<OpenReading> openReadings_;
    std::vector<Budget> budgets_{1};
    std::set<IFCAnyHandle> refused_, overLimit_;
    int refusals_ = 0;
};

class ReadingScope {
public:
    ReadingScope(ImportSession& session, Reading purpose, const IFCAnyHandle& entity);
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
