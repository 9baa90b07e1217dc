// Combines the placements that an entity is nested in while it is read.
//
//   IFCImportTrfScope scope(session);
//   if (Err err = processIFCAxis2Placement(position, scope)) return err;
//   const Trf toDocument = scope.getTrf();
//
// Transforms are pushed in the file's units. With a session, as above, the result is in feet, and the scope shares a
// stack with others. So such scopes must end in the reverse order of their creation.
#pragma once

#include "host/geometry/curves/Trf.h"

class ImportSession;
class ItfImportInfo;

class IFCImportTrfScope {
public:
    // Uses the stack of an import. Without one, the scope combines its transforms by itself, and leaves them in the
    // file's units.
    explicit IFCImportTrfScope(ItfImportInfo* info = nullptr, const XYZ& axisScales = {1, 1, 1})
        : info_(info), axisScales_(axisScales) {}
    explicit IFCImportTrfScope(ImportSession& session, const XYZ& axisScales = {1, 1, 1});
    ~IFCImportTrfScope();
    IFCImportTrfScope(const IFCImportTrfScope&) = delete;
    IFCImportTrfScope& operator=(const IFCImportTrfScope&) = delete;

    // Adds a transform, relative to those added before. Ignores a singular one, with a warning.
    void pushTrf(const Trf& trf);

    // Returns the combined transform. In an import, it includes the transforms of enclosing scopes, and its axes are
    // unit vectors even if a transform scales.
    Trf getTrf() const;

    // The scales of the transformation operator that was read into this scope, along its axes. Texts need them for
    // their height.
    const XYZ& getAxisScales() const { return axisScales_; }
    void setAxisScales(const XYZ& scales) { axisScales_ = scales; }

private:
    ItfImportInfo* info_;
    Trf combined_;    // used without an import
    XYZ axisScales_;
    int numPushed_ = 0;    // onto info_
};
