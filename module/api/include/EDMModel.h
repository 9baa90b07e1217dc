// One model in the toolkit, which holds either the entities of a file or its header.
//
//   Arr<IFCAnyHandle> products;
//   file.getEDMModel().getEntityList(IFCEntityType::IfcProduct, products, IFCSubtypes::Include);
#pragma once

#include <cstdint>

#include "IFCAnyHandle.h"
#include "IFCEntityType.h"
#include "QuorbinApi.h"
#include "host/base/Arr.h"

enum class IFCSubtypes { Exclude, Include };

class QUORBIN_API EDMModel {
public:
    EDMModel() = default;
    explicit EDMModel(std::uint32_t model) : model_(model) {}

    std::uint32_t id() const { return model_; }
    bool hasValue() const { return model_ != 0; }

    // The functions below don't throw. If the toolkit refuses, they log a developer warning and return what was found.
    int getEntityCount(IFCEntityType type, IFCSubtypes subtypes) const;
    int getEntityCount(int type, bool withSubtypes) const {
        return getEntityCount(IFCEntityType(type), IFCSubtypes(withSubtypes));
    }
    // Appends the entities of exactly that type and then, if requested, those of each subtype. Each group is in order
    // of creation. Adds nothing, without a warning, if the schema lacks the type.
    void getEntityList(IFCEntityType type, Arr<IFCAnyHandle>& entities, IFCSubtypes subtypes) const;
    void getEntityList(int type, Arr<IFCAnyHandle>& entities, bool withSubtypes) const {
        getEntityList(IFCEntityType(type), entities, IFCSubtypes(withSubtypes));
    }

private:
    std::uint32_t model_ = 0;
};
