#include "module/export/geometry/IFCInfo.h"

#include "host/base/Diagnostics.h"

ExporterIFCCurrInfoSetter::~ExporterIFCCurrInfoSetter() {
    if (session_.getCurrIFCInfo() == info_) session_.popIFCInfo();
    else dbgWarn("Unmatched push/pop in ExporterIFCCurrInfoSetter");
}

IFCInfo::IFCInfo(std::vector<IFCAnyHandle>& curves, ExportSession& session, const Plane& plane, const XYZ& direction,
                 IFCCurveChoice choice)
    : IFCInfo(session) {
    curves_ = &curves;
    exporting2d_ = choice == IFCCurveChoice::ParallelToPlane;
    setPlane(plane, direction);
}

IFCInfo::IFCInfo(std::vector<Handles>& faceSets, ExportSession& session, double mergeTolerance) : IFCInfo(session) {
    faceSets_ = &faceSets;
    pointCache_.emplace(mergeTolerance);
}

IFCInfo::IFCInfo(Handles& surfaces, ExportSession& session, double mergeTolerance) : IFCInfo(session) {
    surfaces_ = &surfaces;
    pointCache_.emplace(mergeTolerance);
}

IFCInfo::IFCInfo(std::vector<Handles>& faceSets, Handles* subObjects, ExportSession& session, const Plane& plane,
                 const XYZ& direction, double mergeTolerance)
    : IFCInfo(faceSets, session, mergeTolerance) {
    subObjects_ = subObjects;
    isBodyTraversal_ = true;
    setPlane(plane, direction);
}

void IFCInfo::setPlane(const Plane& plane, const XYZ& direction) {
    const ItfExportInfo& info = session_.getIFCExportInfo();
    exportPlane_.emplace(info.projectVectorIfNecessary(plane.getXVec()), info.projectVectorIfNecessary(plane.getYVec()),
                         info.projectVectorIfNecessary(plane.getNorm()),
                         info.projectPointIfNecessary(plane.getOrigin()));
    projectionDirection_ = info.projectVectorIfNecessary(direction);
}

void IFCInfo::addSubObject(Handles* receiver, const IFCAnyHandle& item) {
    if (!receiver) receiver = subObjects_;
    if (receiver && item.hasValue()) receiver->insert(item);
}

void IFCInfo::addCurveSubObject(const IFCAnyHandle& curve) {
    if (!curves_) addSubObject(subObjects_, curve);
    else if (curve.hasValue()) curves_->push_back(curve);
}

void IFCInfo::addFaceSubObject(const IFCAnyHandle& face) {
    addSubObject(faceSets_ && !faceSets_->empty() ? &faceSets_->back() : nullptr, face);
}
void IFCInfo::addSurfaceSubObject(const IFCAnyHandle& surface) { addSubObject(surfaces_, surface); }

void IFCInfo::addFaceArr() {
    if (faceSets_) faceSets_->emplace_back();
    else dbgWarn("IFC: Trying to add BRep without proper container");
}
