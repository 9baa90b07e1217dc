// Imports products that consist of shapes which the file stores once and can show many times: columns, beams,
// furniture, machines and others. Products of the same type and shape usually become instances of one family.
#pragma once

#include <span>

#include "host/base/ItfGenericError.h"
#include "module/import/session/Relations.h"

class ImportSession;
struct MappedShape;
struct ProductDrawing;
struct ProductImportOptions;

// Imports a product, structural or not, that consists of these shapes. The drawings are in model coordinates.
// `options.assemblyOpenings` must be empty, because this function doesn't cut them.
Err processIFCStructuralElement(const ObjectInFile& product, std::span<const MappedShape> shapes,
                                std::span<const ProductDrawing> drawings, ImportSession& session,
                                const ProductImportOptions& options);
