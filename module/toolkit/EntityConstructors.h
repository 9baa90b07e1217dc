// Helpers for writing entity constructors. Most constructors are a single statement with the entity and its attributes.
//
//   IFCAnyHandle IFCFileOwner::createMaterialLayer(const IFCAnyHandle& material, double layerThickness) {
//       return create("IfcMaterialLayer", {{"Material", material}, {"LayerThickness", layerThickness}});
//   }
//
// The type of a value determines how it's written, and when its attribute stays unset instead:
//
//   IFCLabel, IFCValue, IFCMeasureValue, IFCHandleOrValue, EDMInteger, ...    without a value
//   IFCAnyHandle                                                              without an entity
//   IFCLiteral, from a table of LiteralTables.h                               if empty
//   vectors and sets                                                          if empty
//   AString, int, double, bool                                                never: they are always written
//
// If an attribute needs something else, the constructor wraps the value:
//
//   {"ShapeType", asLiteral(shapeType)}              an AString with an enumeration literal
//   {"Depth", withoutType(depth)}                    the number of an IFCValue, without its type name
//   {"RelatingPriorities", evenIfEmpty(list)}        writes an empty list as an empty aggregate
//
// `create` requires a transaction, `createWithoutTransaction` doesn't. `setAttributes` writes to an existing entity.
// Constructors check their arguments first:
//
//   requireArgument(familyInstance, "familyInstance");
#pragma once

#include "IFCAggregate.h"
#include "IFCFileOwner.h"
#include "IFCHandleOrValue.h"
#include "IFCLabel.h"
#include "IFCMeasureValue.h"
#include "IFCValue.h"
#include "module/toolkit/LiteralTables.h"
#include "module/toolkit/PublicCall.h"

struct LiteralText {
    const AString& text;
};
inline LiteralText asLiteral(const AString& text) { return {text}; }

struct ValueWithoutType {
    const IFCValue& value;
};
inline ValueWithoutType withoutType(const IFCValue& value) { return {value}; }

template <class List>
struct WrittenEvenIfEmpty {
    const List& list;
};
template <class List>
WrittenEvenIfEmpty<List> evenIfEmpty(const List& list) {
    return {list};
}

// An attribute's name, and a pointer to its value. Only valid within the statement that creates it.
class EntityAttribute {
public:
    template <class Value>
    EntityAttribute(const char* name, const Value& value)
        : name_(name), value_(&value), write_([](const IFCAnyHandle& entity, const char* attribute, const void* v) {
              write(entity, attribute, *static_cast<const Value*>(v));
          }) {}

    void writeTo(const IFCAnyHandle& entity) const { write_(entity, name_, value_); }

private:
    template <class Value>
    static void write(const IFCAnyHandle& entity, const char* name, const Value& value) {
        // An enumeration would be written as its number.
        static_assert(!std::is_enum_v<Value>, "look the literal up in a table of LiteralTables.h");
        entity.set(name, value);
    }
    static void write(const IFCAnyHandle& entity, const char* name, const IFCLiteral& literal) {
        entity.setEnum(name, literal.text);
    }
    static void write(const IFCAnyHandle& entity, const char* name, const LiteralText& literal) {
        entity.setEnum(name, literal.text);
    }
    static void write(const IFCAnyHandle& entity, const char* name, const ValueWithoutType& v) {
        entity.setValueNoType(name, v.value);
    }
    template <class List>
    static void write(const IFCAnyHandle& entity, const char* name, const WrittenEvenIfEmpty<List>& v) {
        entity.set(name, v.list, IFCEmptyList::Write);
    }

    const char* name_;
    const void* value_;
    void (*write_)(const IFCAnyHandle&, const char*, const void*);
};

void setAttributes(const IFCAnyHandle& entity, std::initializer_list<EntityAttribute> attributes);

// The inherited attributes, with the values of the parameters that IFC_ROOT_PARAMETERS and IFC_PRODUCT_PARAMETERS
// declare. By convention, they come last in a list.
#define IFC_ROOT_ATTRIBUTES \
    {"GlobalId", globalId}, {"OwnerHistory", ownerHistory}, {"Name", name}, { "Description", description }
#define IFC_PRODUCT_ATTRIBUTES                                                                            \
    {"ObjectPlacement", objectPlacement}, {"Representation", representation}, {"ObjectType", objectType}, \
        IFC_ROOT_ATTRIBUTES
