// Writes type objects. Elements with the same type and class usually share one.
#pragma once

#include <map>

#include "ExporterIFC.h"
#include "IFCTypeInfo.h"
#include "app/exporter/ElementClass.h"

class ParameterSets;

class TypeObjects {
public:
    TypeObjects(ExporterIFC& session, ParameterSets& parameterSets)
        : session_(session), parameterSets_(parameterSets) {}
    // Creates the element's type object unless it exists. The product is related to it at the end of the export.
    // `shapes` are those that the element shares with others, if any. Returns false if no type object is needed or can
    // be created.
    bool add(const Element& element, const ElementClass& kind, const IFCAnyHandle& product, const IFCTypeInfo& shapes);

private:
    ElementId findFirstEquivalentType(const Element& element);
    ElementClass findTypeClass(const Element& element, const ElementClass& kind, const IFCAnyHandle& product);
    IFCAnyHandle createType(const Element& element, const ElementClass& productClass, const IFCAnyHandle& product,
                            const ElementClass& typeClass, const IFCTypeInfo& shapes);

    void assignGlobalId(ElementId type, const IFCAnyHandle& object, bool isVariant);

    ExporterIFC& session_;
    ParameterSets& parameterSets_;
    // Results of findFirstEquivalentType, by the type of the element.
    std::map<ElementId, ElementId> firstEquivalentType_;
    // Types of components by the GlobalId of the type in the file that they were made from. Equal types from the same
    // file are listed only once.
    std::map<AString, std::vector<const Element*>> typesByGlobalId_;
    // Classes of type objects. The key consists of the type from firstEquivalentType_, the name of the product's
    // entity, and its ElementClass.
    std::map<std::tuple<ElementId, AString, ElementClass>, ElementClass> typeClasses_;
    // Type objects, by the type from firstEquivalentType_ and their class. Mirrored doors and windows, and standard
    // walls, have separate ones.
    std::map<std::tuple<ElementId, ElementClass, bool>, IFCAnyHandle> typeObjects_;
    // For each type, the type object that has the type's GlobalId, and whether it is for a variant: see assignGlobalId.
    std::map<ElementId, std::pair<IFCAnyHandle, bool>> globalIdHolders_;
};
