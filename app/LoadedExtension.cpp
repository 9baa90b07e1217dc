#include "app/LoadedExtension.h"

#include <stdexcept>

LoadedExtension::LoadedExtension(const char* file)
    : library_(file), extension_(library_.function<decltype(NewExtension)>("NewExtension")()) {
    if (!extension_) throw std::runtime_error(std::string(file) + " provides no extension");
    extension_->onLoaded();
}

LoadedExtension::~LoadedExtension() {
    extension_->onUnloading();
    library_.function<decltype(DeleteExtension)>("DeleteExtension")(extension_);
}
