#include "host/base/AObject.h"
#include "host/base/DllStatics.h"
#include "host/base/ReferenceableClass.h"

namespace {

constinit ARuntimeClassInit* newestClass = nullptr;
constinit DllStatics* newestLibrary = nullptr;

template <class Item>
void unlink(Item*& first, Item* item, Item* Item::*next) {
    Item** link = &first;
    while (*link && *link != item) link = &((*link)->*next);
    if (*link) *link = item->*next;
}

constinit const ARuntimeClass rootClass("AObject", nullptr);
const ARuntimeClassInit rootClassInit(rootClass);

}    // namespace

ReferenceableClass::~ReferenceableClass() = default;

// --- classes -------------------------------------------------------------------------------------------------------

bool ARuntimeClass::isDerivedFrom(const ARuntimeClass& other) const {
    for (const ARuntimeClass* c = this; c; c = c->base()) {
        if (c == &other) return true;
    }
    return false;
}

const ARuntimeClass* ARuntimeClass::find(std::string_view name) {
    for (const ARuntimeClassInit* i = newestClass; i; i = i->next_) {
        if (i->registeredClass_.name() == name) return &i->registeredClass_;
    }
    return nullptr;
}

ARuntimeClassInit::ARuntimeClassInit(const ARuntimeClass& registeredClass)
    : registeredClass_(registeredClass), next_(newestClass) {
    newestClass = this;
}
ARuntimeClassInit::~ARuntimeClassInit() { unlink(newestClass, this, &ARuntimeClassInit::next_); }

AObject::~AObject() = default;
const ARuntimeClass& AObject::GetThisClass() { return rootClass; }
const ARuntimeClass& AObject::GetRuntimeClass() const { return rootClass; }

// --- singletons ----------------------------------------------------------------------------------------------------

Singleton::~Singleton() = default;

void Singleton::_registerSingleton(Singleton* singleton, DllRoots& roots) {
    singleton->older_ = roots.newest;
    roots.newest = singleton;
}

void Singleton::_nukeAllFromOneDll(DllRoots& roots) {
    while (Singleton* singleton = roots.newest) {
        roots.newest = singleton->older_;
        singleton->_breakIdentity();
        delete singleton;
    }
}

// --- libraries -----------------------------------------------------------------------------------------------------

bool DllStatics::DllMainFunc(void*, DllReason reason) {
    if (reason == DllReason::ProcessDetach) {
        unlink(newestLibrary, this, &DllStatics::next);
        return true;
    }
    if (find(moduleName)) return false;
    next = newestLibrary;
    newestLibrary = this;
    return true;
}

const DllStatics* DllStatics::find(std::string_view moduleName) {
    for (const DllStatics* library = newestLibrary; library; library = library->next) {
        if (library->moduleName == moduleName) return library;
    }
    return nullptr;
}
