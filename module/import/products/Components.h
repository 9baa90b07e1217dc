// Furniture, machines and other things that show a shape which the file holds once. They are instances of one family, and so the
// shape is read and kept once, however many there are.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class ImportSession;
struct MappedShape;
struct ProductImportOptions;

// Nothing may be cut out of the product.
Err importComponent(const IFCAnyHandle& product, const MappedShape& mapped, ImportSession& session, ProductImportOptions& options);
