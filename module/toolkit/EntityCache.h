// Caches entities that many others share, so that a file contains each only once.
//
//   static EntityCache<AString> materials;
//   return materials.findOrCreate(file, name, [&] { return file.createMaterial(name); });
//
// Entities that were deleted or rolled back are created again, and another model starts with an empty cache. So a cache
// can live as long as the module.
#pragma once

#include "IFCFileOwner.h"
#include "sdai/sdai.h"

// Returns false if the handle has no value, or if its entity was deleted or rolled back.
inline bool existsInModel(const IFCAnyHandle& entity) {
    return entity.hasValue() && edmiClassifyInstance(entity.id()) == sdaiOK;
}

template <class Key, class Less = std::less<Key>>
class EntityCache {
public:
    // If `create` returns an empty handle, nothing is cached.
    template <class Create>
    IFCAnyHandle findOrCreate(const IFCFileOwner& file, const Key& key, const Create& create) {
        clearIfModelChanged(file);
        if (const auto known = entities_.find(key); known != entities_.end() && existsInModel(known->second))
            return known->second;
        const IFCAnyHandle created = create();
        if (created.hasValue()) entities_[key] = created;
        return created;
    }

    // Adds an entity that was created elsewhere.
    void set(const IFCFileOwner& file, const Key& key, const IFCAnyHandle& entity) {
        clearIfModelChanged(file);
        entities_[key] = entity;
    }

private:
    void clearIfModelChanged(const IFCFileOwner& file) {
        if (file.getEDMModel().id() == modelId_) return;
        entities_.clear();
        modelId_ = file.getEDMModel().id();
    }

    std::uint32_t modelId_ = 0;
    std::map<Key, IFCAnyHandle, Less> entities_;
};
