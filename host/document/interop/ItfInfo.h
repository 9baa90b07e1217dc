// The frame that an import or export works in: the length unit of the file, and the transforms of what is being read
// or written, one inside the other.
//
// Import: translations are pushed in file units, and points come out in feet.
// Export: transforms are pushed in feet, and points come out in file units. Vectors are turned, never scaled to units.
#pragma once

#include <vector>

#include "host/base/ReferenceableClass.h"
#include "host/document/model/Units.h"
#include "host/geometry/curves/Trf.h"

// What import and export share.
class ItfImportExportInfo {
public:
    virtual ~ItfImportExportInfo();
    virtual void reset(bool) {}

    // Import: feet per file unit. Export: file units per foot.
    double getLinearScale() const { return linearScale_; }
    void setLinearScale(double scale) { linearScale_ = scale; }
    double getViewScale() const { return viewScale_; }
    void setViewScale(double scale) { viewScale_ = scale; }

private:
    double linearScale_ = 1, viewScale_ = 1;
};

// Transforms inside each other; the accumulated one is kept for every depth.
class TrfStack {
public:
    // Returns the number by which it can be taken back.
    int push(const Trf& trf) {
        accumulated_.push_back({Trf::concatTrf(top(), trf), ++last_});
        return last_;
    }
    // Whatever is around: a frame of its own.
    void pushOwn() { accumulated_.push_back({{}, ++last_}); }
    void pop() {
        if (!accumulated_.empty()) accumulated_.pop_back();
    }
    // That one alone, wherever it is. What was pushed on it stays as it is, with a warning.
    void pop(int pushed);
    const Trf& top() const;
    int depth() const { return static_cast<int>(accumulated_.size()); }
    void clear() { accumulated_.clear(); }

private:
    struct Entry {
        Trf trf;
        int number;
    };
    std::vector<Entry> accumulated_;
    int last_ = 0;
};

class ItfImportInfo {
public:
    explicit ItfImportInfo(ItfImportExportInfo& info) : info_(info) {}
    virtual ~ItfImportInfo();
    virtual void reset(bool) { transforms_.clear(); }

    void pushTrf(const Trf& trf) { transforms_.push(trf); }
    void pushOwnFrame() { transforms_.pushOwn(); }
    void popTrf() { transforms_.pop(); }

    ItfImportExportInfo& getImportExportInfo() const { return info_; }

    // To feet in the document.
    XYZ transformPointIfNecessary(const XYZ& point) const {
        return transforms_.top().point(point) * info_.getLinearScale();
    }
    // Turned into the document, as long as before.
    XYZ transformVectorIfNecessary(const XYZ& vector) const;
    // With the scaling of the transforms, for radii and extrusions; still in file units.
    XYZ transformVectorIfNecessary2(const XYZ& vector) const { return transforms_.top().vector(vector); }

private:
    ItfImportExportInfo& info_;
    TrfStack transforms_;
};

class ItfExportInfo {
public:
    explicit ItfExportInfo(ItfImportExportInfo& info) : info_(info) {}
    virtual ~ItfExportInfo();
    virtual void reset(bool) { transforms_.clear(); }

    int pushTransform(const Trf& trf) { return transforms_.push(trf); }
    void popTransform() { transforms_.pop(); }
    void popTransform(int pushed) { transforms_.pop(pushed); }

    ItfImportExportInfo& getImportExportInfo() const { return info_; }
    double getScale() const { return info_.getLinearScale(); }
    const AUnits& getAUnits() const { return units_; }
    void setAUnits(const AUnits& units) { units_ = units; }

    XYZ projectPointIfNecessary(const XYZ& point) const { return transforms_.top().point(point) * getScale(); }
    XYZ projectVectorIfNecessary(const XYZ& vector) const { return transforms_.top().vector(vector); }
    XYZ projectIfNecessary(const XYZ& in, bool isVector) const {
        return isVector ? projectVectorIfNecessary(in) : projectPointIfNecessary(in);
    }

private:
    ItfImportExportInfo& info_;
    TrfStack transforms_;
    AUnits units_;
};
