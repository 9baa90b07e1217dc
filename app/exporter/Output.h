// What the writers of all kinds share: the document that they read, the file that they write, and what has become
// of each element.
#pragma once

#include <map>
#include <set>
#include <vector>

#include "app/exporter/Drawings.h"
#include "app/exporter/ElementProperties.h"
#include "app/exporter/FurtherPlaces.h"
#include "app/exporter/Materials.h"
#include "app/exporter/ParameterSets.h"
#include "app/exporter/TypeObjects.h"
#include "host/document/model/ADocument.h"

struct Output {
    Output(ADocument& document, ExporterIFC& session) : document(document), session(session) {}

    // Relates a product to its type, and both to what they say. The shapes are those that the element shares
    // with others, if any.
    void describe(const Element& element, const ElementClass& kind, const IFCAnyHandle& product,
                  const IFCTypeInfo& shapes = {});

    ADocument& document;
    ExporterIFC& session;

    std::map<ElementId, IFCAnyHandle> products;
    std::map<ElementId, std::vector<ElementId>> wholes;    // with their parts, until these are joined
    std::map<ElementId, const Element*> frames;            // of groups: what they have beside their parts
    std::map<IFCAnyHandle, ElementId> wholeOf;             // of parts
    std::map<IFCAnyHandle, ElementId> rooms;               // where products stand
    // The ground of the site, and what else shows a place.
    std::map<IFCAnyHandle, std::vector<const Element*>> shapesOf;

    ElementProperties common{session};
    ParameterSets properties{session};
    TypeObjects types{session, properties};
    Materials materials{document, session};
    DrawnTogether drawings;
    FurtherPlaces places{document, session};
};
