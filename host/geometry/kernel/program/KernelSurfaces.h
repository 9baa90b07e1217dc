// Our curves and surfaces as the solid kernel knows them. Only files named Kernel* include this.
#pragma once

#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <gp_Pnt.hxx>

#include "host/geometry/solids/Geometry.h"

inline gp_Pnt toKernel(const XYZ& p) { return {p.x, p.y, p.z}; }
inline gp_Dir toKernelDir(const XYZ& v) { return {v.x, v.y, v.z}; }
inline XYZ fromKernel(const gp_Pnt& p) { return {p.X(), p.Y(), p.Z()}; }
inline XYZ fromKernel(const gp_Dir& v) { return {v.X(), v.Y(), v.Z()}; }

// With the parameters of its ends there. Null for curves that consist of others.
Handle(Geom_Curve) makeKernelCurve(const GCurve& curve, double& start, double& end);
// Curves that the kernel found where surfaces meet come as splines.
std::unique_ptr<GCurve> readKernelCurve(const Handle(Geom_Curve)& curve, double start, double end);

// Cones, balls and rings come as such: the kernel meets them by formula and all others by search.
Handle(Geom_Surface) makeKernelSurface(const Face& face);
