// The extension through which the host gets the module's import and export filters.
#include "ExporterIFC.h"
#include "ImporterIFC.h"
#include "QuorbinApi.h"
#include "host/base/Diagnostics.h"
#include "host/document/interop/Extension.h"
#include "module/api/Startup.h"

namespace {

using namespace Morvane::Platform::Core;

class IFCExtension final : public IImportExportExtension {
public:
    WString getModuleName() const override { return "Quorbin"; }
    WString getDisplayName() const override { return "IFC Import/Export"; }
    const Version& getVersion() const override {
        // Static, because the caller gets a reference that must outlive the call.
        static constexpr Version kVersion{1, 0, 0, 0};
        return kVersion;
    }

    // The caller owns the new filter. A kind that matches neither case leaves the switch and ends
    // in a warning and null.
    std::unique_ptr<ItfFilter> createFilter(ADocument* document, InterfaceFileType fileType, FilterKind kind) override {
        switch (kind) {
            case FilterKind::Import: return std::make_unique<ImporterIFC>(fileType, document);
            case FilterKind::Export: return std::make_unique<ExporterIFC>(fileType, document);
        }
        dbgWarn("Invalid type of filter.");
        return nullptr;
    }
};

}    // namespace

// Gives null when the module isn't accepted, so the host has to check. What it does get must go
// back through DeleteExtension, which keeps new and delete in the same module.
QUORBIN_API IImportExportExtension* NewExtension() { return isModuleAccepted() ? new IFCExtension : nullptr; }
QUORBIN_API void DeleteExtension(IImportExportExtension* extension) { delete extension; }
