// Creates the styles of doors and windows, with their operation, lining and panels. Sizes come from parameters of the
// element or its symbol.
#pragma once

#include "IFCLabel.h"
#include "module/export/session/ExportSession.h"

class ElementType;

struct StyleAttributes {
    const Element& element;    // an element of the type
    const ElementType& symbol;
    IFCLabel globalId, name, tag;
    std::vector<IFCAnyHandle> representationMaps;
};
// These functions need a transaction.
IFCAnyHandle createDoorStyle(ExportSession& session, const StyleAttributes& attributes);
IFCAnyHandle createWindowStyle(ExportSession& session, const StyleAttributes& attributes);
