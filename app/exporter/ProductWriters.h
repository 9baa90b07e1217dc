// Functions that write elements as products. To write another kind of element in its own way, declare a function below,
// and add a row for it in ProductWriters.cpp.
#pragma once

#include "app/exporter/ElementClass.h"
#include "app/exporter/Output.h"
#include "app/exporter/ProductScope.h"

// Writes an element, or returns an empty handle if that isn't possible. The returned product gets its properties and
// type later, in the same way for all kinds.
using ProductWriter = IFCAnyHandle (*)(Output& output, const Element& element, const ElementClass& kind,
                                       ProductScope& scope);

ProductWriter findWriter(const Element& element, const ElementClass& kind);

// --- the writers ---
IFCAnyHandle writeRoom(Output& output, const Element& element, const ElementClass& kind, ProductScope& scope);
IFCAnyHandle writeDrawing(Output& output, const Element& element, const ElementClass& kind, ProductScope& scope);
IFCAnyHandle writeWall(Output& output, const Element& element, const ElementClass& kind, ProductScope& scope);
IFCAnyHandle writeSlab(Output& output, const Element& element, const ElementClass& kind, ProductScope& scope);
IFCAnyHandle writeStairs(Output& output, const Element& element, const ElementClass& kind, ProductScope& scope);
IFCAnyHandle writeDoorOrWindow(Output& output, const Element& element, const ElementClass& kind, ProductScope& scope);

// Writes an element of any kind, with its whole body in one shape. Components also get their openings.
IFCAnyHandle writeAnyProduct(Output& output, const Element& element, const ElementClass& kind, ProductScope& scope);
// Creates the element's shape from these graphics. Returns an empty handle if they are null or contain no body. May
// move the placement in `measures`.
IFCAnyHandle createShape(ExporterIFC& session, const Element& element, const GRep* graphics,
                         IFCExportBodyParams& measures, const AString& className = {});

// --- writers that also add properties and types ---
IFCAnyHandle writeCurtainWall(Output& output, const HostObj& curtainWall);
// Splits a column by storey, and measures each piece by itself. Returns an empty handle if the element stays whole.
IFCAnyHandle writeColumnByStorey(Output& output, const Element& element, const ElementClass& kind);
