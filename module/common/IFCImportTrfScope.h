// The placements met on the way to an entity that is being read, one inside the other.
//
//   IFCImportTrfScope scope(session);
//   if (Err err = processIFCAxis2Placement(position, scope)) return err;
//   const Trf toDocument = scope.getTrf();
//
// Transforms are pushed in file units, as files have them, and come out in feet. What a scope pushes onto the import's
// own stack it takes back when it ends, so scopes end in the reverse order of their beginning.
#pragma once

#include "host/geometry/curves/Trf.h"

class ImportSession;
class ItfImportInfo;

class IFCImportTrfScope {
public:
    // On the stack of an import; without one the scope composes its transforms all the same, and leaves
    // them in file units.
    explicit IFCImportTrfScope(ItfImportInfo* info = nullptr, const XYZ& axisScales = {1, 1, 1})
        : info_(info), axisScales_(axisScales) {}
    explicit IFCImportTrfScope(ImportSession& session, const XYZ& axisScales = {1, 1, 1});
    ~IFCImportTrfScope();
    IFCImportTrfScope(const IFCImportTrfScope&) = delete;
    IFCImportTrfScope& operator=(const IFCImportTrfScope&) = delete;

    // Inside what was pushed before. A transform that flattens space is left out, with a warning.
    void pushTrf(const Trf& trf);

    // Where the local axes and the origin are now, on the import's stack with what other scopes have pushed.
    Trf getTrf() const;

    // How much longer things become along each axis; for readers that must know, kept apart from the transforms.
    const XYZ& getAxisScales() const { return axisScales_; }
    void setAxisScales(const XYZ& scales) { axisScales_ = scales; }

private:
    ItfImportInfo* info_;
    Trf own_;    // without an import
    XYZ axisScales_;
    int pushed_ = 0;    // onto info_
};
