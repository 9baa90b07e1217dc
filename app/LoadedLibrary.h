// A shared library, loaded as long as this object lives.
#pragma once

#include <string>

class LoadedLibrary {
public:
    // `file` is in the program's folder. Throws a std::runtime_error on failure, as does function().
    explicit LoadedLibrary(const char* file);
    ~LoadedLibrary();
    LoadedLibrary(const LoadedLibrary&) = delete;
    LoadedLibrary& operator=(const LoadedLibrary&) = delete;

    template <class Function>
    Function* function(const char* name) const {
        return reinterpret_cast<Function*>(symbol(name));
    }

private:
    void* symbol(const char* name) const;

    void* library_;
};
