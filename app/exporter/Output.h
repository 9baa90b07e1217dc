// The state that all writers share: the document, the file, and the products written so far.
#pragma once

#include <map>
#include <set>
#include <vector>

#include "app/exporter/Drawings.h"
#include "app/exporter/ElementProperties.h"
#include "app/exporter/Materials.h"
#include "app/exporter/ParameterSets.h"
#include "app/exporter/SpatialGroups.h"
#include "app/exporter/TypeObjects.h"
#include "host/document/model/ADocument.h"

struct Output {
    Output(ADocument& document, ExporterIFC& session) : document(document), session(session) {}

    // Writes the type and the properties of a product. `shapes` are those that it shares with others, if any.
    void writeTypeAndProperties(const Element& element, const ElementClass& kind, const IFCAnyHandle& product,
                                const IFCTypeInfo& shapes = {});

    ADocument& document;
    ExporterIFC& session;

    std::map<ElementId, IFCAnyHandle> products;
    std::map<ElementId, std::vector<ElementId>> pendingAssemblies;    // assemblies not yet written, with their parts
    // By group: the component that holds the group's own drawings, openings and type.
    std::map<ElementId, const Element*> groupComponents;
    std::map<IFCAnyHandle, ElementId> assemblyOf;    // for each part
    std::map<IFCAnyHandle, ElementId> roomOf;        // for each product in a room
    // By site, building or storey: the elements that have its shape or properties, such as the terrain.
    std::map<IFCAnyHandle, std::vector<const Element*>> elementsRepresenting;

    ElementProperties elementProperties{session};
    ParameterSets parameterSets{session};
    TypeObjects typeObjects{session, parameterSets};
    Materials materials{document, session};
    SharedAnnotations sharedAnnotations;
    SpatialGroups spatialGroups{document, session};
};
