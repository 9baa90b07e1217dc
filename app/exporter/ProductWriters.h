// Which writer takes which kind of element. A new writer is declared below and gets its row in ProductWriters.cpp.
#pragma once

#include "app/exporter/ElementClass.h"
#include "app/exporter/Output.h"
#include "app/exporter/ProductScope.h"

// Without a value when nothing of the element can be written. Names, properties and types come later, for all alike.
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

// The way of everything without a writer, and of what that can't write: all that is seen of it, in one shape, and the
// openings of a component.
IFCAnyHandle writeAnyProduct(Output& output, const Element& element, const ElementClass& kind, ProductScope& scope);
// The shape alone: what the graphics show, which may be null. Without a value when there is none. The placement in the
// measures may move to it.
IFCAnyHandle createShape(ExporterIFC& session, const Element& element, const GRep* graphics,
                         IFCExportBodyParams& measures, const AString& className = {});

// --- those that do all of it themselves ---
IFCAnyHandle writeCurtainWall(Output& output, const HostObj& curtain);
// One through several storeys becomes one on each, measured by itself. Without a value for all that stays whole.
IFCAnyHandle writeColumnByStorey(Output& output, const Element& element, const ElementClass& kind);
