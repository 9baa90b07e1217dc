// What elements are made of: as the file says that they came from, or as it shows.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "ExporterIFC.h"

class Element;

class Materials {
public:
    Materials(const ADocument& document, ExporterIFC& session) : document_(document), session_(session) {}

    // Those that it is said to be made of come before those that it shows. One that has got another type is made of
    // what others of that are.
    void add(const Element& element, const IFCAnyHandle& product);
    // False when its file named none.
    bool addThoseInFile(const Element& element, const IFCAnyHandle& product);

private:
    struct Layer {
        AString material;
        double thickness;
        std::optional<bool> isVentilated;
        auto operator<=>(const Layer&) const = default;
    };
    using Layers = std::vector<Layer>;
    bool addThoseOf(const Element& named, const Element& element, const IFCAnyHandle& product);
    const Element* findOtherOfType(const Element& element);
    IFCAnyHandle getMaterial(const AString& name);
    IFCAnyHandle getLayerSet(const AString& name, const Layers& layers);
    IFCAnyHandle placeLayers(const IFCAnyHandle& set, const Element& element, const IFCAnyHandle& product);

    const ADocument& document_;
    ExporterIFC& session_;
    std::map<AString, IFCAnyHandle> materials_;    // that elements name
    std::map<AString, ElementId> ownMaterials_;    // of the document, once somebody has asked
    std::map<std::pair<AString, Layers>, IFCAnyHandle> layerSets_;
    // An element of each type whose materials a file names.
    std::optional<std::map<ElementId, const Element*>> namedOfTypes_;
};
