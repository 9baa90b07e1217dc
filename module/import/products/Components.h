// Imports products that consist of shapes which the file stores once and shows many times: columns, beams, furniture,
// machines and others. Products with the same shape become instances of one family.
#pragma once

#include <span>

#include "host/base/ItfGenericError.h"
#include "module/import/session/Relations.h"

class ImportSession;
struct MappedShape;
struct ProductDrawing;
struct ProductImportOptions;

// Imports a product as an instance. The drawings are in model coordinates. Openings of assemblies must not cut it.
Err processIFCStructuralElement(const ObjectInFile& product, std::span<const MappedShape> shapes,
                                std::span<const ProductDrawing> drawings, ImportSession& session,
                                const ProductImportOptions& options);
