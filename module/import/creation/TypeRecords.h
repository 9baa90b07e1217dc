// The types of a file. Writes their names, GlobalIds and parameters to the document's types and symbols, once for each.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <unordered_map>
#include <unordered_set>

#include "host/elements/shells/HostObj.h"
#include "module/import/creation/TypeInFile.h"

class ADocument;
class ElementCreator;
class FamilySymbol;
class PropertyParameters;

class TypeRecords {
public:
    explicit TypeRecords(PropertyParameters& parameters) : parameters_(parameters) {}
    ~TypeRecords();

    // Finds a type by its number in the file. Returns null if it hasn't been read yet.
    std::shared_ptr<const TypeInFile> find(int number) const;
    std::shared_ptr<const TypeInFile> add(TypeInFile type);

    // Reserves a GlobalId. Returns false if it is already taken.
    bool takeId(const AString& globalId) { return ids_.insert(globalId).second; }
    // Gives a GlobalId to a type that has none from the file. The id is derived from the project's GlobalId and the
    // type's name, so importing the file into another new project gives the same id.
    void addGlobalIdToType(ElementType& type);

    // Writes the data that the file has about the element's type into the element's symbol. Types get the data
    // themselves, and so do rooms and other elements for which the host has no types.
    void writeTypeData(const ElementCreator& creator, Element& element);

    // Types that were created for another width, by the original type and that width.
    using FittedTypes = std::map<std::pair<ElementId, long>, ElementId>;
    FittedTypes& getFittedTypes() { return fittedTypes_; }

private:
    void setSymbolData(const ElementCreator& creator, const Element& product, FamilySymbol& symbol);
    void setTypeParameters(ElementType& element, const TypeInFile& type);

    PropertyParameters& parameters_;
    std::unordered_set<AString> ids_;    // GlobalIds of types, and the texts that some are derived from
    std::unordered_map<int, std::shared_ptr<const TypeInFile>> byNumber_;
    std::map<AString, std::vector<std::shared_ptr<const TypeInFile>>> byName_;
    // The parameters that a type of the file has in each category.
    std::map<std::pair<const TypeInFile*, ElementId>, std::unique_ptr<ElementType>> typeParameters_;
    std::set<ElementId> symbolsWithData_;
    FittedTypes fittedTypes_;
};

// Sets the GlobalId of an element or type. An empty id changes nothing.
void setGlobalId(Element& element, const AString& globalId);
