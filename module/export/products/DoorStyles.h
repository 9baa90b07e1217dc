// Creates the types of doors and windows: how they open, and lining and panels from parameters of element and symbol.
#pragma once

#include "IFCLabel.h"
#include "module/export/session/ExportSession.h"

class ElementType;

struct StyleAttributes {
    const Element& element;    // one that has the style
    const ElementType& symbol;
    IFCLabel globalId, name, tag;
    std::vector<IFCAnyHandle> maps;    // representation maps
};
// Both need a transaction.
IFCAnyHandle createDoorStyle(ExportSession& session, const StyleAttributes& attributes);
IFCAnyHandle createWindowStyle(ExportSession& session, const StyleAttributes& attributes);
