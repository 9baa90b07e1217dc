// Many programs write an unnamed style for each item. Equal ones share one style, pattern or material of the document:
//
//   const auto add = [&](const AString& name) { return addLineStyle(name, appearance); };
//   UnnamedStyles& unnamed = session.getStyles().getUnnamedStylesForWrite();
//   const ElementId made = addOrShare(style, "IfcCurveStyle", unnamed.lineStyles, appearance, add);
#pragma once

#include "host/document/display/Styles.h"
#include "module/import/shapes/styles/MaterialData.h"

struct UnnamedStyles {
    std::map<MaterialAppearance, ElementId> surfaceStyles;
    std::map<GStyle, ElementId> lineStyles;
    std::map<std::vector<LineSeg>, ElementId> linePatterns;
    std::map<FillPattern, ElementId> fillPatterns;
};

// Adds the style with `add`, and returns its id. If the style has no name, and an equal one without a name was added
// before, returns that one instead.
template <class Appearance, class Add>
ElementId addOrShare(const IFCAnyHandle& style, const char* kind, std::map<Appearance, ElementId>& unnamed,
                     const Appearance& appearance, const Add& add) {
    if (const AString name = style.getString("Name"); !name.empty()) return add(name);
    ElementId& shared = unnamed[appearance];
    if (!shared.isValid()) shared = add(AString::format("%s #%d", kind, style.stepId()));
    return shared;
}
