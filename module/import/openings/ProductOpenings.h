// Imports the openings of a file. Each is an entity with a body of its own, and related to the element that it cuts.
#pragma once

#include <memory>
#include <span>

#include "module/import/creation/PropertyMap.h"
#include "module/import/shapes/ProductShape.h"

std::vector<IFCAnyHandle> getOpenings(const IFCAnyHandle& element, const ImportSession& session);
// Returns true if the file calls the opening a recess, which doesn't go through its host.
bool isRecessOpening(const IFCAnyHandle& opening);

// An opening that cuts the parts of an assembly, because the assembly has no body of its own.
struct AssemblyOpening {
    IFCAnyHandle entity;
    ProductShape shape;
    BBox extent;
    bool hasMetPart = false;    // whether it may cut one of the parts
};

using AssemblyOpenings = std::vector<std::shared_ptr<AssemblyOpening>>;

// Returns the openings that may cut the parts of the assembly: those of the assemblies around it, then its own.
AssemblyOpenings readAssemblyOpenings(const IFCAnyHandle& assembly, ImportSession& session,
                                      const AssemblyOpenings& outerOpenings);
// Warns about openings that meet none of the parts. Call this after importing the parts. Openings with a door or window
// are ignored, because the parts may leave room for it.
void warnOfOpeningsWithoutEffect(std::span<const std::shared_ptr<AssemblyOpening>> openings, ImportSession& session);

// Returns whether the product, or an assembly around it, has openings that may cut the product.
bool hasOpenings(const IFCAnyHandle& product, const ImportSession& session, const AssemblyOpenings& assemblyOpenings);

// Imports the openings of a wall, floor or roof, whose creator must exist, and those of the assemblies around it that
// may cut it. Those that can't be read are left out, with a warning.
void importOpenings(const IFCAnyHandle& host, ImportSession& session, const AssemblyOpenings& assemblyOpenings);

// Returns false if the opening lies beside its host, as in some files. It then cuts nothing, and the caller must warn
// the user with warnOpeningMisses.
bool doesOpeningMeetHost(const ProductShape& opening, const BBox& extentOfHost,
                         std::span<const IFCExtrusion> bodiesOfHost);
void warnOpeningMisses(int openingStepId, ImportSession& session);

struct ProductOpening {
    IFCAnyHandle entity;
    ProductShape shape;
};
// Returns the openings of a product, in document coordinates. Those that can't be read are left out, with a warning.
std::vector<ProductOpening> readOpenings(const IFCAnyHandle& product, ImportSession& session);
// Subtracts the openings, which must be in the same coordinate system as the shape. Returns false, after a warning, if
// one cuts nothing or fails.
bool cutOpenings(const IFCAnyHandle& product, std::span<const ProductOpening> openings, ImportSession& session,
                 ProductShape& shape);

// Returns the opening as it is stored with the product.
StoredOpening makeStoredOpening(const IFCAnyHandle& opening, const ProductShape& hole);
// Stores the GlobalIds and names of a product's openings, which must be in the same order as in its family.
void keepOpeningIdsAndNames(std::span<const IFCAnyHandle> openings, ImportSession& session, IFCPropertyMap& properties);

// Reads the openings of a product that becomes an in-place component, and subtracts them from its body, together with
// those of the assemblies around it.
void cutOpenings(const IFCAnyHandle& product, ImportSession& session, const AssemblyOpenings& assemblyOpenings,
                 ProductShape& shape);
