#include "app/LoadedLibrary.h"

#include <dlfcn.h>

#include <filesystem>
#include <stdexcept>

LoadedLibrary::LoadedLibrary(const char* file) {
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe");
    library_ = dlopen((program.parent_path() / file).c_str(), RTLD_NOW | RTLD_LOCAL);
    if (!library_) throw std::runtime_error(dlerror());
}

LoadedLibrary::~LoadedLibrary() { dlclose(library_); }

void* LoadedLibrary::symbol(const char* name) const {
    if (void* found = dlsym(library_, name)) return found;
    throw std::runtime_error(dlerror());
}
