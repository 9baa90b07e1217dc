// The placements met on the way to an entity that is being read, one inside the other.
//
//   IFCImportTrfScope scope(session);
//   if (Err err = processIFCAxis2Placement(position, scope)) return err;
//   const Trf toDocument = scope.getTrf();
//
// Transforms are pushed in file units, as files have them, and every point comes out in feet. What a scope pushes
// onto the import's own stack it takes back when it ends, so scopes end in the reverse order of their beginning.
#pragma once

#include "host/geometry/curves/Trf.h"

class ImportSession;
class ItfImportInfo;

class IFCImportTrfScope {
public:
    // On the stack of an import, with the tolerance of the shape that is being read.
    explicit IFCImportTrfScope(ImportSession& session, const XYZ& axisScales = {1, 1, 1});
    // Without an import (null) the scope composes its transforms all the same. `lengthScale` is in feet per file unit.
    IFCImportTrfScope(ItfImportInfo* info, double lengthScale, double tolerance, const XYZ& axisScales = {1, 1, 1});
    // Goes on where the parent is. Without one it starts anew, with the scale 1.
    IFCImportTrfScope(const IFCImportTrfScope* parent, ItfImportInfo* info, double tolerance);
    ~IFCImportTrfScope();
    IFCImportTrfScope(const IFCImportTrfScope&) = delete;
    IFCImportTrfScope& operator=(const IFCImportTrfScope&) = delete;

    // Inside what was pushed before. A transform that flattens space is left out, with a warning.
    void pushTrf(const Trf& trf);

    // Where the local axes and the origin are now. `Everything` is the import's own stack, with what other scopes
    // have pushed, and its axes have the length 1; without an import it is this scope, as `ThisScope` always is.
    enum class Of { Everything, ThisScope };
    Trf getTrf(Of of = Of::Everything) const;

    // Through this scope alone, from feet to feet.
    XYZ transformPoint(const XYZ& point) const { return getTrf(Of::ThisScope).point(point); }
    XYZ transformVector(const XYZ& vector) const { return own_.vector(vector); }

    double getTolerance() const { return tolerance_; }
    // How much longer things become along each axis; for readers that must know, kept apart from the transforms.
    const XYZ& getAxisScales() const { return axisScales_; }
    void setAxisScales(const XYZ& scales) { axisScales_ = scales; }

private:
    ItfImportInfo* info_;
    Trf own_;    // its origin is in file units
    double lengthScale_ = 1;
    double tolerance_;
    XYZ axisScales_{1, 1, 1};
    int pushed_ = 0;    // onto info_
};
