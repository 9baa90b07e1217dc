// The program's exporter. It writes a whole document through the module's public interface.
//
//   ExporterIFCRegistry::registerIFCExporter(std::make_unique<BuildingExporter>(report, EDMExportType::Step));
//
// The usual order is: rooms, because other elements are placed in them; walls, floors and roofs; hosted elements, such
// as doors; everything else.
#pragma once

#include <vector>

#include "ExporterIFC.h"
#include "IExporterIFC.h"
#include "IFCFileWriteOptions.h"

class BuildingExporter final : public IExporterIFC {
public:
    struct Report {
        std::map<AString, int> entityCounts;     // the number of entities with a GlobalId, by class
        std::vector<AString> missingElements;    // elements that couldn't be written
        // Rooms without an enclosed space of their own. Their area may be missing.
        std::vector<AString> unenclosedRooms;
        std::set<AString> unknownClasses;              // chosen for elements, but not IFC classes for products
        std::vector<AString> ineffectiveParameters;    // IFC parameters that users created, but that weren't written
    };
    BuildingExporter(Report& report, EDMExportType::Enum format) : report_(report), format_(format) {}

private:
    void exportIFC_(ADocument& document, ExporterIFC& session, DBView* view) override;

    Report& report_;
    const EDMExportType::Enum format_;
};
