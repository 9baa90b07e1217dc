#include "host/elements/annotation/SymbolicCurve.h"

#include "host/document/model/Transaction.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/Sketch.h"

CurveElem* newSymbolicCurve(ADocument& document, ElementId viewOrSketchPlane, const GCurve& curve) {
    Transaction transaction(document, "Draw a symbolic curve");
    const auto* view = document.getElementAs<DBViewPlan>(viewOrSketchPlane);
    const auto* sketchPlane = document.getElementAs<SketchPlane>(viewOrSketchPlane);
    if (view) {
        SketchPlane& planeOfView = document.add(std::make_unique<SketchPlane>(view->getId()));
        planeOfView.setOwnerDBView(view->getId());
        planeOfView.setOwnerFamilyId(view->getOwnerFamilyId());
        sketchPlane = &planeOfView;
    }
    if (!sketchPlane || curve.isTooShort()) return nullptr;
    const Plane plane = sketchPlane->getPlane();
    for (const XYZ& point : curve.evaluateTessPnts())
        if (std::abs(plane.signedDistance(point)) > kVertexTolerance) return nullptr;
    CurveElem& drawn = document.add(std::make_unique<CurveElem>(curve.copy(), sketchPlane->getId()));
    if (view) drawn.setOwnerDBView(view->getId());
    transaction.commit();
    return &drawn;
}
