// Entities that many others share, so that a file has each of them once.
//
//   static EntityCache<AString> materials;
//   return materials.findOrCreate(file, name, [&] { return file.createMaterial(name); });
//
// An entity that was deleted, or rolled back with its transaction, is created again, and another model starts anew.
// So a cache may live as long as the module.
#pragma once

#include "IFCFileOwner.h"
#include "sdai/sdai.h"

// False for a handle without value, and for one whose entity was deleted or rolled back.
inline bool existsInModel(const IFCAnyHandle& entity) {
    return entity.hasValue() && edmiClassifyInstance(entity.id()) == sdaiOK;
}

template <class Key, class Less = std::less<Key>>
class EntityCache {
public:
    // `create` may find that there is nothing to create; then nothing is remembered.
    template <class Create>
    IFCAnyHandle findOrCreate(const IFCFileOwner& file, const Key& key, const Create& create) {
        startAnewFor(file);
        if (const auto known = entities_.find(key); known != entities_.end() && existsInModel(known->second))
            return known->second;
        const IFCAnyHandle created = create();
        if (created.hasValue()) entities_[key] = created;
        return created;
    }

    // Takes an entity that somebody else created.
    void set(const IFCFileOwner& file, const Key& key, const IFCAnyHandle& entity) {
        startAnewFor(file);
        entities_[key] = entity;
    }

private:
    void startAnewFor(const IFCFileOwner& file) {
        if (file.getEDMModel().id() == model_) return;
        entities_.clear();
        model_ = file.getEDMModel().id();
    }

    std::uint32_t model_ = 0;
    std::map<Key, IFCAnyHandle, Less> entities_;
};
