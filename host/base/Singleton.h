// Objects that exist once for each library. Unloading the library destroys them, the newest first.
//
//   DllRoots roots;                                                   // one for the library
//   DllBasedSingleton<IFCInverseManager>* manager = nullptr;
//
//   IFCInverseManager& getIFCInverseManager() { return getSingleton(manager, roots); }
//
//   Singleton::_nukeAllFromOneDll(roots);                             // the last thing that the library does
#pragma once

class Singleton;

// The list of a library's singletons. It is constant-initialised, so it exists before any code runs.
struct DllRoots {
    Singleton* newest = nullptr;
};

class Singleton {
public:
    Singleton() = default;
    virtual ~Singleton();
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

    // Resets the library's pointer, so that the next request creates a new object.
    virtual void _breakIdentity() = 0;

    // Takes ownership of the singleton.
    static void _registerSingleton(Singleton* singleton, DllRoots& roots);
    // Destroys all singletons of the library, including any that their destructors create.
    static void _nukeAllFromOneDll(DllRoots& roots);

private:
    Singleton* older_ = nullptr;
};

template <class Object>
class DllBasedSingleton : public Singleton {
public:
    explicit DllBasedSingleton(DllBasedSingleton*& pointer) : pointer_(pointer) { pointer = this; }
    void _breakIdentity() override { pointer_ = nullptr; }

    Object object;

private:
    DllBasedSingleton*& pointer_;
};

template <class Object>
Object& getSingleton(DllBasedSingleton<Object>*& pointer, DllRoots& roots) {
    if (!pointer) Singleton::_registerSingleton(new DllBasedSingleton<Object>(pointer), roots);
    return pointer->object;
}
