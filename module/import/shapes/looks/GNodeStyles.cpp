#include "module/import/shapes/looks/GNodeStyles.h"

#include "host/document/display/GGroup.h"
#include "host/geometry/solids/GPolyMesh.h"

static void setGStyleIfNone(auto& part, ElementId gStyle) {
    if (gStyle.isValid() && !part.getGStyleId().isValid()) part.setGStyleId(gStyle);
}

static void setMaterialIfNone(auto& part, ElementId material) {
    if (material.isValid() && !part.getMaterialId().isValid()) part.setMaterialId(material);
}

void setGStyleAndMatIdForGNode(GNode& node, ElementId gStyle, ElementId material) {
    if (auto* group = dynamic_cast<GGroup*>(&node)) {
        for (int i = 0; i < group->numSubNodes(); ++i) setGStyleAndMatIdForGNode(*group->getSubNodeForWrite(i), gStyle, material);
    } else if (auto* solid = dynamic_cast<Geometry*>(&node)) {
        for (Face& face : solid->faces()) setMaterialIfNone(face, material), setGStyleIfNone(face, gStyle);
        for (Edge& edge : solid->edges()) setGStyleIfNone(edge, gStyle);
    } else {
        if (auto* mesh = dynamic_cast<GPolyMesh*>(&node)) setMaterialIfNone(*mesh, material);
        setGStyleIfNone(node, gStyle);
    }
}

void replaceMaterials(GNode& node, const std::function<ElementId(ElementId)>& choose) {
    if (auto* group = dynamic_cast<GGroup*>(&node))
        for (int i = 0; i < group->numSubNodes(); ++i) replaceMaterials(*group->getSubNodeForWrite(i), choose);
    else if (auto* solid = dynamic_cast<Geometry*>(&node))
        for (Face& face : solid->faces()) face.setMaterialId(choose(face.getMaterialId()));
    else if (auto* mesh = dynamic_cast<GPolyMesh*>(&node))
        mesh->setMaterialId(choose(mesh->getMaterialId()));
}

void setLooksOfTool(Geometry& tool, const Geometry& body) {
    if (!body.isEmpty()) setGStyleAndMatIdForGNode(tool, body.faces()[0].getGStyleId(), body.faces()[0].getMaterialId());
}
