// Names, material and style of what is written are those of this element, for as long as the scope lasts.
#pragma once

#include "module/export/session/ExportSession.h"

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
