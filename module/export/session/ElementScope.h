#pragma once

#include <utility>

#include "module/export/session/ExportSession.h"

// Makes an element the session's current one, which provides names, material and style, until the scope ends.
class ElementScope {
public:
    ElementScope(ExportSession& session, const Element& element, const GRep* graphics,
                 const Exporter* hostExporter = nullptr)
        : session_(session) {
        session.pushExportState(element, graphics, hostExporter);
    }
    ~ElementScope() { session_.popExportState(); }
    ElementScope(const ElementScope&) = delete;
    ElementScope& operator=(const ElementScope&) = delete;

private:
    ExportSession& session_;
};

// Assigns a value, and restores the former one when the scope ends.
//
//   const ValueScope exporterScope(session.getCurrentExporter(), exporter);
template <class T>
class ValueScope {
public:
    ValueScope(T& target, T value) : target_(target), former_(std::exchange(target, std::move(value))) {}
    ~ValueScope() { target_ = std::move(former_); }
    ValueScope(const ValueScope&) = delete;
    ValueScope& operator=(const ValueScope&) = delete;

private:
    T& target_;
    T former_;
};

// Sets the material for the duration of the scope. An invalid id keeps the current one.
inline ValueScope<ElementId> overrideMaterial(ExportSession& session, ElementId material) {
    ElementId& current = session.getCurrentExporter().materialId;
    return {current, material.isValid() ? material : current};
}

// Replaces the graphics with which the element is exported, until the scope ends.
inline ValueScope<GraphicsOverride> overrideGraphics(ExportSession& session, const Element& element,
                                                     const GRep& graphics) {
    return {session.graphicsOverride, {&element, &graphics}};
}
