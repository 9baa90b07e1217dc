// Converts curves and surfaces to those of the solid kernel, and back. Only files named Kernel* include this.
#pragma once

#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <gp_Pnt.hxx>

#include "host/geometry/solids/Geometry.h"

inline gp_Pnt toKernel(const XYZ& p) { return {p.x, p.y, p.z}; }
inline gp_Dir toKernelDir(const XYZ& v) { return {v.x, v.y, v.z}; }
inline XYZ fromKernel(const gp_Pnt& p) { return {p.X(), p.Y(), p.Z()}; }
inline XYZ fromKernel(const gp_Dir& v) { return {v.X(), v.Y(), v.Z()}; }

// Converts the curve, and returns the parameters of its ends. Returns null for polylines and polycurves.
Handle(Geom_Curve) makeKernelCurve(const GCurve& curve, double& start, double& end);
// Converts a curve back. Curves other than lines, circles and ellipses become splines.
std::unique_ptr<GCurve> readKernelCurve(const Handle(Geom_Curve)& curve, double start, double end);

// Converts the surface of a face. Cones and spheres get the kernel's own types for them, because it intersects these by
// formula, but general surfaces of revolution by search. Returns null if the surface is made from a polyline or
// polycurve, or if it is a StretchedSurf whose original isn't a SurfRev.
Handle(Geom_Surface) makeKernelSurface(const Face& face);
