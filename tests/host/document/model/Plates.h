// Small element classes for tests.
#pragma once

#include "host/document/display/GGroup.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Transaction.h"

// Sets the thickness for the plates that use it. They read it whenever they are built, so a change
// here shows in each of them.
class PlateType final : public ElementKind<PlateType, ElementType> {
public:
    explicit PlateType(double thickness) : thickness_(thickness) {}
    double getThickness() const { return thickness_; }
    void setThickness(double thickness) {
        // The setters call change() before they write, while the member still holds the old value
        // that undoing has to bring back.
        change();
        thickness_ = thickness;
    }

private:
    double thickness_;
};

// A horizontal plate that is one foot deep. Its type sets the thickness, which is one foot if there is no type. The
// plate can lie on another one.
class Plate final : public ElementKind<Plate> {
public:
    explicit Plate(double width, ElementId plateBelow = {}) : width_(width), plateBelow_(plateBelow) {}

    double getWidth() const { return width_; }
    void setWidth(double width) {
        change();
        width_ = width;
    }
    void setPlateBelow(ElementId plateBelow) {
        change();
        plateBelow_ = plateBelow;
    }
    // Adds up the thicknesses from the lowest plate upwards, for example 0.5 + 0.5 = 1 for the
    // second of two. The plates must not lie on each other in a circle, or the recursion has no
    // end.
    double getTop() const {
        const auto* below = getDocument()->getElementAs<Plate>(plateBelow_);
        const auto* type = getDocument()->getElementAs<PlateType>(getTypeId());
        return (below ? below->getTop() : 0) + (type ? type->getThickness() : 1);
    }
    Err makeConsistent() override {
        ++timesChecked;
        return width_ > 0 ? 0 : 1;
    }

    // They are mutable because graphics are built in a const method. The counters are not part of
    // the plate's state and change without change().
    mutable int timesGraphicsBuilt = 0, timesChecked = 0;

protected:
    Err makeGRep(GRep& rep) const override {
        ++timesGraphicsBuilt;
        const auto* type = getDocument()->getElementAs<PlateType>(getTypeId());
        // The solid starts at the bottom of the plate, so the plate's own thickness is taken off
        // its top again.
        const double thickness = type ? type->getThickness() : 1, z = getTop() - thickness;
        auto solid = std::make_unique<Geometry>();
        const CurveLoop outline[] = {CurveLoop::polygon({{0, 0, z}, {width_, 0, z}, {width_, 1, z}, {0, 1, z}})};
        if (Err err = solid->extrudeCurveLoops(outline, {0, 0, 1}, thickness)) return err;
        rep.attachSubNode(std::move(solid));
        return 0;
    }
    // Makes this plate a dependent of the one below, which is why deleting that one deletes this
    // one.
    void listParents(std::vector<ElementId>& parents) const override {
        Element::listParents(parents);
        parents.push_back(plateBelow_);
    }
    std::span<const KindParameter> getKindParameters() const override;

private:
    double width_;
    ElementId plateBelow_;
};

inline std::span<const KindParameter> Plate::getKindParameters() const {
    // The array is static because the returned span doesn't own it. The volume has no function for
    // setting it and can only be read.
    static const KindParameter parameters[] = {
        {FAMILY_WIDTH_PARAM, [](const Element& e) { return ParameterValue(static_cast<const Plate&>(e).getWidth()); },
         [](Element& e, const ParameterValue& v) -> Err {
             // Written as a negation so that NaN is refused as well as zero and negative widths.
             if (!(v.asDouble() > 0)) return kParameterRefused;
             static_cast<Plate&>(e).setWidth(v.asDouble());
             return 0;
         }},
        {HOST_VOLUME_COMPUTED,
         [](const Element& e) { return ParameterValue(e.getGeometry() ? e.getGeometry()->getVolume() : 0); }},
    };
    return parameters;
}
