// The export session: the filter through which the host writes a document as an IFC file. The external exporter that is
// registered with ExporterIFCRegistry does the writing; the session keeps what it needs for the length of one export.
//
//   void MyExporter::exportIFC_(ADocument& document, ExporterIFC& session, DBView* view) {
//       IFCFileOwner& file = session.getFileOwner();
//       double width = session.getLinearScale() * widthInFeet;
//
// So far it hands over to the exporter, keeps these records, and writes solids from outlines, curves and styles. Writing whole
// elements is not built yet.
#pragma once

#include "IFCFileOwner.h"
#include "IFCLevelInfo.h"
#include "QuorbinApi.h"
#include "host/document/interop/ItfFilter.h"

class AllProjectPhases;
class IFCInfo;
struct ExportStyles;

class QUORBIN_API ExporterIFC : public ItfExporter {
public:
    ExporterIFC(InterfaceFileType fileType, ADocument* document);
    ~ExporterIFC() override;

    // --- what the host asks for ---------------------------------------------------------------------------
    ItfExportInfo* getExportInfo() const override { return exportInfo_.get(); }
    // Writes graphics into the current record. With null it works for the current element; with an offset, in feet, everything
    // is written that far from where it is.
    std::unique_ptr<GVisitor> createGNodeExporter(Exporter* exporter) override;
    std::unique_ptr<GVisitor> createGNodeExporter(Exporter* exporter, const XYZ& offset);
    Err exportElement(Exporter* exporter, Element* element, const GRep* graphics) override;
    ItfGenericError beginExport(const AUnits& units, int spaceBoundaryLevel) override;
    // An exporter that throws is not asked again: it is unregistered.
    void doExport(const AString& fileName, ADocument* document, DBView* view) override;
    ItfGenericError endExport(Exporter* exporter, const AString& text) override;
    void exportReset(Exporter* exporter, double scale) override;
    // For the external exporter: the session itself knows no option.
    void setIFCOptions(const crs::Map<AString, AString>& options) override { options_ = options; }
    const crs::Map<AString, AString>& getOptions() const { return options_; }

    // --- the file -----------------------------------------------------------------------------------------
    IFCFileOwner& getFileOwner() { return fileOwner_; }
    const IFCFileOwner& getFileOwner() const { return fileOwner_; }
    const AString& getFileName() const { return fileName_; }
    // File units per foot.
    double getLinearScale() const { return importExportInfo_.getLinearScale(); }
    void setLinearScale(double scale) { importExportInfo_.setLinearScale(scale); }
    // The context for three-dimensional shapes of that kind, such as "Body"; empty when there is none.
    IFCAnyHandle get3DContextHandle(const AString& identifier) const;
    void set3DContextHandle(const IFCAnyHandle& context, const AString& identifier) { contexts_[identifier] = context; }
    // The one for drawings.
    const IFCAnyHandle& get2DContextHandle() const { return context2D_; }
    void set2DContextHandle(const IFCAnyHandle& context) { context2D_ = context; }

    // Who wrote the file; belongs to everything that has a GlobalId.
    const IFCAnyHandle& getOwnerHistoryHandle() const { return ownerHistory_; }
    void setOwnerHistoryHandle(const IFCAnyHandle& ownerHistory) { ownerHistory_ = ownerHistory; }

    IFCVersion getFileVersion() const { return IFCExportOptions::getFileVersionForInterfaceType_(getFileType()); }
    bool exportAs2x2() const;

    // --- the element being written ------------------------------------------------------------------------
    Exporter& getCurrentExporter() { return exporter_; }
    // What collects its geometry: the record pushed last, null without one. Records stay their owners'.
    IFCInfo* getCurrIFCInfo() const { return infos_.empty() ? nullptr : infos_.back(); }
    void pushIFCInfo(IFCInfo* info) { infos_.push_back(info); }
    void popIFCInfo() { if (!infos_.empty()) infos_.pop_back(); }

    // --- the building -------------------------------------------------------------------------------------
    // By level, in the order of their ids.
    const crs::Map<ElementId, IFCLevelInfo>& getBuildingStoreys() const { return storeys_; }
    crs::Map<ElementId, IFCLevelInfo>& getBuildingStoreysForWrite() { return storeys_; }
    // The first storey takes what stands on a level that isn't written. Without a level the record is empty.
    const IFCLevelInfo& getBuildingStorey(ElementId level) const;
    IFCLevelInfo* getBuildingStoreyForWrite(ElementId level);    // null for a level that isn't written

    IFCAnyHandle getRoomHnd(ElementId room) const;               // empty for a room that wasn't written
    void setRoomHnd(ElementId room, const IFCAnyHandle& space) { rooms_[room] = space; }

    // Walls and floors, which others are cut out of, may be written in one piece for each level. -1 is no level.
    void registerHostObject(ElementId element, ElementId level, const IFCAnyHandle& piece) { hostObjects_[level][element] = piece; }
    // The piece on that level or, failing that, the one on none; empty without either.
    IFCAnyHandle findHostObjectHandle(ElementId element, ElementId level) const;

    const AllProjectPhases* getAllProjectPhases() const;         // null when the document has none
    // Views whose own elements, such as texts, are written, with their levels.
    crs::Map<ElementId, ElementId>& getDBViewsToExportForWrite() { return views_; }
    // Shapes by the name of the layer that they are drawn on. Some may have been deleted since.
    crs::Map<AString, crs::Set<IFCAnyHandle>>& getPresentationLayerSetMapForWrite() { return presentationLayers_; }

    // Lines of views by what their exporter knows them by: an element, and whatever else it has chosen.
    using CurveAnnotationKey = std::pair<ElementId, IFCAnyHandle>;
    crs::Map<CurveAnnotationKey, IFCAnyHandle>& getCurveAnnotationMapForWrite() { return curveAnnotations_; }

    // --- how things look: each is written once and shared -------------------------------------------------
    // All need a transaction. They return an empty handle for what the document doesn't have. What is drawn on paper is
    // scaled to the size that it has in the building.
    IFCAnyHandle getOrCreateMaterialStyle(ElementId material);                                    // IfcSurfaceStyle
    IFCAnyHandle getOrCreateGStyle(ElementId graphicsStyle, double scale);                        // IfcCurveStyle
    IFCAnyHandle getOrCreateFillPattern(ElementId pattern, std::uint32_t colour, double scale);   // IfcFillAreaStyle
    IFCAnyHandle getOrCreateTextStyle(ElementId textType);                                        // IfcPresentationStyleAssignment
    // Says in the file how the material looks, whole and cut. Once is enough.
    void associateMaterialAndStyle(ElementId material, const IFCAnyHandle& written);

    // --- doors, as developers want them: what their switches said when the session was made -----------------
    bool warnOnBadDoorStyleOperation() const { return warnOnBadDoorStyleOperation_; }
    bool calcDoorStyleOperation() const { return calcDoorStyleOperation_; }

    // An export begins or ends: forgets what was written, and every GlobalId may be given out again.
    void clearMaps();

private:
    IFCAnyHandle getOrCreateContinuousCurveFont();
    IFCAnyHandle getOrCreateCurveFont(ElementId linePattern, double scale);

    const bool warnOnBadDoorStyleOperation_, calcDoorStyleOperation_;
    ItfImportExportInfo importExportInfo_;
    const std::unique_ptr<ItfExportInfo> exportInfo_ = std::make_unique<ItfExportInfo>(importExportInfo_);
    crs::Map<AString, AString> options_;
    IFCFileOwner fileOwner_;
    AString fileName_;
    crs::Map<AString, IFCAnyHandle> contexts_;
    IFCAnyHandle context2D_, ownerHistory_;
    Exporter exporter_;
    Arr<IFCInfo*> infos_;
    crs::Map<ElementId, IFCLevelInfo> storeys_;
    crs::Map<ElementId, IFCAnyHandle> rooms_;
    crs::Map<ElementId, crs::Map<ElementId, IFCAnyHandle>> hostObjects_;    // by level
    crs::Map<ElementId, ElementId> views_;
    crs::Map<AString, crs::Set<IFCAnyHandle>> presentationLayers_;
    crs::Map<CurveAnnotationKey, IFCAnyHandle> curveAnnotations_;
    const std::unique_ptr<ExportStyles> styles_;
};
