// The interface of libraries that extend the host. They export the two functions at the end of this file.
#pragma once

#include <array>

#include "host/document/interop/ItfFilter.h"

namespace Morvane::Platform {

namespace Core {
using WString = AString;
using Version = std::array<int, 4>;
}    // namespace Core

namespace Runtime {

class IExtension {
public:
    virtual ~IExtension();
    virtual void onLoaded() {}
    virtual void onUnloading() {}
    virtual Core::WString getModuleName() const = 0;
    virtual Core::WString getDisplayName() const = 0;
    virtual const Core::Version& getVersion() const = 0;
};

}    // namespace Runtime
}    // namespace Morvane::Platform

class IImportExportExtension : public Morvane::Platform::Runtime::IExtension {
public:
    ~IImportExportExtension() override;
    // Returns null if the extension has no filter of this kind.
    virtual std::unique_ptr<ItfFilter> createFilter(ADocument* document, InterfaceFileType fileType,
                                                    FilterKind kind) = 0;
};

extern "C" {
// Creates the library's extension, or returns null if the library can't be used.
IImportExportExtension* NewExtension();
// Does nothing for null.
void DeleteExtension(IImportExportExtension* extension);
}
