#include "sdai/store/Aggregates.h"

#include <algorithm>
#include <new>
#include <utility>

#include "sdai/store/ComputedAggregates.h"
#include "sdai/store/Status.h"

namespace sdai {

namespace {

std::uint32_t nextId = 1;    // not reset for a new database

constexpr std::uint32_t kSmallSet = 32;    // the members of smaller sets are compared one by one

// Returns the value without the type that may wrap an aggregate in a select.
Value& withoutType(Value& value) { return value.kind() == Value::Kind::Typed ? value.asTyped()->value : value; }

bool isArray(const Domain& domain) { return domain.aggregate == sdaiARRAY; }

std::uint32_t initialCount(const Domain& domain) {
    if (!isArray(domain) || domain.upperBound < domain.lowerBound) return 0;
    return static_cast<std::uint32_t>(domain.upperBound - domain.lowerBound + 1);
}

bool areEqual(Value a, Value b) {
    if (a == b) return true;
    if (a.kind() != b.kind()) return false;
    if (a.kind() == Value::Kind::Text || a.kind() == Value::Kind::Binary) return a.asText() == b.asText();
    return a.kind() == Value::Kind::Typed && a.asTyped()->type == b.asTyped()->type &&
           areEqual(a.asTyped()->value, b.asTyped()->value);
}

}    // namespace

Aggregates::Aggregates() : firstId_(nextId) {}

Slot FoundAggregate::element(std::uint32_t position) const {
    return {holder.model, &record->elements()[position], domain->element, holder.attribute, holder.instance, id,
            position};
}

std::uint32_t Aggregates::idOf(const Slot& holder) {
    Aggregate& aggregate = *withoutType(*holder.value).asAggregate();
    if (aggregate.id) return aggregate.id;
    if (nextId == kFirstComputedAggregateId) throw std::bad_alloc();
    DomainIndex domain = holder.domain;
    if (holder.value->kind() == Value::Kind::Typed) {
        domain = holder.model->schema().types()[holder.value->asTyped()->type].domain;
    }
    entries_.push_back({holder.instance, holder.aggregate, holder.position, aggregate.count, holder.attribute, domain});
    return aggregate.id = nextId++;
}

FoundAggregate Aggregates::find(std::uint32_t id) const {
    if (id - firstId_ >= entries_.size()) return {};
    const Entry& entry = entries_[id - firstId_];
    Slot holder;
    if (entry.aggregate) {
        const FoundAggregate outer = find(entry.aggregate);
        if (!outer || entry.position >= outer.record->count) return {};
        holder = outer.element(entry.position);
    } else {
        const FoundInstance owner = findInstance(entry.instance);
        if (!owner) return {};
        holder = {owner.model, &owner.instance->values[entry.attribute], kNone, entry.attribute, entry.instance};
    }
    const Value value = withoutType(*holder.value);
    if (value.kind() != Value::Kind::Aggregate || value.asAggregate()->id != id) return {};
    return {id, value.asAggregate(), holder, &holder.model->schema().domain(entry.domain)};
}

std::uint32_t Aggregates::create(const Slot& holder) {
    const std::uint32_t count = initialCount(holder.model->schema().domain(holder.domain));
    const Value created = Value::aggregate(Aggregate::create(count, holder.model->arena()));
    holder.model->updateReferences(holder.instance, holder.attribute, *holder.value, created);
    replacedByLastCreated_ = std::exchange(*holder.value, created);
    return lastCreated_ = idOf(holder);
}

int Aggregates::undoCreate(const FoundAggregate& aggregate) {
    if (aggregate.id != lastCreated_) return kNoSuchAggregate;
    const Slot& holder = aggregate.holder;
    holder.model->updateReferences(holder.instance, holder.attribute, *holder.value, replacedByLastCreated_);
    *holder.value = replacedByLastCreated_;
    lastCreated_ = 0;
    return sdaiOK;
}

int Aggregates::add(FoundAggregate& aggregate, const tSdaiSelect& record) {
    Value value;
    if (const int code = convertRecord(*aggregate.holder.model, aggregate.domain->element, record, value)) return code;
    if (aggregate.domain->aggregate == sdaiSET && !registerMember(aggregate, value)) return sdaiOK;
    Slot slot;
    if (isArray(*aggregate.domain)) {
        const std::span<Value> elements = aggregate.record->elements();
        const auto free =
            std::find_if(elements.begin(), elements.end(), [](Value element) { return !element.isSet(); });
        if (free == elements.end()) return kIndexOutside;
        slot = aggregate.element(static_cast<std::uint32_t>(free - elements.begin()));
    } else {
        slot = appendMember(aggregate);
    }
    slot.model->updateReferences(slot.instance, slot.attribute, Value(), value);
    *slot.value = value;
    return sdaiOK;
}

bool Aggregates::registerMember(const FoundAggregate& set, Value value) {
    const std::span<const Value> members = set.record->elements();
    if (value.kind() != Value::Kind::Instance || members.size() < kSmallSet) {
        if (lastSetId_ == set.id) lastSetId_ = 0;
        return std::none_of(members.begin(), members.end(), [&](Value member) { return areEqual(member, value); });
    }
    if (lastSetId_ != set.id) {
        membersOfLastSet_ = {};
        for (Value member : members) {
            if (member.kind() == Value::Kind::Instance) membersOfLastSet_.insert(member.asInstance());
        }
        lastSetId_ = set.id;
    }
    return membersOfLastSet_.insert(value.asInstance()).second;
}

Slot Aggregates::appendMember(FoundAggregate& aggregate) {
    Entry& entry = entryOf(aggregate.id);
    const Aggregate& old = *aggregate.record;
    if (old.count == entry.capacity) {
        if (old.count > 0x7FFF'FFFF) throw std::bad_alloc();
        const std::uint32_t capacity = std::max(4u, old.count * 2);
        Aggregate* larger = Aggregate::create(capacity, aggregate.holder.model->arena());
        std::copy_n(aggregate.record->elements().begin(), old.count, larger->elements().begin());
        larger->count = old.count;
        larger->id = aggregate.id;
        withoutType(*aggregate.holder.value) = Value::aggregate(larger);
        entry.capacity = capacity;
        aggregate.record = larger;
    }
    ++aggregate.record->count;
    const Slot slot = aggregate.element(aggregate.record->count - 1);
    *slot.value = Value();    // may still hold a removed member
    return slot;
}

void Aggregates::remove(const FoundAggregate& aggregate) {
    const Slot& holder = aggregate.holder;
    holder.model->updateReferences(holder.instance, holder.attribute, *holder.value, Value());
    *holder.value = Value();
    if (!holder.aggregate) return;
    const FoundAggregate outer = find(holder.aggregate);
    if (isArray(*outer.domain)) return;
    const std::span<Value> members = outer.record->elements();
    std::copy(members.begin() + holder.position + 1, members.end(), members.begin() + holder.position);
    --outer.record->count;
    for (Value member : outer.record->elements().subspan(holder.position)) {
        const Value inner = withoutType(member);
        if (inner.kind() == Value::Kind::Aggregate && inner.asAggregate()->id)
            --entryOf(inner.asAggregate()->id).position;
    }
}

}    // namespace sdai
