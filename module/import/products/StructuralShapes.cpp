#include "module/import/products/StructuralShapes.h"

namespace {

class Numbers {
public:
    explicit Numbers(std::vector<long>& numbers) : numbers_(numbers) {}

    void add(long number) { numbers_.push_back(number); }
    void add(const XYZ& point) {
        for (int i = 0; i < 3; ++i) add(FamilyKey::snap(point[i]));
    }
    // The middle tells an arc from a line.
    void add(const GCurve& curve) {
        for (const double at : {0., 0.5}) add(curve.evaluate(at, true).point);
    }
    void add(const IFCExtrusion& extrusion, bool canStretch) {
        add(static_cast<long>(extrusion.cut));
        if (!canStretch) add(extrusion.getPath());
        for (const CurveLoop& loop : extrusion.loops) {
            add(loop.numCurves());
            for (const GCurve& curve : loop) add(curve);
        }
    }

private:
    std::vector<long>& numbers_;
};

}  // namespace

void addShapeNumbers(const ProductShape& shape, bool canStretch, std::vector<long>& numbers) {
    Numbers all(numbers);
    for (const IFCImportExtrusionData& solid : shape.solids.getAllExtrusions()) {
        all.add(solid.getNumExtrusions());
        for (int i = 0; i < solid.getNumExtrusions(); ++i) all.add(solid.getExtrusion(i), canStretch);
    }
    for (int i = 0; i < shape.graphics.numSubNodes(); ++i)
        if (const auto* solid = dynamic_cast<const Geometry*>(shape.graphics.getSubNode(i))) {
            all.add(static_cast<long>(solid->faces().size()));
            for (const XYZ& point : solid->points()) all.add(point);
        }
}
