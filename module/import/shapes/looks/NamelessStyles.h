// Many programs write a style without a name for each thing that they draw. Equal ones share what the first one became:
//
//   const auto add = [&](const AString& name) { return addLineStyle(name, look); };
//   const ElementId made = addOrShare(style, "IfcCurveStyle", info.getNamelessStylesForWrite().lines, look, add);
#pragma once

#include "host/document/display/Styles.h"
#include "module/import/shapes/looks/MaterialData.h"

struct NamelessStyles {
    std::map<MaterialLook, ElementId> surfaces;
    std::map<GStyle, ElementId> lines;
    std::map<std::vector<LineSeg>, ElementId> linePatterns;
    std::map<FillPattern, ElementId> fillPatterns;
};

// Styles with a name are always added.
template <class Look, class Add>
ElementId addOrShare(const IFCAnyHandle& style, const char* kind, std::map<Look, ElementId>& nameless, const Look& look,
                     const Add& add) {
    if (const AString name = style.getString("Name"); !name.empty()) return add(name);
    ElementId& shared = nameless[look];
    if (!shared.isValid()) shared = add(AString::format("%s #%d", kind, style.stepId()));
    return shared;
}
