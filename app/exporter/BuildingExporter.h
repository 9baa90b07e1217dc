// The external exporter of this program: writes a whole document through the module's public interface.
//
//   ExporterIFCRegistry::registerIFCExporter(std::make_unique<BuildingExporter>(report, EDMExportType::Step));
//
// Rooms come first, for others stand in them; then walls, floors and roofs, then what stands in these, then
// everything else.
#pragma once

#include <vector>

#include "ExporterIFC.h"
#include "IExporterIFC.h"
#include "IFCFileWriteOptions.h"

class BuildingExporter final : public IExporterIFC {
public:
    // What an export tells its caller.
    struct Report {
        std::map<AString, int> entities;    // by class
        std::vector<AString> missing;       // elements that couldn't be written
        // With no area, or with that of their file although walls around them are gone.
        std::vector<AString> openRooms;
        std::set<AString> unknownClasses;    // as which users want elements to be written
        std::vector<AString> unheard;        // parameters among the IFC ones that no export has a use for
    };
    BuildingExporter(Report& report, EDMExportType::Enum format) : report_(report), format_(format) {}

private:
    void exportIFC_(ADocument& document, ExporterIFC& session, DBView* view) override;

    Report& report_;
    const EDMExportType::Enum format_;
};
