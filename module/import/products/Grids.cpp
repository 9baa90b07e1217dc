// Imports grids. Each axis becomes an element of its own.
#include "IFCKeptParameters.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/elements/components/ImportMemory.h"
#include "host/elements/sketch/Grid.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/AssemblyElementCreators.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/ElementTexts.h"
#include "module/import/creation/PropertyParameters.h"
#include "module/import/products/ProductImporters.h"
#include "module/import/products/ProductNames.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/curves/Curves.h"

// One of the up to three lists of axes in a grid.
struct AxisList {
    const ObjectInFile& grid;
    IFCAnyHandle container;
    const char* attribute;
};

// Stores the grid, list and storey of an axis, so that the next export can put the grid together again.
static void keepGrid(const AxisList& list, const AString& tag, ImportSession& session, Grid& gridLine) {
    const auto& [grid, container, attribute] = list;
    IFCPropertyMap properties;
    (void)processIFCPropertyDefinitions(session, grid, properties);    // only fails without a grid
    keepDescription(grid, properties);
    properties.setText(IFCKept::Grid, grid.getString("Name"));
    properties.setText(IFCKept::GridAxes, attribute);
    if (container.isType(IFCEntityType::IfcBuildingStorey))
        properties.setText(IFCKept::Container, session.getGlobalId(container));
    rememberNameInFile(gridLine, tag);
    setOrAddText(gridLine, IFC_GUID, session.getGlobalId(grid));
    PropertyParameters(session).setParametersFromPropertyMap(gridLine, properties);
}

static Err processIFCGridAxis(const AxisList& list, const IFCAnyHandle& axis, ImportSession& session, int axisNumber,
                              SpatialGroupElementCreator* group) {
    const IFCAnyHandle curve = axis.get("AxisCurve");
    CurveLoop line(true);
    if (!curve.hasValue()) return kNotImported;
    if (Err err = processIFCCurve(curve, line, session)) return err;
    if (line.numCurves() != 1) return kNotImported;
    bool sameSense = true;
    axis.get("SameSense", sameSense);
    if (!sameSense) line.flip();
    const AString tagInFile = axis.getString("AxisTag"),
                  tag = tagInFile.empty() ? AString::format("%d", axisNumber) : tagInFile;
    Grid* const made = Grid::create(*session.getDocument(), line.first()->copy(), tag);
    if (!made) return kNotImported;
    keepGrid(list, tag, session, *made);
    if (group) group->addPart(made->getId());
    return 0;
}

Err processIFCGrid(const ObjectInFile& grid, ImportSession& session, const ProductImportOptions& options) {
    IFCImportTrfScope scope(session);
    if (Err err = processIFCObjectPlacement(getObjectPlacement(grid), session, scope)) return err;
    auto* const group = session.getElemCreatorSet().getCreatorAs<SpatialGroupElementCreator>(options.spatialGroup);
    int axisNumber = 0;
    for (const char* attribute : {"UAxes", "VAxes", "WAxes"}) {
        IFCHandles axes;
        grid.get(attribute, axes);
        for (const IFCAnyHandle& axis : axes)
            if (processIFCGridAxis({grid, options.container, attribute}, axis, session, ++axisNumber, group))
                session.getWarnings().warnNotImported(axis);
            else session.contentFound = true;
    }
    return 0;
}
