// Columns, beams, members and plates, furniture, machines and whatever else consists of shapes which the file holds
// once. They are instances of one family, and so their shape is kept once, however many there are.
#pragma once

#include <span>

#include "host/base/ItfGenericError.h"
#include "module/import/session/Relations.h"

class ImportSession;
struct MappedShape;
struct ProductDrawing;
struct ProductImportOptions;

// The drawings are where the product stands. Openings of wholes around it must not cut it.
Err processIFCStructuralElement(const ObjectInFile& product, std::span<const MappedShape> shapes,
                                std::span<const ProductDrawing> drawings, ImportSession& session,
                                const ProductImportOptions& options);
