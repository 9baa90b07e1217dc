// What entity constructors are written with. One is a single statement: the entity and its attributes, in the
// order in which they are written.
//
//   IFCAnyHandle IFCFileOwner::createMaterialLayer(const IFCAnyHandle& material, double layerThickness) {
//       return create("IfcMaterialLayer", {{"Material", material}, {"LayerThickness", layerThickness}});
//   }
//
// The type of a value decides how it reaches its attribute. Without a value the attribute stays unset:
//
//   IFCLabel, IFCValue, IFCMeasureValue, IFCHandleOrValue, EDMInteger, ...    when they hold none
//   IFCAnyHandle                                                              when it names no entity
//   IFCLiteral, from a table of LiteralTables.h                               when it is empty
//   vectors and sets                                                          when they are empty
//   AString, int, double, bool                                                never: they are always written
//
// and where an attribute wants something else, the constructor says so:
//
//   {"ShapeType", asLiteral(shapeType)}              an AString that names an enumeration literal
//   {"Depth", withoutType(depth)}                    an IFCValue's number without the name of its type
//   {"RelatingPriorities", evenIfEmpty(list)}        an empty list becomes an empty aggregate
//
// `create` refuses to work outside a transaction; `createFreely` is the same without that check. `setAttributes`
// writes to an entity that exists. A constructor that checks its arguments does so before all else:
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

// An attribute's name and a look at the value for it. It lives as long as the statement that holds it.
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
        // An enumeration would pass for its number.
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

// The inherited attributes, from parameters with the names that IFC_ROOT_PARAMETERS and its companions give them.
// They come last in a list.
#define IFC_ROOT_ATTRIBUTES \
    {"GlobalId", globalId}, {"OwnerHistory", ownerHistory}, {"Name", name}, { "Description", description }
#define IFC_PRODUCT_ATTRIBUTES                                                                            \
    {"ObjectPlacement", objectPlacement}, {"Representation", representation}, {"ObjectType", objectType}, \
        IFC_ROOT_ATTRIBUTES
