// A library that extends the host, and the extension that it gives, for as long as this object lives. Filters must be
// gone before it.
//
//   const LoadedExtension module("libQuorbin.so");
//   std::unique_ptr<ItfFilter> filter = module->createFilter(&document, {}, FilterKind::Import);
#pragma once

#include "app/LoadedLibrary.h"
#include "host/document/interop/Extension.h"

class LoadedExtension {
public:
    // `file` lies beside the program. Throws a std::runtime_error when it is missing or gives no extension.
    explicit LoadedExtension(const char* file);
    ~LoadedExtension();
    LoadedExtension(const LoadedExtension&) = delete;
    LoadedExtension& operator=(const LoadedExtension&) = delete;

    IImportExportExtension* operator->() const { return extension_; }

private:
    const LoadedLibrary library_;
    IImportExportExtension* const extension_;
};
