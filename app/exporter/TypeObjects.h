// The types of elements: one entity for all that share a type and a class.
#pragma once

#include <map>

#include "ExporterIFC.h"
#include "IFCTypeInfo.h"
#include "app/exporter/ElementClass.h"

class ParameterSets;

class TypeObjects {
public:
    TypeObjects(ExporterIFC& session, ParameterSets& properties) : session_(session), properties_(properties) {}
    // Notes the relation for the end of the export. The shapes are those that the element shares with others, if any.
    // False when the file has no type for it.
    bool add(const Element& element, const ElementClass& kind, const IFCAnyHandle& product, const IFCTypeInfo& shapes);

private:
    ElementId findType(const Element& element);
    ElementClass findClass(const Element& element, const ElementClass& kind, const IFCAnyHandle& product);
    IFCAnyHandle createType(const Element& element, const ElementClass& ofProduct, const IFCAnyHandle& product,
                            const ElementClass& ofType, const IFCTypeInfo& shapes);

    void keepGlobalId(ElementId type, const IFCAnyHandle& object, bool isVariant);

    ExporterIFC& session_;
    ParameterSets& properties_;
    std::map<ElementId, ElementId> firstOfType_;               // several types of the document may be one in the file
    std::map<AString, std::vector<const Element*>> firsts_;    // by that one's id, while they say the same
    // The classes of types, by the type in the file, and by the entity and the class of the product.
    std::map<std::tuple<ElementId, AString, ElementClass>, ElementClass> classes_;
    // By the type in the file and its class; mirrored products and standard walls have types of their own.
    std::map<std::tuple<ElementId, ElementClass, bool>, IFCAnyHandle> types_;
    // Which object has the GlobalId of a type, and whether another should have it.
    std::map<ElementId, std::pair<IFCAnyHandle, bool>> holders_;
};
