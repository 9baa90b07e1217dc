// A library that extends the host, loaded as long as this object lives. Destroy its filters first.
//
//   const LoadedExtension module("libQuorbin.so");
//   std::unique_ptr<ItfFilter> filter = module->createFilter(&document, {}, FilterKind::Import);
#pragma once

#include "app/LoadedLibrary.h"
#include "host/document/interop/Extension.h"

class LoadedExtension {
public:
    // `file` is in the program's folder. Throws a std::runtime_error if it can't be loaded or provides no extension.
    explicit LoadedExtension(const char* file);
    ~LoadedExtension();
    LoadedExtension(const LoadedExtension&) = delete;
    LoadedExtension& operator=(const LoadedExtension&) = delete;

    IImportExportExtension* operator->() const { return extension_; }

private:
    const LoadedLibrary library_;
    IImportExportExtension* const extension_;
};
