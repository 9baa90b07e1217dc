#include "module/common/NamedAttributes.h"

template <>
AString AttributeGetter<AString>::operator()(const IFCAnyHandle& entity) const {
    return entity.getString(attribute);
}

template <>
IFCLabel AttributeGetter<IFCLabel>::operator()(const IFCAnyHandle& entity) const {
    EDMString text;
    entity.get(attribute, text);
    IFCLabel label;
    if (text.hasValue()) label.setLabel(text.text());
    return label;
}

IFCHandles getRepresentations(const IFCAnyHandle& productOrShape) {
    const bool isProduct = productOrShape.isType(IFCEntityType::IfcProduct);
    const IFCAnyHandle shape = isProduct ? getRepresentation(productOrShape) : productOrShape;
    return AttributeGetter<IFCHandles>{"Representations"}(shape);
}

IFCHandles getMembers(const IFCAnyHandle& entity, const char* attribute) {
    IFCHandles listed;
    entity.get(attribute, listed);
    IFCHandleSet seen;
    std::erase_if(listed, [&](const IFCAnyHandle& member) { return !seen.insert(member).second; });
    return listed;
}

IFCHandleSet getDecomposes(const IFCAnyHandle& entity) {
    IFCHandleSet relations;
    entity.getIfExist("Decomposes", relations);
    return relations;
}

bool getOrientation(const IFCAnyHandle& faceBound) {
    return AttributeGetter<EDMBoolean>{"Orientation"}(faceBound).isTrue();
}
