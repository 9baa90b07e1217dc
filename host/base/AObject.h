// Run-time class information: the class of an object, with its name and bases.
//
//   class IFCPSetEntry : public IFCBaseEntry {
//       A_RUNTIME_CLASS(IFCPSetEntry)
//   public:
//       ...
//   A_RUNTIME_CLASS_RECORD(IFCPSetEntry, IFCBaseEntry)    // in the source file
//
//   if (const auto* entry = objectCast<IFCPSetEntry>(object)) ...
#pragma once

#include <string_view>

// Describes a class. Constant-initialised, so it exists before any code of its library runs.
class ARuntimeClass {
public:
    using GetClass = const ARuntimeClass& (*)();
    // `name` must be a string literal. `getBase` is null for AObject only.
    constexpr ARuntimeClass(const char* name, GetClass getBase) : name_(name), getBase_(getBase) {}
    ARuntimeClass(const ARuntimeClass&) = delete;
    ARuntimeClass& operator=(const ARuntimeClass&) = delete;

    const char* name() const { return name_; }
    const ARuntimeClass* base() const { return getBase_ ? &getBase_() : nullptr; }

    // Returns whether this is the other class or derived from it.
    bool isDerivedFrom(const ARuntimeClass& other) const;

    // Returns null if no such class is loaded.
    static const ARuntimeClass* find(std::string_view name);

private:
    const char* name_;
    GetClass getBase_;
};

// Registers a class for ARuntimeClass::find, until the library of the class is unloaded.
class ARuntimeClassInit {
public:
    explicit ARuntimeClassInit(const ARuntimeClass& registeredClass);
    ~ARuntimeClassInit();
    ARuntimeClassInit(const ARuntimeClassInit&) = delete;
    ARuntimeClassInit& operator=(const ARuntimeClassInit&) = delete;

private:
    friend class ARuntimeClass;

    const ARuntimeClass& registeredClass_;
    ARuntimeClassInit* next_;
};

class AObject {
public:
    AObject() = default;
    AObject(const AObject&) = default;
    AObject& operator=(const AObject&) = default;
    virtual ~AObject();

    static const ARuntimeClass& GetThisClass();
    virtual const ARuntimeClass& GetRuntimeClass() const;
};

// Returns null if the object is null or isn't a `Class`.
template <class Class, class Object>
Class* objectCast(Object* object) {
    return object && object->GetRuntimeClass().isDerivedFrom(Class::GetThisClass()) ? static_cast<Class*>(object)
                                                                                    : nullptr;
}

template <class Class, class Object>
const Class* objectCast(const Object* object) {
    return objectCast<Class>(const_cast<Object*>(object));
}

template <class Class, class Object>
bool isKindOf(const Object* object) {
    return objectCast<Class>(object) != nullptr;
}

#define A_RUNTIME_CLASS(Class)                                                              \
public:                                                                                     \
    static const ARuntimeClass& GetThisClass();                                             \
    const ARuntimeClass& GetRuntimeClass() const override { return Class::GetThisClass(); } \
    /* Other names, for external callers. */                                                \
    static const ARuntimeClass& _GetBaseClass() { return *GetThisClass().base(); }          \
    static const ARuntimeClass& _GetARunTimeClass() { return GetThisClass(); }              \
    static const ARuntimeClass& s_GetARunTimeClass() { return GetThisClass(); }             \
                                                                                            \
private:

#define A_RUNTIME_CLASS_RECORD(Class, Base)                                                  \
    static constinit const ARuntimeClass runtimeClassOf##Class(#Class, &Base::GetThisClass); \
    static const ARuntimeClassInit runtimeClassInitOf##Class(runtimeClassOf##Class);         \
    const ARuntimeClass& Class::GetThisClass() { return runtimeClassOf##Class; }
