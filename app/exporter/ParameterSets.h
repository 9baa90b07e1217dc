// Writes property sets. Imported properties stay in the set that they had in their file. Most parameters that users
// have added go into the set "User Parameters".
#pragma once

#include <map>
#include <vector>

#include "ExporterIFC.h"
#include "IFCValue.h"
#include "app/exporter/Classifications.h"

class Element;
struct ParamDef;
class ParameterValue;

// Converts a value to the units of the new file and, if possible, to the type that it had in its imported file. Returns
// an empty value for an unset reference, such as a missing material.
IFCValue createFileValue(const ADocument& document, const ParamDef& def, const ParameterValue& value,
                         double fileUnitsPerFoot);

bool hasPropertyOfSet(const Element& element, const AString& setName);

// Each object gets property sets of its own. shareEqualProperties later merges most of those that are equal.
class ParameterSets {
public:
    explicit ParameterSets(ExporterIFC& session);

    void add(const Element& element, const IFCAnyHandle& object) { add(std::vector{&element}, object); }
    // Adds the properties of a type to its type object. `product` is one of its products.
    void addToType(const Element& type, const IFCAnyHandle& object, const IFCAnyHandle& product);
    // Returns whether the element has parameters that are written as properties or classifications. Most built-in
    // parameters, such as sizes, aren't. For the common sets, see ExporterIFCUtils::hasUserProperties.
    static bool hasWrittenParameters(const Element& element);
    // Adds the properties of several elements that stand for one object; some may be null. If sets have the same name,
    // earlier elements take precedence.
    void add(const std::vector<const Element*>& elements, const IFCAnyHandle& object);
    void writeClassifications();

private:
    struct FoundSet {
        const Element* source;
        std::set<IFCAnyHandle> properties;
        std::set<AString> propertyNames;
    };
    using FoundSets = std::map<AString, FoundSet>;    // the sets of one object, by name
    FoundSets collectSets(const std::vector<const Element*>& elements, const IFCAnyHandle& object,
                          const IFCAnyHandle& product);
    void addFireRating(FoundSets& found, const Element& element, const IFCAnyHandle& object,
                       const IFCAnyHandle& product);
    // Some properties of imported sets are stored in parameters with other names. Returns these properties with their
    // current values, by the names of set and property.
    std::map<std::pair<AString, AString>, IFCAnyHandle> findRenamedProperties(const Element& element) const;
    void addProperty(FoundSets& found, const Element& element, const AString& setName, const ParamDef& def,
                     const ParameterValue& value);

    ExporterIFC& session_;
    std::vector<IFCPSetDescription> setsWithRenamedProperties_;    // with properties whose parameters have other names
    Classifications classifications_;
};
