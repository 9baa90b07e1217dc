// The axes of a building, by which everybody finds his way on site.
#include "host/elements/sketch/Grid.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/curves/Curves.h"

// Axes without a tag are numbered.
static Err importGridAxis(const IFCAnyHandle& axis, ImportSession& session, int index) {
    const IFCAnyHandle curve = axis.get("AxisCurve");
    CurveLoop line(true);
    if (!curve.hasValue()) return kNotImported;
    if (Err err = readCurve(curve, line, session)) return err;
    if (line.numCurves() != 1) return kNotImported;
    bool sameSense = true;
    axis.get("SameSense", sameSense);
    if (!sameSense) line.flip();
    const AString tag = axis.getString("AxisTag");
    return Grid::create(*session.getDocument(), line.first()->copy(), tag.empty() ? AString::format("%d", index) : tag) ? 0 : kNotImported;
}

Err importGrid(const IFCAnyHandle& grid, ImportSession& session, ProductImportOptions& options) {
    IFCImportTrfScope scope(session);
    if (Err err = readObjectPlacement(getObjectPlacement(grid), session, scope)) return err;
    int index = 0;
    for (const char* direction : {"UAxes", "VAxes", "WAxes"}) {
        IFCHandles axes;
        grid.get(direction, axes);
        for (const IFCAnyHandle& axis : axes)
            if (importGridAxis(axis, session, ++index)) session.getWarnings().warnNotImported(axis);
            else options.setContentFound();
    }
    return 0;
}
