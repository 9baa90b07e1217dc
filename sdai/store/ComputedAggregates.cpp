#include "sdai/store/ComputedAggregates.h"

#include <new>

#include "sdai/store/Database.h"

namespace sdai {

namespace {
std::uint32_t nextComputedId = kFirstComputedAggregateId;    // not reset for a new database; 0 when all are used
}

ComputedAggregates::ComputedAggregates() : firstId_(nextComputedId) {}

std::uint32_t ComputedAggregates::idOf(Entry entry) {
    const std::uint64_t isExtent = entry.model != 0;
    const std::uint64_t key =
        std::uint64_t{entry.model | entry.instance} << 32 | isExtent << 16 | entry.entityOrAttribute;
    std::uint32_t& id = ids_[key];
    if (!id) {
        if (!nextComputedId) throw std::bad_alloc();
        entries_.push_back(std::move(entry));
        id = nextComputedId++;
    } else {
        entries_[id - firstId_] = std::move(entry);
    }
    return id;
}

std::uint32_t ComputedAggregates::idOfExtent(SdaiModel model, std::uint16_t entity) {
    return idOf({model, 0, entity, {}});
}

std::uint32_t ComputedAggregates::idOfInverse(SdaiInstance instance, std::uint16_t attribute,
                                              std::vector<std::uint32_t> referrers) {
    return idOf({0, instance, attribute, std::move(referrers)});
}

bool ComputedAggregates::find(std::uint32_t id, std::span<const std::uint32_t>& members) const {
    if (id < firstId_ || id - firstId_ >= entries_.size()) return false;
    const Entry& entry = entries_[id - firstId_];
    if (entry.model) {
        Model* model = Database::current()->findModel(entry.model);
        if (model) members = model->extent(entry.entityOrAttribute);
        return model != nullptr;
    }
    members = entry.referrers;
    return static_cast<bool>(findInstance(entry.instance));
}

}    // namespace sdai
