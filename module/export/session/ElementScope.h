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

// Whoever hands over an exporter and graphics may have changed both: the element is written with them, for as long as the scope lasts.
class GraphicsScope {
public:
    GraphicsScope(ExportSession& session, const Exporter& exporter, const Element& element, const GRep& graphics)
        : session_(session), exporter_(session.getCurrentExporter()), handedOver_(session.handedOver_) {
        session.getCurrentExporter() = Exporter(exporter);
        session.handedOver_ = {&element, &graphics};
    }
    GraphicsScope(ExportSession& session, const Element& element, const GRep& graphics)
        : GraphicsScope(session, session.getCurrentExporter(), element, graphics) {}
    ~GraphicsScope() {
        session_.getCurrentExporter() = std::move(exporter_);
        session_.handedOver_ = handedOver_;
    }
    GraphicsScope(const GraphicsScope&) = delete;
    GraphicsScope& operator=(const GraphicsScope&) = delete;

private:
    ExportSession& session_;
    Exporter exporter_;
    decltype(ExportSession::handedOver_) handedOver_;
};
