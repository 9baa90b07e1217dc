// Entities that many others share, so that a file has each of them once.
//
//   static EntityCache<AString> materials;
//   return materials.findOrCreate(file, name, [&] { return file.createMaterial(name); });
//
// An entity that was deleted, or rolled back with its transaction, is created again, and another model starts anew.
// So a cache may live as long as the module.
#pragma once

#include "IFCFileOwner.h"
#include "host/base/Set.h"
#include "sdai/sdai.h"

template <class Key, class Less = std::less<Key>>
class EntityCache {
public:
    // `create` may find that there is nothing to create; then nothing is remembered.
    template <class Create>
    IFCAnyHandle findOrCreate(const IFCFileOwner& file, const Key& key, const Create& create) {
        if (const std::uint32_t model = file.getEDMModel().id(); model != model_) {
            entities_.clear();
            model_ = model;
        }
        if (const auto known = entities_.find(key); known != entities_.end() && exists(known->second))
            return known->second;
        const IFCAnyHandle created = create();
        if (created.hasValue()) entities_[key] = created;
        return created;
    }

private:
    static bool exists(const IFCAnyHandle& entity) { return edmiClassifyInstance(entity.id()) == sdaiOK; }

    std::uint32_t model_ = 0;
    crs::Map<Key, IFCAnyHandle, Less> entities_;
};
