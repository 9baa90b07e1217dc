#include "ExporterIFC.h"

#include "ExporterIFCRegistry.h"
#include "host/base/Diagnostics.h"
#include "host/document/model/Phases.h"
#include "module/common/DebugSwitches.h"
#include "module/common/GlobalId.h"
#include "module/export/styles/ExportStyles.h"
#include "module/toolkit/PublicCall.h"

namespace {

// The value under that key, or an empty one.
template <class Map>
typename Map::mapped_type find(const Map& map, const typename Map::key_type& key) {
    const auto found = map.find(key);
    return found == map.end() ? typename Map::mapped_type() : found->second;
}

}  // namespace

ExporterIFC::ExporterIFC(InterfaceFileType fileType, ADocument* document)
    : ItfExporter(fileType, FilterKind::Export, document),
      warnOnBadDoorStyleOperation_(DebugSwitches::IFCWarnOnBadDoorOperationTypes.isSet()),
      calcDoorStyleOperation_(DebugModes::IFCCalculateDoorOperationTypes.isSet()),
      styles_(std::make_unique<ExportStyles>()) {
    exporter_.layerTable = &getExportLayerTableForWrite();
    clearMaps();
}

ExporterIFC::~ExporterIFC() = default;

// --- what the host asks for --------------------------------------------------------------------------------

void ExporterIFC::doExport(const AString& fileName, ADocument* document, DBView* view) {
    fileName_ = fileName;
    IExporterIFC* const exporter = ExporterIFCRegistry::getIExporterIFC();
    if (!exporter) {
        ZolviAPILinkBinder::exportIFC(document, *this, view);
        return;
    }
    try {
        exporter->exportIFC(document, this, view);
    } catch (...) {
        // It may throw whatever it likes, and may have unregistered itself.
        dbgWarn(DbgSeverity::Serious, "An exception thrown from exportIFC.");
        if (ExporterIFCRegistry::isIFCExporterRegistered()) ExporterIFCRegistry::unregisterCurrentIFCExporter();
    }
}

Err ExporterIFC::exportElement(Exporter*, Element*, const GRep*) {
    throw InvalidOperationException(FunctionId::here(), "Writing elements is not built yet.");
}

ItfGenericError ExporterIFC::beginExport(const AUnits&, int) {
    throw InvalidOperationException(FunctionId::here(), "Beginning an export is not built yet.");
}

ItfGenericError ExporterIFC::endExport(Exporter*, const AString&) {
    throw InvalidOperationException(FunctionId::here(), "Ending an export is not built yet.");
}

void ExporterIFC::exportReset(Exporter*, double) {
    throw InvalidOperationException(FunctionId::here(), "Exporting at another scale is not built yet.");
}

// --- the records -------------------------------------------------------------------------------------------

bool ExporterIFC::exportAs2x2() const {
    return getFileVersion() == IFCVersion::IFC2x2 || getFileVersion() == IFCVersion::IFC2x2Coordination;
}

IFCAnyHandle ExporterIFC::get3DContextHandle(const AString& identifier) const { return find(contexts_, identifier); }

const IFCLevelInfo& ExporterIFC::getBuildingStorey(ElementId level) const {
    static const IFCLevelInfo none;
    if (!level.isValid() || storeys_.empty()) return none;
    const auto storey = storeys_.find(level);
    return storey == storeys_.end() ? storeys_.begin()->second : storey->second;
}

IFCLevelInfo* ExporterIFC::getBuildingStoreyForWrite(ElementId level) {
    const auto storey = storeys_.find(level);
    return storey == storeys_.end() ? nullptr : &storey->second;
}

IFCAnyHandle ExporterIFC::getRoomHnd(ElementId room) const { return find(rooms_, room); }

IFCAnyHandle ExporterIFC::findHostObjectHandle(ElementId element, ElementId level) const {
    for (const ElementId known : {level, kNoElement}) {
        const auto pieces = hostObjects_.find(known);
        if (pieces == hostObjects_.end()) continue;
        if (const IFCAnyHandle piece = find(pieces->second, element); piece.hasValue()) return piece;
    }
    return {};
}

const AllProjectPhases* ExporterIFC::getAllProjectPhases() const {
    if (!getDocument()) return nullptr;
    const auto* info = dynamic_cast<AllProjectPhasesInfo*>(AppInfo::getAppInfoFW(*getDocument(), AllProjectPhasesInfo::kInfoType));
    return info ? getDocument()->getElementAs<AllProjectPhases>(info->phasesId) : nullptr;
}

void ExporterIFC::clearMaps() {
    rooms_.clear();
    hostObjects_.clear();
    views_.clear();
    presentationLayers_.clear();
    styles_->texts = {};    // their size depends on the scale of the view
    forgetIssuedIFCGuids();
}

// --- for constructors that take the session ------------------------------------------------------------------

bool IFCFileOwner::isTransactionStarted(const ExporterIFC* exporterIFC) {
    requireArgument(exporterIFC, "exporterIFC");
    return exporterIFC->getFileOwner().isTransactionStarted();
}
