// The types of doors and windows: how they open, and what parameters of the element or its symbol say of
// lining and panels.
#pragma once

#include "IFCLabel.h"
#include "module/export/session/ExportSession.h"

class ElementType;

struct StyleAttributes {
    const Element& element;    // one that has the style
    const ElementType& symbol;
    IFCLabel globalId, name, tag;
    std::vector<IFCAnyHandle> maps;    // of shapes
};
// Both need a transaction.
IFCAnyHandle createDoorStyle(ExportSession& session, const StyleAttributes& attributes);
IFCAnyHandle createWindowStyle(ExportSession& session, const StyleAttributes& attributes);
