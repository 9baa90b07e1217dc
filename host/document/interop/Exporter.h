// Describes the element that is being exported, and how its graphics are written.
#pragma once

#include "host/base/AString.h"
#include "host/base/ElementId.h"
#include "host/document/display/GGroup.h"
#include "host/document/interop/ExportLayerTable.h"

class DBView;

struct Exporter {
    // --- the element ---
    ElementId elementId, typeId, gStyleId, linePatternId, materialId;
    AString elementName;          // type, name and id: "Brick 240:Garden wall:184712"
    AString familyAndTypeName;    // "Window:Fixed 120"; one name if they are equal or one is empty
    int objectType = GRep::Model;

    // --- how its graphics are written ---
    const DBView* view = nullptr;
    GFilterTestData filterTestData;
    bool inFaceRegions = false;
    bool drawAllFaceRegionEdges = false;
    bool suppressCurvesAndFaces = false;
    bool exportExcludedNodes = false;
    bool tessellateArcs = false;
    TessEpsCntrl tessellation;

    // --- the whole export ---
    const ExportLayerTable* layerTable = nullptr;

    const AString& getElementName() const { return elementName; }
    void setObjectType(int type) { objectType = type; }
};
