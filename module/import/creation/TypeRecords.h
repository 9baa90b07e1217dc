// What a file says of its types, and which types and symbols of the document have it by now.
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

    // Returns whether the GlobalId was still free.
    bool takeId(const AString& globalId) { return ids_.insert(globalId).second; }
    // For a type that the file doesn't have. The id derives from its name, so that it is the same in every export.
    void giveIdToMadeUpType(ElementType& type);

    // Writes it into the element if that is a type, or else into its symbol; without a symbol, into the element itself.
    void describe(const ElementCreator& creator, Element& element);

    // Types that were made because the given one had another width: by that type, and the width.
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

// The element may be a type. An empty id changes nothing.
void setGlobalId(Element& element, const AString& globalId);
