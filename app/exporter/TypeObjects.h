// The types of elements: one entity for all that share a type and a class.
#pragma once

#include <map>

#include "ExporterIFC.h"
#include "IFCTypeInfo.h"

class Element;

// Building services are told apart by their types alone: a sink is an IfcFlowTerminal with an IfcSanitaryTerminalType. Gives the
// product's class for the name of such a kind, "IfcSanitaryTerminal"; empty for others.
AString findClassOfKind(IFCFileOwner& file, const AString& kind);

// An entity of that class, without a word where the schema has none.
IFCAnyHandle tryToCreate(IFCFileOwner& file, const AString& name);

class TypeObjects {
public:
    explicit TypeObjects(ExporterIFC& session) : session_(session) {}
    // Notes the relation for the end of the export. The shapes are those that the element shares with others, if any.
    void add(const Element& element, const IFCAnyHandle& product, const IFCTypeInfo& shapes = {});

private:
    const AString& getKey(const Element& element, const IFCAnyHandle& product);
    AString getClassOfType(const Element& element, const IFCAnyHandle& product);
    IFCAnyHandle createType(const Element& element, const IFCAnyHandle& product, const AString& className, const IFCTypeInfo& shapes);

    ExporterIFC& session_;
    std::map<ElementId, AString> keys_;    // of types in the document: those with the same are one in the file
    std::map<std::tuple<AString, AString, bool>, IFCAnyHandle> types_;    // mirrored ones have shapes of their own
};
