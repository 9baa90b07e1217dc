#include "module/import/creation/HostTypeCreators.h"

#include <algorithm>

#include "IFCKeptParameters.h"
#include "host/document/model/Names.h"
#include "host/elements/components/ImportMemory.h"
#include "host/geometry/curves/XYZ.h"
#include "module/import/creation/ElementCreatorSet.h"

HostObjAttrElementCreator::~HostObjAttrElementCreator() = default;

bool HostObjAttrElementCreator::Layer::operator==(const Layer& other) const {
    return material == other.material && almostEqual(width, other.width) && isVentilated == other.isVentilated;
}

void HostObjAttrElementCreator::setLayerSetName(const AString& name) {
    if (name != nameInFile_) getProperties().setText(IFCKept::LayerSetName, name);
}

bool HostObjAttrElementCreator::isValid() const {
    return std::any_of(layers_.begin(), layers_.end(),
                       [](const Layer& l) { return CompoundStructure::isValidLayer({l.width}); });
}

bool HostObjAttrElementCreator::isEqual(const ElementCreator& other) const {
    const auto& type = static_cast<const HostObjAttrElementCreator&>(other);
    return nameInFile_ == type.nameInFile_ && layers_ == type.layers_ && getProperties() == type.getProperties();
}

// The hash ignores widths, because almost equal ones count as equal.
std::size_t HostObjAttrElementCreator::getHash() const {
    std::size_t hash = std::hash<AString>()(nameInFile_) + 1;
    for (const Layer& layer : layers_) hash = hash * 31 + static_cast<std::size_t>(layer.material);
    return hash;
}

Err HostObjAttrElementCreator::createInternal() {
    std::vector<CompoundStructureLayer> layers;
    for (const Layer& layer : layers_) {
        const CompoundStructureLayer built{layer.width, MaterialFunctionAssignment::Structure,
                                           getSet().getElementIdForCreator(layer.material), layer.isVentilated};
        if (CompoundStructure::isValidLayer(built)) layers.push_back(built);
    }
    std::unique_ptr<HostObjAttr> type = makeType();
    type->setCompoundStructure(CompoundStructure(std::move(layers)));
    const auto isFree = [&](const AString& name) { return isNameFree<HostObjAttr>(getDocument(), name); };
    const AString& name = nameInFile_.empty() ? nameOfProduct_ : nameInFile_;
    type->setName(name.empty()
                      ? getOrCreateNewItemNumber(getDocument()).getNewItemNumber(type->getCategoryId(), "1", isFree)
                      : makeTypeName(name));
    const Element& added = getDocument().add(std::move(type));
    if (!name.empty()) rememberNameInFile(added, name);
    setElementId(added.getId());
    return 0;
}

// --- walls -----------------------------------------------------------------------------------------------------------

bool BasicWallTypeElementCreator::isEqual(const ElementCreator& other) const {
    return function_ == static_cast<const BasicWallTypeElementCreator&>(other).function_ &&
           HostObjAttrElementCreator::isEqual(other);
}

AString BasicWallTypeElementCreator::makeTypeName(const AString& name) const {
    return makeNameUnique<BasicWallType>(getDocument(), name);
}
