// An element type that was written: its type object, its shapes, and its measures in the file's unit.
#pragma once

#include "IFCExportBodyParams.h"
#include "host/base/ElementId.h"
#include "host/geometry/curves/Trf.h"

class IFCTypeInfo {
public:
    // Whether a type object or a shape was written.
    bool isValid() const { return style.hasValue() || map2D.hasValue() || map3D.hasValue(); }

    // Copies the measures found while exporting a body.
    void setMeasures(const IFCExportBodyParams& body) {
        scaledArea = body.getScaledArea();
        scaledVolume = body.getScaledVolume();
        scaledDepth = body.getScaledLength();
        scaledInnerPerimeter = body.getScaledInnerPerimeter();
        scaledOuterPerimeter = body.getScaledOuterPerimeter();
        extrusionDirection = body.getExtrusionDirection();
        if (body.hasSlope()) scaledSlope = body.getScaledSlope();
    }
    void giveMeasuresTo(IFCExportBodyParams& body) const {
        body.setScaledArea(scaledArea);
        body.setScaledVolume(scaledVolume);
        body.setScaledLength(scaledDepth);
        body.setScaledInnerPerimeter(scaledInnerPerimeter);
        body.setScaledOuterPerimeter(scaledOuterPerimeter);
        body.setScaledSlope(scaledSlope);
    }

    // A getter and a setter for each field in this list.
// clang-format off
#define IFC_TYPE_FIELDS(X)                                                                              \
    X(const IFCAnyHandle&, Style, style) X(const IFCAnyHandle&, 2DMapHandle, map2D)                     \
    X(const IFCAnyHandle&, 3DMapHandle, map3D) X(ElementId, MaterialId, materialId)                     \
    X(double, ScaledArea, scaledArea) X(double, ScaledVolume, scaledVolume)                             \
    X(double, ScaledDepth, scaledDepth) X(double, ScaledInnerPerimeter, scaledInnerPerimeter)           \
    X(double, ScaledOuterPerimeter, scaledOuterPerimeter) X(double, ScaledSlope, scaledSlope)           \
    X(const XYZ&, ExtrusionDirection, extrusionDirection)
// clang-format on
#define X(Type, Name, field)                 \
    Type get##Name() const { return field; } \
    void set##Name(Type value) { field = value; }
    IFC_TYPE_FIELDS(X)
#undef X
#undef IFC_TYPE_FIELDS
    ValueReturn<Trf> getStyleTransform() const { return styleTransform; }
    void setStyleTransform(const Trf& transform) { styleTransform = transform; }
    void copy(const IFCTypeInfo& other) { *this = other; }
    IFCTypeInfo* __cloneForAPIOnly() const { return new IFCTypeInfo(*this); }

    IFCAnyHandle style;           // the type object
    IFCAnyHandle map2D, map3D;    // IfcRepresentationMap of the plan symbol and of the body
    ElementId materialId;
    Trf styleTransform;    // placement of the shape in the family symbol
    // The depth is the length of the body: see IFCExportBodyParams.
    double scaledArea = 0, scaledVolume = 0, scaledDepth = 0, scaledInnerPerimeter = 0, scaledOuterPerimeter = 0;
    XYZ extrusionDirection;            // in the shape's coordinates; zero if unknown
    double scaledSlope = -HUGE_VAL;    // in degrees, of the instance passed to exportSharedShapes; -HUGE_VAL: none
};

using IFCAPITypeInfo = IFCTypeInfo;
