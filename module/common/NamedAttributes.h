// Functions that read and set the most common attributes:
//
//   const IFCAnyHandle placement = getObjectPlacement(wall);
//   for (const IFCAnyHandle& bound : getBounds(face)) ...
//   setOverallHeight(door, 2.1);
//
// Unset attributes are read as an empty handle, set or list. Setting an empty handle unsets the attribute.
#pragma once

#include "IFCAggregate.h"
#include "IFCAnyHandle.h"
#include "IFCLabel.h"

template <class Value>
struct AttributeGetter {
    const char* attribute;

    Value operator()(const IFCAnyHandle& entity) const {
        Value value;
        entity.get(attribute, value);
        return value;
    }
};

template <>
AString AttributeGetter<AString>::operator()(const IFCAnyHandle& entity) const;
template <>
IFCLabel AttributeGetter<IFCLabel>::operator()(const IFCAnyHandle& entity) const;

template <class Value>
struct AttributeSetter {
    const char* attribute;

    void operator()(const IFCAnyHandle& entity, const Value& value) const { entity.set(attribute, value); }
};

using IFCHandles = std::vector<IFCAnyHandle>;
using IFCHandleSet = std::set<IFCAnyHandle>;

// --- placements --------------------------------------------------------------------------------------------------
inline constexpr AttributeGetter<IFCAnyHandle> getObjectPlacement{"ObjectPlacement"};
inline constexpr AttributeSetter<IFCAnyHandle> setObjectPlacement{"ObjectPlacement"};
inline constexpr AttributeGetter<IFCAnyHandle> getPlacementRelTo{"PlacementRelTo"};
inline constexpr AttributeSetter<IFCAnyHandle> setPlacementRelTo{"PlacementRelTo"};
inline constexpr AttributeGetter<IFCAnyHandle> getRelativePlacement{"RelativePlacement"};
inline constexpr AttributeSetter<IFCAnyHandle> setRelativePlacement{"RelativePlacement"};
inline constexpr AttributeGetter<IFCAnyHandle> getLocation{"Location"};
inline constexpr AttributeGetter<std::vector<double>> getCoordinates{"Coordinates"};
inline constexpr AttributeGetter<std::vector<double>> getDirectionRatios{"DirectionRatios"};

// --- representations and faces -----------------------------------------------------------------------------------
inline constexpr AttributeGetter<IFCAnyHandle> getRepresentation{"Representation"};
inline constexpr AttributeGetter<IFCHandles> getRepresentationMaps{"RepresentationMaps"};
inline constexpr AttributeGetter<IFCAnyHandle> getContextOfItems{"ContextOfItems"};
inline constexpr AttributeGetter<IFCHandleSet> getItems{"Items"};
inline constexpr AttributeGetter<IFCHandleSet> getElements{"Elements"};    // of a geometric set or a derived unit
inline constexpr AttributeGetter<IFCAnyHandle> getOuter{"Outer"};
inline constexpr AttributeGetter<IFCHandleSet> getCfsFaces{"CfsFaces"};
inline constexpr AttributeGetter<IFCHandleSet> getBounds{"Bounds"};
inline constexpr AttributeGetter<IFCAnyHandle> getBound{"Bound"};
inline constexpr AttributeGetter<IFCHandles> getPolygon{"Polygon"};

// --- elements ----------------------------------------------------------------------------------------------------
inline constexpr AttributeGetter<IFCHandleSet> getRelatedObjects{"RelatedObjects"};
inline constexpr AttributeGetter<IFCAnyHandle> getRelatedOpeningElement{"RelatedOpeningElement"};
inline constexpr AttributeSetter<double> setOverallHeight{"OverallHeight"};
inline constexpr AttributeSetter<double> setOverallWidth{"OverallWidth"};

// --- texts -------------------------------------------------------------------------------------------------------
// If unset, these return an empty text.
inline constexpr AttributeGetter<AString> getObjectType{"ObjectType"};
inline constexpr AttributeGetter<AString> getNameLabel{"Name"};
inline constexpr AttributeGetter<AString> getRepresentationIdentifierLabel{"RepresentationIdentifier"};
inline constexpr AttributeGetter<AString> getRepresentationTypeLabel{"RepresentationType"};
// If unset, these return a label without a text, so that copies of the entity leave them unset, too.
inline constexpr AttributeGetter<IFCLabel> getOptionalNameLabel{"Name"};
inline constexpr AttributeGetter<IFCLabel> getOptionalDescriptionLabel{"Description"};

// --- others ------------------------------------------------------------------------------------------------------
// Returns the representations of a product or of a product definition shape.
IFCHandles getRepresentations(const IFCAnyHandle& productOrShape);
// Returns the relations to the whole that the entity is a part of. Empty for classes without such relations.
IFCHandleSet getDecomposes(const IFCAnyHandle& entity);
// Returns the members of a set without duplicates, in the order in which the file lists them. An IFCHandleSet would be
// sorted by the creation of the entities, which has no meaning.
IFCHandles getMembers(const IFCAnyHandle& entity, const char* attribute);
// Returns false if the orientation is unset.
bool getOrientation(const IFCAnyHandle& faceBound);
