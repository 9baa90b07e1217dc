// The state that all writers share: the document, the file, and the products written so far.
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

    // Writes the type and the properties of a product. `shapes` are those that it shares with others, if any.
    void describe(const Element& element, const ElementClass& kind, const IFCAnyHandle& product,
                  const IFCTypeInfo& shapes = {});

    ADocument& document;
    ExporterIFC& session;

    std::map<ElementId, IFCAnyHandle> products;
    std::map<ElementId, std::vector<ElementId>> wholes;    // assemblies that aren't written yet, with their parts
    std::map<ElementId, const Element*> frames;            // by group, what it has beside its parts
    std::map<IFCAnyHandle, ElementId> wholeOf;             // by part
    std::map<IFCAnyHandle, ElementId> rooms;               // by product, the room that contains it
    // The elements that show a site, building or storey, such as the terrain.
    std::map<IFCAnyHandle, std::vector<const Element*>> shapesOf;

    ElementProperties common{session};
    ParameterSets properties{session};
    TypeObjects types{session, properties};
    Materials materials{document, session};
    DrawnTogether drawings;
    FurtherPlaces places{document, session};
};
