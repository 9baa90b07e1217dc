/*
 * Creates curve elements and the sketch planes on which they lie. A curve finds its level and plan
 * through the set, prefers a sketch plane of its own to that of the plan, and is added only once
 * plane and view are known.
 */
#include "module/import/creation/CurveElementCreator.h"

#include <algorithm>

#include "host/elements/sketch/Sketch.h"
#include "module/import/creation/ElementCreatorSet.h"

CurveElementCreator::~CurveElementCreator() = default;
SketchPlaneElementCreator::~SketchPlaneElementCreator() = default;

bool CurveElementCreator::isValid() const {
    // Tested before the ends are read, because an unbound line has none.
    const bool isEndless = curve_->curveType() == CurveType::Line && !curve_->isBound();
    return !isEndless && vecIsFinite(curve_->getEnd(0)) && vecIsFinite(curve_->getEnd(1)) && !curve_->isTooShort();
}

bool CurveElementCreator::isEqual(const ElementCreator& other) const {
    const auto* otherCreator = dynamic_cast<const CurveElementCreator*>(&other);
    if (!otherCreator || otherCreator->place_ != place_ || otherCreator->level_ != level_ ||
        otherCreator->curve_->curveType() != curve_->curveType())
        return false;
    const std::vector<XYZ> points = curve_->evaluateTessPnts(), otherPoints = otherCreator->curve_->evaluateTessPnts();
    const auto isSame = [](const XYZ& a, const XYZ& b) { return vecAlmostEqual(a, b); };
    // Direction doesn't matter: a line from (0, 0) to (5, 0) equals one from (5, 0) to (0, 0).
    // Both comparisons also fail if the numbers of points differ.
    return std::ranges::equal(points, otherPoints, isSame) ||
           std::equal(points.begin(), points.end(), otherPoints.rbegin(), otherPoints.rend(), isSame);
}

Err CurveElementCreator::createInternal() {
    ElementCreatorSet& set = getSet();
    const bool isInPlanView = place_ == Place::PlanView;
    // Plan curves may go without a storey and then use the default plan, while model curves take
    // the element of the level's creator itself.
    const ElementId level = isInPlanView ? set.getStoreyForCreator(level_) : set.getElementIdForCreator(level_);
    const LevelPlan plan = isInPlanView ? set.getPlanForCreator(level_) : set.getStoreys().getPlan(level);
    const ElementId ownPlane = set.getElementIdForCreator(sketchPlane_);
    const ElementId sketchPlane = ownPlane.isValid() ? ownPlane : plan.sketchPlane;
    if (!sketchPlane.isValid() || !plan.view.isValid()) return 1;

    CurveElem& element = set.getDocument().add(std::make_unique<CurveElem>(curve_->copy(), sketchPlane));
    setElementId(element.getId());
    element.setAssocLevelId(level);
    element.setGStyleId(curve_->getGStyleId());
    if (category_.isValid()) element.setCategoryId(category_);
    // The owner view restricts the curve to this plan. Model curves must not get one, or they
    // would disappear from other views.
    if (isInPlanView) element.setOwnerDBView(plan.view);
    return 0;
}

Err SketchPlaneElementCreator::createInternal() {
    setElementId(createNewSketchPlane(getDocument(), plane_).getId());
    return 0;
}
