// Copies products that the file has several times, such as the flights of stairs that serve many storeys.
//
//   const IFCAnyHandle upstairs = copyStairFlight(session, stairs, flight, placementUpstairs);
//
// A copy has a new GlobalId and its own representations, which share the items of the source, so geometry is written
// once. The copy of a product that wasn't written or was deleted is an empty handle. A transaction is needed.
#pragma once

#include "module/export/session/ExportSession.h"

class Element;

struct ProductCopier {
    const char* className;
    const char* additionalAttributes[4] = {};    // in addition to those that every element has

    // Copies the product `source`. The copy gets a new GlobalId, and a copy of `placement`.
    IFCAnyHandle operator()(ExportSession& session, const Element& element, const IFCAnyHandle& source,
                            const IFCAnyHandle& placement) const;
};

inline constexpr ProductCopier copyRampFlight{"IfcRampFlight"};
inline constexpr ProductCopier copyStairFlight{"IfcStairFlight",
                                               {"NumberOfRiser", "NumberOfTreads", "RiserHeight", "TreadLength"}};
inline constexpr ProductCopier copySlab{"IfcSlab", {"PredefinedType"}};
inline constexpr ProductCopier copyMember{"IfcMember"};

// Copies an IfcProductDefinitionShape; an empty handle stays empty. A representation that isn't an
// IfcShapeRepresentation is shared, with a warning.
IFCAnyHandle copyProductDefinitionShape(ExportSession& session, const Element& element, const IFCAnyHandle& shape);
