// Many programs write a style without a name for each thing that they draw. Those that look alike share what the first one became:
//
//   const auto add = [&](const AString& name) { return addLineStyle(name, look); };
//   const ElementId made = addOrShare(style, "IfcCurveStyle", info.getNamelessStylesForWrite().lines, look, add);
#pragma once

#include "host/base/Set.h"
#include "host/document/display/Styles.h"
#include "module/import/shapes/looks/MaterialData.h"

struct NamelessStyles {
    crs::Map<MaterialLook, ElementId> surfaces;
    crs::Map<GStyle, ElementId> lines;
    crs::Map<std::vector<LineSeg>, ElementId> linePatterns;
    crs::Map<FillPattern, ElementId> fillPatterns;
};

// A style that has a name is always added.
template <class Look, class Add>
ElementId addOrShare(const IFCAnyHandle& style, const char* kind, crs::Map<Look, ElementId>& nameless, const Look& look, const Add& add) {
    if (const AString name = style.getString("Name"); !name.empty()) return add(name);
    ElementId& shared = nameless[look];
    if (!shared.isValid()) shared = add(AString::format("%s #%d", kind, style.stepId()));
    return shared;
}
