// The axes of a building, by which everybody finds his way on site.
#include "IFCKeptParameters.h"
#include "host/elements/sketch/Grid.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/NewElements.h"
#include "module/import/creation/PropertyParameters.h"
#include "module/import/products/ProductNames.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/curves/Curves.h"

// Each axis is an element of its own here. In the next file those of one grid are together again, and called as they were.
static void keepGrid(const IFCAnyHandle& grid, const AString& tag, ImportSession& session, Grid& line) {
    IFCPropertyMap properties;
    keepDescription(grid, properties);
    if (const AString name = grid.getString("Name"); !name.empty()) properties[IFCKept::Grid] = IFCValue::createAsLabel(name);
    if (line.getName() != tag) properties[IFCKept::NameOverride] = IFCValue::createAsLabel(tag);    // another one has it here
    setOrAddText(line, IFC_GUID, grid.getString("GlobalId"));
    PropertyParameters(session).setParametersFromPropertyMap(*session.getDocument(), line, properties);
}

// Axes without a tag are numbered.
static Err processIFCGridAxis(const IFCAnyHandle& grid, const IFCAnyHandle& axis, ImportSession& session, int index) {
    const IFCAnyHandle curve = axis.get("AxisCurve");
    CurveLoop line(true);
    if (!curve.hasValue()) return kNotImported;
    if (Err err = processIFCCurve(curve, line, session)) return err;
    if (line.numCurves() != 1) return kNotImported;
    bool sameSense = true;
    axis.get("SameSense", sameSense);
    if (!sameSense) line.flip();
    const AString said = axis.getString("AxisTag"), tag = said.empty() ? AString::format("%d", index) : said;
    Grid* const made = Grid::create(*session.getDocument(), line.first()->copy(), tag);
    if (!made) return kNotImported;
    keepGrid(grid, tag, session, *made);
    return 0;
}

Err processIFCGrid(const IFCAnyHandle& grid, ImportSession& session, ProductImportOptions& options) {
    IFCImportTrfScope scope(session);
    if (Err err = processIFCObjectPlacement(getObjectPlacement(grid), session, scope)) return err;
    int index = 0;
    for (const char* direction : {"UAxes", "VAxes", "WAxes"}) {
        IFCHandles axes;
        grid.get(direction, axes);
        for (const IFCAnyHandle& axis : axes)
            if (processIFCGridAxis(grid, axis, session, ++index)) session.getWarnings().warnNotImported(axis);
            else options.setContentFound();
    }
    return 0;
}
