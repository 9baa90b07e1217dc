// Writes the graphics of elements, node by node, into the session's current record (IFCInfo.h). Without a record,
// nothing is written.
//
//   IFCGNodeExporter writer(session, session.getCurrentExporter());
//   writer.visit(*element.getGRep());
//
// A table maps types of nodes to functions; those for faces are in FaceGraphics.cpp. A transaction is needed.
#pragma once

#include "host/document/display/GVisitor.h"
#include "module/export/session/ExportSession.h"

class Geometry;

class IFCGNodeExporter final : public GVisitor {
public:
    // Everything is moved by the offset, in feet. Coarse solids have few triangles on curved faces, but the contents of
    // symbols are never coarse.
    IFCGNodeExporter(ExportSession& session, const Exporter& exporter, const XYZ& offset = {}, bool isCoarse = false)
        : IFCGNodeExporter(session, std::make_shared<const Exporter>(exporter), offset, isCoarse) {}

    void visit(const GNode& node) override;
    const DBView* getDBView() const override { return exporter_->view; }
    bool isExcluded(const GNode& node) const override;

private:
    IFCGNodeExporter(ExportSession& session, const std::shared_ptr<const Exporter>& exporter, const XYZ& offset,
                     bool isCoarse)
        : session_(session), exporter_(exporter), offset_(offset), isCoarse_(isCoarse) {}
    static const GVisitorActionMap<IFCGNodeExporter>& actions();

    void exportSymbol(const GRep* symbol, Trf placement);
    void exportInstance(const GNode& node);
    void exportInstanceArray(const GNode& node);
    void visitFilter(const GNode& node);
    void exportCurve(const GNode& node);
    void exportPolyLine(const GNode& node);
    void exportBRep(const GNode& node);
    void exportFace(const GNode& node);
    void exportFacesOf(const Geometry& original, bool beginSetPerShell);
    void exportPolyMesh(const GNode& node);

    ExportSession& session_;
    const std::shared_ptr<const Exporter> exporter_;    // shared with the IFCGNodeExporter of each symbol
    const XYZ offset_;
    const bool isCoarse_;
};
