// One element that stands in the file several times: the flights of stairs that serve many storeys.
//
//   const IFCAnyHandle upstairs = copyStairFlight(session, stairs, flight, placementUpstairs);
//
// A copy is a product of its own, with a new GlobalId and representations of its own, which share the items of the
// source: geometry is written once. What wasn't written, or was deleted, has no copy: the handle is empty. A
// transaction is needed.
#pragma once

#include "module/export/session/ExportSession.h"

class Element;

struct ProductCopier {
    const char* entity;
    const char* ownAttributes[4] = {};    // beside those that every element has

    // The copy's placement is one of its own, at the same place.
    IFCAnyHandle operator()(ExportSession& session, const Element& element, const IFCAnyHandle& source,
                            const IFCAnyHandle& placement) const;
};

inline constexpr ProductCopier copyRampFlight{"IfcRampFlight"};
inline constexpr ProductCopier copyStairFlight{"IfcStairFlight",
                                               {"NumberOfRiser", "NumberOfTreads", "RiserHeight", "TreadLength"}};
inline constexpr ProductCopier copySlab{"IfcSlab", {"PredefinedType"}};
inline constexpr ProductCopier copyMember{"IfcMember"};

// An IfcProductDefinitionShape; an empty handle without one. A representation that isn't an IfcShapeRepresentation
// comes as it is, with a warning.
IFCAnyHandle copyProductDefinitionShape(ExportSession& session, const Element& element, const IFCAnyHandle& shape);
