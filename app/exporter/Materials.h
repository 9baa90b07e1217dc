// Writes the materials of elements.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "ExporterIFC.h"

class Element;

class Materials {
public:
    Materials(const ADocument& document, ExporterIFC& session) : document_(document), session_(session) {}

    // Adds the element's materials to the product. They come from the first of these sources that has materials: a
    // user's choice, the element's file (unless its materials were changed since), another component of the same type
    // (for new or changed elements), and the geometry.
    void add(const Element& element, const IFCAnyHandle& product);
    // Uses only the materials and layers that the element had in its file, and returns false if it had none.
    bool addFromFile(const Element& element, const IFCAnyHandle& product);

private:
    struct Layer {
        AString material;
        double thickness;
        std::optional<bool> isVentilated;
        auto operator<=>(const Layer&) const = default;
    };
    using Layers = std::vector<Layer>;
    bool addMaterialsOf(const Element& elementWithMaterials, const Element& element, const IFCAnyHandle& product);
    const Element* findOtherWithMaterials(const Element& element);
    IFCAnyHandle getMaterial(const AString& name);
    IFCAnyHandle getLayerSet(const AString& name, const Layers& layers);
    IFCAnyHandle placeLayers(const IFCAnyHandle& set, const Element& element, const IFCAnyHandle& product);

    const ADocument& document_;
    ExporterIFC& session_;
    std::map<AString, IFCAnyHandle> materials_;         // by name
    std::map<AString, ElementId> documentMaterials_;    // by name; filled when needed
    std::map<std::pair<AString, Layers>, IFCAnyHandle> layerSets_;
    // By type: a component whose file names its materials. Types without such a component are missing.
    std::optional<std::map<ElementId, const Element*>> elementsWithMaterials_;
};
