// Finds the representations of a product by their purpose. A wall has a body and an axis, a door a body and a plan.
//
//   const IFCAnyHandle axis = getAxisRepresentation(wall);
//   if (axis.hasValue()) …
#pragma once

#include "IFCAnyHandle.h"

class ImportSession;

// Returns the first representation with that identifier, ignoring case, or no value. If none is called "Body", the body
// is the only representation if it has no name, or else the first one with solids, surfaces or mapped items, unless its
// name gives it another purpose, such as "Axis" or "Clearance".
IFCAnyHandle getIFCRepresentationByIdentifier(const IFCAnyHandle& product, const char* identifier);

inline IFCAnyHandle getAxisRepresentation(const IFCAnyHandle& product) {
    return getIFCRepresentationByIdentifier(product, "Axis");
}
inline IFCAnyHandle getBodyRepresentation(const IFCAnyHandle& product) {
    return getIFCRepresentationByIdentifier(product, "Body");
}
inline IFCAnyHandle getFacetationRepresentation(const IFCAnyHandle& product) {
    return getIFCRepresentationByIdentifier(product, "Facetation");
}
inline IFCAnyHandle getFootPrintRepresentation(const IFCAnyHandle& product) {
    return getIFCRepresentationByIdentifier(product, "FootPrint");
}
inline IFCAnyHandle getSurveyPointsRepresentation(const IFCAnyHandle& product) {
    return getIFCRepresentationByIdentifier(product, "SurveyPoints");
}
IFCAnyHandle getAnnotationRepresentation(const IFCAnyHandle& product);    // "Annotation" or else "Plan"

// Returns all representations by kind. The first four are always there, without a value if the product lacks them; any
// others follow. A second body is left out, with a warning.
enum RepresentationKind { kBodyShape, kAxisShape, kPlanShape, kBoundaryShape, kOtherShapes };
void getIFCRepresentationsByIdentifier(const IFCAnyHandle& product, ImportSession& session,
                                       std::vector<IFCAnyHandle>& representations);
