// Keeps files from sending the import in circles: a curve that is trimmed from itself, a product that is part of its
// own part, maps that hold two maps each, forty deep. Every reader that may meet its own kind again opens a scope
// first:
//
//   const ReadingScope reading(session, Reading::Curve, curve);
//   if (!reading) return kNotImported;    // the user has been told
#pragma once

#include <utility>
#include <vector>

#include "IFCAnyHandle.h"

class ImportSession;

// A product may rightly be looked at for its category while it is being imported, so each purpose has its own circle.
enum class Reading { Spatial, Product, Category, Item, Curve, Profile, Unit, Property };

class ReadingGuard {
public:
    // Deeper than any building, and safe on a stack of 8 MB.
    static constexpr std::size_t kMaxDepth = 250;
    // Items, profiles and curves inside one item of a representation, those of maps counted each time.
    static constexpr int kMaxShapes = 100'000;

    bool enter(Reading what, const IFCAnyHandle& entity);
    void leave();
    // The user hears of each entity once.
    bool isNewlyRefused(const IFCAnyHandle& entity) { return refused_.insert(entity).second; }

private:
    std::vector<std::pair<Reading, IFCAnyHandle>> open_;
    int openShapes_ = 0, shapesRead_ = 0;
    std::set<IFCAnyHandle> refused_;
};

class ReadingScope {
public:
    ReadingScope(ImportSession& session, Reading what, const IFCAnyHandle& entity);
    ~ReadingScope() { if (entered_) guard_.leave(); }
    ReadingScope(const ReadingScope&) = delete;
    ReadingScope& operator=(const ReadingScope&) = delete;

    explicit operator bool() const { return entered_; }

private:
    ReadingGuard& guard_;
    bool entered_;
};
