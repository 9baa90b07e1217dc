// Writes the graphics of the host, node by node, into the session's current record (IFCInfo.h). Without a record, nothing is
// written.
//
//   IFCGNodeExporter writer(session, session.getCurrentExporter());
//   writer.visit(*element.getGRep());
//
// The actions for the kinds of node stand in a table. So far it has groups, instances, filters and curves; faces, solids and
// meshes are passed over with a warning. A transaction is needed.
#pragma once

#include "ExporterIFC.h"
#include "host/display/GVisitor.h"

class IFCGNodeExporter final : public GVisitor {
public:
    // Everything is written that far from where it is, in feet.
    IFCGNodeExporter(ExporterIFC& session, const Exporter& exporter, const XYZ& offset = {})
        : session_(session), exporter_(exporter), offset_(offset) {}

    void visit(const GNode& node) override;
    const DBView* getDBView() const override { return exporter_.view; }
    bool isExcluded(const GNode& node) const override;

private:
    static const GVisitorActionMap<IFCGNodeExporter>& actions();

    void exportInstance(const GNode& node);
    void visitFilter(const GNode& node);
    void exportCurve(const GNode& node);
    void exportPolyLine(const GNode& node);
    void passOver(const GNode& node);

    ExporterIFC& session_;
    const Exporter exporter_;    // a copy: the session may go on to another element meanwhile
    const XYZ offset_;
};
