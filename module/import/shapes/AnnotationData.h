// What a drawing consists of that a view has elements for. Lengths are in feet.
//
//   IFCImportCurveFillTextData drawing;
//   GGroup others;    // solids and whatever else can only be looked at
//   Err err = processIFCRepresentation(plan, session, {.group = &others, .record = &drawing});
#pragma once

#include "host/elements/annotation/TextNote.h"
#include "host/geometry/solids/Geometry.h"
#include "module/import/shapes/ImportData.h"

struct IFCImportTextData final : IFCImportData {
    AString text;
    TextData data;
    int align = kAlignDefault;
    double scale = 1;    // of the symbol that it is written in
    ElementId typeId;    // of a text type; -1 for the document's own
};

struct IFCImportCurveFillTextData final : IFCImportData {
    bool isEmpty() const { return curves.empty() && fills.empty() && texts.empty(); }

    std::vector<CurveLoop> curves;    // each in its line style
    // Each a planar face, with its filling if it has a style.
    std::vector<std::unique_ptr<Geometry>> fills;
    std::vector<IFCImportTextData> texts;
};
