// Records for drawings, whose lines, areas and texts become elements of a view. Lengths are in feet.
//
//   IFCImportCurveFillTextData drawing;
//   GGroup others;    // everything else, such as solids
//   Err err = processIFCRepresentation(plan, session, {.group = &others, .record = &drawing});
#pragma once

#include "host/elements/annotation/TextNote.h"
#include "host/geometry/solids/Geometry.h"
#include "module/import/shapes/ImportData.h"

struct IFCImportTextData final : IFCImportData {
    AString text;
    TextData data;
    int align = kAlignDefault;
    double scale = 1;    // of the mapped item around the text
    ElementId typeId;    // a text type, or -1 for the document's default
};

struct IFCImportCurveFillTextData final : IFCImportData {
    bool isEmpty() const { return curves.empty() && fills.empty() && texts.empty(); }

    std::vector<CurveLoop> curves;    // with their line styles
    // Each area is a planar face, whose filling is only set if it has a style.
    std::vector<std::unique_ptr<Geometry>> fills;
    std::vector<IFCImportTextData> texts;
};
