// An example of building a component family. It models a window, places it in a wall in two sizes, and exports the
// wall:
//
//   window-family wall.ifc
//
// This needs the headers of the host and those in module/api/include. The headers in app/ are for the export. Lengths
// are in feet.
#include <cstdio>
#include <stdexcept>

#include "KIVDataAPI.h"
#include "app/LoadedExtension.h"
#include "app/commands/Commands.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/NewFamily.h"
#include "host/elements/project/NewProject.h"
#include "host/elements/shells/VWall.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"

static void check(Err err) {
    if (err) throw std::runtime_error(getText(err));
}

static Family& buildWindow(ADocument& document) {
    Family& window = createEmptyFamilyOfCategoryInDocument(document, OST_Windows, "Casement");
    check(document.setOwnerFamilyId(window.getId()));
    const ElementId wall = findHostWallInFamily(window)->getId();    // runs along x
    const ElementId horizontalPlane = createNewSketchPlane(document, Plane({0, 0, 1}, XYZ())).getId();
    const ElementId verticalPlane = createNewSketchPlane(document, Plane({0, -1, 0}, XYZ())).getId();

    // The frame runs along the inside of the outline, and the pane reaches into the frame.
    const CurveLoop outline = CurveLoop::polygon({{-1.5, 0, 0}, {1.5, 0, 0}, {1.5, 0, 4}, {-1.5, 0, 4}});
    const CurveLoop barProfile = CurveLoop::polygon({{0, -0.1, 0}, {0.2, -0.1, 0}, {0.2, 0.1, 0}, {0, 0.1, 0}});
    ElementId opening, frame, pane, symbolicLine, glassCategory, widthParameter;
    check(KIVDataAPI::createOpening(&document, wall, verticalPlane, outline, &opening));
    check(KIVDataAPI::createSweep(&document, verticalPlane, kSolid, {.loops = {barProfile}}, outline, nullptr, &frame));
    check(KIVDataAPI::createExtrusion(&document, verticalPlane, kSolid, {outline}, 0.02, &pane));
    check(KIVDataAPI::createSymbolicCurve(&document, GLine({-1.5, 0, 0}, {1.5, 0, 0}), horizontalPlane, &symbolicLine));
    check(KIVDataAPI::createSubcategory(&document, OST_Windows, "Glass", &glassCategory));
    document.getElement(pane)->setCategoryId(glassCategory);

    // One parameter controls the width of all parts.
    const ZUDParameterDefinition widthDefinition{
        .name = "Rough Width", .type = ParamType::Value, .unit = UnitType::Length};
    check(KIVDataAPI::addExternallyBoundParameterToFamily(&document, widthDefinition, ParamStorage(3.), opening,
                                                          FAMILY_WIDTH_PARAM, &widthParameter));
    for (const ElementId part : {frame, pane, symbolicLine})
        check(window.bindProp(part, FAMILY_WIDTH_PARAM, widthParameter));
    for (const double feet : {3., 5.}) {
        FamilyTypePair* type = nullptr;
        check(KIVDataAPI::createNewFamilyType(&document, AString::format("%g feet", feet), &type));
        check(type->params.setValue(widthParameter, ParamStorage(feet)));
    }
    check(document.setOwnerFamilyId({}));    // ends the editing, and gives each type a symbol
    return window;
}

static int writeWall(const char* path) {
    const std::unique_ptr<ADocument> document = createNewProject();
    const ElementId level = document->add(std::make_unique<Level>("Ground Floor", 0)).getId();
    VWall& wall = *makeNewWall(*document, std::make_unique<GLine>(XYZ(), XYZ(20, 0, 0)),
                               document->getDefaultTypeId(OST_Walls), level, 9);
    double x = 5;
    for (const ElementId symbolId : buildWindow(*document).collectExistingMasterIds()) {
        const auto& symbol = *document->getElementAs<FamilySymbol>(symbolId);
        check(FamilyInstance::create(*document, symbol, Trf::translation({x, 0, 3}), level).setHostId(wall.getId()));
        x += 8;
    }
    const LoadedExtension module("libQuorbin.so");
    const LoadedLibrary exporter("libexporter.so");
    const std::unique_ptr<ItfFilter> filter = module->createFilter(document.get(), {}, FilterKind::Export);
    return exporter.function<decltype(exportFile)>("exportFile")(dynamic_cast<ItfExporter&>(*filter), *document, path);
}

int main(int count, char** arguments) {
    try {
        if (count == 2) return writeWall(arguments[1]);
        std::fputs("Usage: window-family FILE\n", stderr);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "window-family: %s\n", problem.what());
    }
    return 1;
}
