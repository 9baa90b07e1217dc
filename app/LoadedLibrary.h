// A shared library for as long as this object lives.
#pragma once

#include <string>

class LoadedLibrary {
public:
    // `file` lies beside the program. Throws a std::runtime_error that names what is missing.
    explicit LoadedLibrary(const char* file);
    ~LoadedLibrary();
    LoadedLibrary(const LoadedLibrary&) = delete;
    LoadedLibrary& operator=(const LoadedLibrary&) = delete;

    // Throws when the library has no such function.
    template <class Function>
    Function* function(const char* name) const {
        return reinterpret_cast<Function*>(symbol(name));
    }

private:
    void* symbol(const char* name) const;

    void* library_;
};
