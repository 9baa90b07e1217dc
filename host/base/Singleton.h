// Objects that exist once for each loaded library, and go when it is unloaded, the newest first.
//
//   DllRoots roots;                                                   // one for the library
//   DllBasedSingleton<IFCInverseManager>* manager = nullptr;
//
//   IFCInverseManager& getIFCInverseManager() { return getSingleton(manager, roots); }
//
//   Singleton::_nukeAllFromOneDll(roots);                             // the very last act of the library
#pragma once

class Singleton;

// The singletons of one library. Empty without any code having run.
struct DllRoots {
    Singleton* newest = nullptr;
};

class Singleton {
public:
    Singleton() = default;
    virtual ~Singleton();
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

    // Makes its library forget it, so that whoever asks afterwards gets a new one.
    virtual void _breakIdentity() = 0;

    // The list owns it from then on.
    static void _registerSingleton(Singleton* singleton, DllRoots& roots);
    // Those too that are made while others are destroyed.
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
