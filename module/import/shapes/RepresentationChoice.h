// Which of a product's representations is which. A wall has a body and an axis, a door a body and a plan.
//
//   const IFCAnyHandle axis = getAxisRepresentation(wall);
//   if (axis.hasValue()) …
#pragma once

#include "IFCAnyHandle.h"

class ImportSession;

// The first of that name, in whatever case; no value when there is none. Without a body by name, it is the only
// representation if that has no name, or else the first solids that aren't called something else.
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
IFCAnyHandle getAnnotationRepresentation(const IFCAnyHandle& product);    // or else the plan

// All that a product shows, by kind. The first four are always there, without a value when the product lacks them; the
// others follow. A second body is left out, and the user told.
enum RepresentationKind { kBodyShape, kAxisShape, kPlanShape, kBoundaryShape, kOtherShapes };
void getIFCRepresentationsByIdentifier(const IFCAnyHandle& product, ImportSession& session,
                                       std::vector<IFCAnyHandle>& representations);
