#pragma once

#include <utility>

#include "module/export/session/ExportSession.h"

// Names, material and style of what is written are those of this element, for as long as the scope lasts.
class ElementScope {
public:
    ElementScope(ExportSession& session, const Element& element, const GRep* graphics, const Exporter* host = nullptr)
        : session_(session) {
        session.pushExportState(element, graphics, host);
    }
    ~ElementScope() { session_.popExportState(); }
    ElementScope(const ElementScope&) = delete;
    ElementScope& operator=(const ElementScope&) = delete;

private:
    ExportSession& session_;
};

// Another value for as long as the scope lasts.
//
//   const ValueScope given(session.getCurrentExporter(), exporter);    // callers may hand over one that they have changed
template <class T>
class ValueScope {
public:
    ValueScope(T& place, T value) : place_(place), former_(std::exchange(place, std::move(value))) {}
    ~ValueScope() { place_ = std::move(former_); }
    ValueScope(const ValueScope&) = delete;
    ValueScope& operator=(const ValueScope&) = delete;

private:
    T& place_;
    T former_;
};

// What is written meanwhile has that material; with none, it keeps the element's.
inline ValueScope<ElementId> writeWithMaterial(ExportSession& session, ElementId material) {
    ElementId& current = session.getCurrentExporter().materialId;
    return {current, material.isValid() ? material : current};
}

// The element is written as these graphics show it.
inline ValueScope<HandedOver> writeAsShown(ExportSession& session, const Element& element, const GRep& graphics) {
    return {session.handedOver, {&element, &graphics}};
}
