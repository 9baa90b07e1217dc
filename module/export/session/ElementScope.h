#pragma once

#include <utility>

#include "module/export/session/ExportSession.h"

// Names, material and style of what is written are those of this element, for as long as the scope lasts.
class ElementScope {
public:
    ElementScope(ExportSession& session, const Element& element, const GRep* graphics, const Exporter* host = nullptr) : session_(session) {
        session.pushExportState(element, graphics, host);
    }
    ~ElementScope() { session_.popExportState(); }
    ElementScope(const ElementScope&) = delete;
    ElementScope& operator=(const ElementScope&) = delete;

private:
    ExportSession& session_;
};

// Callers may hand over an exporter that they have changed: it counts for as long as the scope lasts.
class ExporterScope {
public:
    ExporterScope(ExportSession& session, const Exporter& exporter) : session_(session), former_(session.getCurrentExporter()) {
        session.getCurrentExporter() = Exporter(exporter);
    }
    ~ExporterScope() { session_.getCurrentExporter() = std::move(former_); }
    ExporterScope(const ExporterScope&) = delete;
    ExporterScope& operator=(const ExporterScope&) = delete;

private:
    ExportSession& session_;
    Exporter former_;
};

// The same with the graphics of an element, which is then written as they show it.
class GraphicsScope {
public:
    GraphicsScope(ExportSession& session, const Exporter& exporter, const Element& element, const GRep& graphics)
        : session_(session), exporter_(session, exporter), former_(session.handedOver_) {
        session.handedOver_ = {&element, &graphics};
    }
    GraphicsScope(ExportSession& session, const Element& element, const GRep& graphics)
        : GraphicsScope(session, session.getCurrentExporter(), element, graphics) {}
    ~GraphicsScope() { session_.handedOver_ = former_; }
    GraphicsScope(const GraphicsScope&) = delete;
    GraphicsScope& operator=(const GraphicsScope&) = delete;

private:
    ExportSession& session_;
    const ExporterScope exporter_;
    const decltype(ExportSession::handedOver_) former_;
};
