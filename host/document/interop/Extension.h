// What a loaded library offers the host. It exports the two functions at the end, by which the host gets an extension
// and gives it back.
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
    // Null for a kind that the extension doesn't have.
    virtual std::unique_ptr<ItfFilter> createFilter(ADocument* document, InterfaceFileType fileType,
                                                    FilterKind kind) = 0;
};

extern "C" {
// Null when the library has none to give.
IImportExportExtension* NewExtension();
// Does nothing for null.
void DeleteExtension(IImportExportExtension* extension);
}
