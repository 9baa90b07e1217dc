// The length unit, the scale of the view and the nested transforms of an import or export.
//
// Import: transforms are in file units, and the resulting points in feet.
// Export: transforms are in feet, and the resulting points in file units. Vectors are never converted to other units.
#pragma once

#include <vector>

#include "host/base/ReferenceableClass.h"
#include "host/document/model/Units.h"
#include "host/geometry/curves/Trf.h"

class ItfImportExportInfo {
public:
    virtual ~ItfImportExportInfo();
    virtual void reset(bool) {}

    // Import: feet per file unit. Export: file units per foot.
    double getLinearScale() const { return linearScale_; }
    void setLinearScale(double scale) { linearScale_ = scale; }
    // The scale of the view. Import: as in the file, normally 0.01 for 1:100; 1 if not given. Export: 100 for 1:100.
    double getViewScale() const { return viewScale_; }
    void setViewScale(double scale) { viewScale_ = scale; }

private:
    double linearScale_ = 1, viewScale_ = 1;
};

// A stack of nested transforms. Each entry holds the accumulated transform.
class TrfStack {
public:
    // Nests a transform in the current one. Returns a number with which pop can remove it.
    int push(const Trf& trf) { return pushAbsolute(Trf::concatTrf(top(), trf)); }
    // Pushes a transform that hides the outer ones.
    int pushAbsolute(const Trf& trf) {
        entries_.push_back({trf, ++lastNumber_});
        return lastNumber_;
    }
    void pop() {
        if (!entries_.empty()) entries_.pop_back();
    }
    // Removes the transform with this number. If others were pushed after it, they stay unchanged, with a warning.
    void pop(int number);
    const Trf& top() const;
    int depth() const { return static_cast<int>(entries_.size()); }
    void clear() { entries_.clear(); }

private:
    struct Entry {
        Trf trf;
        int number;
    };
    std::vector<Entry> entries_;
    int lastNumber_ = 0;
};

class ItfImportInfo {
public:
    explicit ItfImportInfo(ItfImportExportInfo& info) : info_(info) {}
    virtual ~ItfImportInfo();
    virtual void reset(bool) { transforms_.clear(); }

    void pushTrf(const Trf& trf) { transforms_.push(trf); }
    void pushIdentity() { transforms_.pushAbsolute({}); }
    void popTrf() { transforms_.pop(); }

    ItfImportExportInfo& getImportExportInfo() const { return info_; }

    // Converts a point from the file's current coordinate system to the document's, in feet.
    XYZ transformPointIfNecessary(const XYZ& point) const {
        return transforms_.top().point(point) * info_.getLinearScale();
    }
    // Returns the vector in the document's coordinate system, with its original length.
    XYZ transformVectorIfNecessary(const XYZ& vector) const;
    // Returns the vector rotated and scaled by the transforms, but still in file units, for example for radii.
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

    // Returns the accumulated transform, in feet.
    const Trf& getTransform() const { return transforms_.top(); }
    int pushTransform(const Trf& trf) { return transforms_.push(trf); }
    int pushAbsoluteTransform(const Trf& trf) { return transforms_.pushAbsolute(trf); }    // hides the current one
    void popTransform() { transforms_.pop(); }
    void popTransform(int number) { transforms_.pop(number); }

    ItfImportExportInfo& getImportExportInfo() const { return info_; }
    double getScale() const { return info_.getLinearScale(); }
    const AUnits& getAUnits() const { return units_; }
    void setAUnits(const AUnits& units) { units_ = units; }

    // Apply the current transform, and convert points to file units. Nothing is projected onto a plane.
    XYZ projectPointIfNecessary(const XYZ& point) const { return transforms_.top().point(point) * getScale(); }
    XYZ projectVectorIfNecessary(const XYZ& vector) const { return transforms_.top().vector(vector); }
    XYZ projectIfNecessary(const XYZ& pointOrVector, bool isVector) const {
        return isVector ? projectVectorIfNecessary(pointOrVector) : projectPointIfNecessary(pointOrVector);
    }

private:
    ItfImportExportInfo& info_;
    TrfStack transforms_;
    AUnits units_;
};
