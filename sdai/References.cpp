/*
 * Keeps a linked list of references for each target, so that finding referrers needs no search
 * through the model. heads_ has the first node of each list, by id counted from firstId_, and
 * nodes_ has the nodes of all lists, linked by index because the array may move as it grows. The
 * constructor enters what the model holds, and add puts a node at the front of a list. collect
 * moves outdated nodes to the list at unused_, where add looks first.
 */
#include "sdai/References.h"

#include <algorithm>
#include <new>

#include "sdai/Model.h"

namespace sdai {

namespace {

bool refersTo(Value value, std::uint32_t target) {
    bool found = false;
    forEachReference(value, [&](std::uint32_t id) { found |= id == target; });
    return found;
}

bool stillRefers(Reference reference, std::uint32_t target) {
    const Instance* referrer = findInstance(reference.referrer).instance;
    // When the referrer isn't found, its node counts as outdated and collect drops it.
    if (!referrer) return false;
    return !(referrer->flags & Instance::kReferencesChanged) || refersTo(referrer->values[reference.attribute], target);
}

}  // namespace

References::References(const Model& model) : model_(model) {
    nodes_.push_back({});    // so that 0 can mean none
    std::size_t instances = 0;
    for (const Model::Page& page : model.pages()) instances += page.count;
    heads_.reserve(instances);
    nodes_.reserve(instances * 2);    // an IFC instance names two others on the average

    for (const Model::Page& page : model.pages()) {
        for (std::uint32_t i = 0; i != page.count; ++i) {
            const Instance& instance = page.instances[i];
            if (!instance.exists()) continue;
            const std::size_t attributes = model.schema().entities()[instance.entity].attributes.size();
            for (std::uint16_t attribute = 0; attribute != attributes; ++attribute) {
                forEachReference(instance.values[attribute],
                                 [&](std::uint32_t target) { add(target, {page.firstId + i, attribute}); });
            }
        }
    }
}

void References::add(std::uint32_t target, Reference reference) {
    if (heads_.empty()) firstId_ = model_.pages().front().firstId;
    const std::size_t place = target - firstId_;
    if (place >= heads_.size()) heads_.resize(std::max(place + 1, heads_.size() * 3 / 2));
    std::uint32_t node = unused_;
    if (node) {
        unused_ = nodes_[node].next;
    } else {
        if (nodes_.size() > 0xFFFF'FFFF) throw std::bad_alloc();
        node = static_cast<std::uint32_t>(nodes_.size());
        nodes_.emplace_back();
    }
    // unused_ must have moved on before this, which overwrites the node's link to the next unused
    // one.
    nodes_[node] = {reference.referrer, heads_[place], reference.attribute};
    heads_[place] = node;
}

void References::collect(std::uint32_t target, std::vector<Reference>& found) {
    const std::size_t place = target - firstId_;
    // Also covers a model without references, where heads_ is still empty.
    if (place >= heads_.size()) return;
    const std::size_t before = found.size();

    std::uint32_t* link = &heads_[place];
    while (*link) {
        Node& node = nodes_[*link];
        const Reference reference{node.referrer, node.attribute};
        if (stillRefers(reference, target)) {
            found.push_back(reference);
            link = &node.next;
        } else {
            // link stays where it is, since it now holds the next node. If a list runs 4, 7, 9 and
            // 7 is outdated, 4 then links to 9, and 7 is the first unused node.
            const std::uint32_t gone = *link;
            *link = node.next;
            node.next = unused_;
            unused_ = gone;
        }
    }

    // An attribute can have several nodes for one target, as when an aggregate names it twice.
    // Only what was appended here is sorted and thinned out; earlier entries of the caller stay as
    // they were.
    std::sort(found.begin() + before, found.end());
    found.erase(std::unique(found.begin() + before, found.end()), found.end());
}

}  // namespace sdai
