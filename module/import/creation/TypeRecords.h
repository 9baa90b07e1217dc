// What a file says of its types, and the types and symbols of the document that got it.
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

    // By its number in the file; null while nobody has read it.
    std::shared_ptr<const TypeInFile> find(int number) const;
    std::shared_ptr<const TypeInFile> add(TypeInFile type);

    // Of a GlobalId: whether it was free until now.
    bool takeId(const AString& globalId) { return ids_.insert(globalId).second; }
    // What the file has no type for gets an id that follows from its name, so that it is the same in every export.
    void giveIdToMadeUpType(ElementType& type);

    // Writes it into the element when that is a type, else into its symbol, or, without one, into the element itself.
    void describe(const ElementCreator& creator, Element& element);

    // Types made because no other was as thick as the file wants it: by what they replace, and their width.
    using FittedTypes = std::map<std::pair<ElementId, long>, ElementId>;
    FittedTypes& getFittedTypes() { return fittedTypes_; }

private:
    void describeSymbol(const ElementCreator& creator, const Element& product, FamilySymbol& symbol);
    void describeType(ElementType& element, const TypeInFile& type);

    PropertyParameters& parameters_;
    std::unordered_set<AString> ids_;    // GlobalIds of types, and what they are made of
    std::unordered_map<int, std::shared_ptr<const TypeInFile>> byNumber_;
    std::map<AString, std::vector<std::shared_ptr<const TypeInFile>>> byName_;
    // What such a type looks like in each category.
    std::map<std::pair<const TypeInFile*, ElementId>, std::unique_ptr<ElementType>> descriptions_;
    std::set<ElementId> describedSymbols_;
    FittedTypes fittedTypes_;
};

// The element's own, or that of a type. Nothing happens without one.
void setGlobalId(Element& element, const AString& globalId);
