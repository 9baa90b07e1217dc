// Calls that take an existing aggregate or an iterator.
#include "sdai/store/Database.h"
#include "sdai/store/Slot.h"
#include "sdai/store/Status.h"

using namespace sdai;

namespace {

// A stored or computed aggregate, for reading.
struct ReadableAggregate {
    FoundAggregate stored;
    std::span<const std::uint32_t> instances;    // members of a computed aggregate

    std::uint32_t count() const { return stored ? stored.record->count : static_cast<std::uint32_t>(instances.size()); }
    int kind() const { return stored ? stored.domain->aggregate : sdaiEXTENT; }
    int firstIndex() const { return kind() == sdaiARRAY ? stored.domain->lowerBound : 0; }

    // Returns 0 if there is no such element, or if it isn't an instance.
    SdaiInstance instanceAt(std::uint32_t position) const {
        if (position >= count()) return 0;
        const Value value = stored ? *stored.element(position).value : Value::instance(instances[position]);
        return value.kind() == Value::Kind::Instance ? value.asInstance() : 0;
    }

    int read(std::uint32_t position, int elementKind, void* out) const {
        if (position >= count()) return kIndexOutside;
        if (!out) return kWrongKind;
        if (stored) return readSlot(stored.element(position), elementKind, out);
        tSdaiSelect found{.kind = sdaiINSTANCE};
        found.value.id = instances[position];
        return readRecord(found, elementKind, out);
    }
};

// The next two functions find an aggregate by its id. They return a status code, sdaiOK on success.
int findAggregateToRead(SdaiAggregate id, ReadableAggregate& found) {
    const Database* database = Database::current();
    if (!database) return kNoSuchAggregate;
    if (id >= kFirstComputedAggregateId) {
        return database->computedAggregates.find(id, found.instances) ? int{sdaiOK} : int{kNoSuchAggregate};
    }
    found.stored = database->aggregates.find(id);
    if (!found.stored) return kNoSuchAggregate;
    return found.stored.holder.model->access() == Model::Access::Closed ? int{kNotOpen} : int{sdaiOK};
}

int findAggregateToChange(SdaiAggregate id, FoundAggregate& found) {
    ReadableAggregate readable;
    if (const int code = findAggregateToRead(id, readable)) return code;
    found = readable.stored;
    return found && found.holder.model->access() == Model::Access::ReadWrite ? int{sdaiOK} : int{kReadOnly};
}

// Runs `answer` with the aggregate. Returns its result, or 0 on failure.
template <class Answer>
int query(const char* operation, SdaiAggregate id, Answer&& answer) {
    return call(operation, 0, [&] {
        ReadableAggregate aggregate;
        const int code = findAggregateToRead(id, aggregate);
        return code ? refuse(code, 0) : static_cast<int>(answer(aggregate));
    });
}

// Implements both sdaiAppend and sdaiAdd. They do the same, because how a member is added only depends on the type of
// the aggregate.
void add(const char* operation, SdaiAggregate id, int kind, const tSdaiSelect* value) {
    call(operation, [&] {
        FoundAggregate aggregate;
        if (kind != sdaiSELECT || !value) return setStatus(kWrongKind);
        if (const int code = findAggregateToChange(id, aggregate)) return setStatus(code);
        setStatus(Database::current()->aggregates.add(aggregate, *value));
    });
}

template <class Element>
int addAll(FoundAggregate& aggregate, int kind, const void* elements, int count) {
    tSdaiSelect record{.kind = kind};
    for (int i = 0; i < count; ++i) {
        std::memcpy(&record.value, static_cast<const Element*>(elements) + i, sizeof(Element));
        if (const int code = Database::current()->aggregates.add(aggregate, record)) return code;
    }
    return sdaiOK;
}

// Finds the element at a caller's index, which starts at the lower bound in arrays.
int findElement(const FoundAggregate& aggregate, int index, Slot& element) {
    const int firstIndex = aggregate.domain->aggregate == sdaiARRAY ? aggregate.domain->lowerBound : 0;
    const std::int64_t position = std::int64_t{index} - firstIndex;
    if (position < 0 || position >= aggregate.record->count) return kIndexOutside;
    element = aggregate.element(static_cast<std::uint32_t>(position));
    return sdaiOK;
}

bool holdsAggregates(const FoundAggregate& aggregate) {
    return aggregate.holder.model->schema().domain(aggregate.domain->element).kind == Domain::Kind::Aggregate;
}

// Runs the body with the iterator and its aggregate. Returns the body's result, or 0 on failure.
template <class Body>
int withIterator(const char* operation, SdaiIterator id, Body&& body) {
    return call(operation, 0, [&] {
        Database* database = Database::current();
        if (!database || !database->iterators.contains(id)) return refuse(kNoSuchIterator, 0);
        Iterator& iterator = database->iterators[id];
        ReadableAggregate aggregate;
        const int code = findAggregateToRead(iterator.aggregate, aggregate);
        return code ? refuse(code, 0) : static_cast<int>(body(iterator, aggregate));
    });
}

}    // namespace

SdaiAggregate sdaiCreateNestedAggr(SdaiAggregate aggregate) {
    return call("sdaiCreateNestedAggr", SdaiAggregate{0}, [&] {
        FoundAggregate outer;
        if (const int code = findAggregateToChange(aggregate, outer)) return refuse(code, SdaiAggregate{0});
        if (!holdsAggregates(outer) || outer.domain->aggregate == sdaiARRAY)
            return refuse(kWrongKind, SdaiAggregate{0});
        Aggregates& aggregates = Database::current()->aggregates;
        return aggregates.create(aggregates.appendMember(outer));
    });
}

SdaiAggregate sdaiCreateNestedAggrByIndex(SdaiAggregate aggregate, int index) {
    return call("sdaiCreateNestedAggrByIndex", SdaiAggregate{0}, [&] {
        FoundAggregate outer;
        Slot element;
        if (const int code = findAggregateToChange(aggregate, outer)) return refuse(code, SdaiAggregate{0});
        if (!holdsAggregates(outer)) return refuse(kWrongKind, SdaiAggregate{0});
        if (const int code = findElement(outer, index, element)) return refuse(code, SdaiAggregate{0});
        return Database::current()->aggregates.create(element);
    });
}

void sdaiAppend(SdaiAggregate aggregate, int kind, const tSdaiSelect* value) {
    add("sdaiAppend", aggregate, kind, value);
}
void sdaiAdd(SdaiAggregate aggregate, int kind, const tSdaiSelect* value) { add("sdaiAdd", aggregate, kind, value); }

void edmiAddElements(SdaiAggregate aggregate, int kind, const void* elements, int count) {
    call("edmiAddElements", [&] {
        FoundAggregate found;
        if (const int code = findAggregateToChange(aggregate, found)) return setStatus(code);
        switch (kind) {
            case sdaiREAL: return setStatus(addAll<double>(found, kind, elements, count));
            case sdaiINTEGER:
            case sdaiINSTANCE: return setStatus(addAll<std::uint32_t>(found, kind, elements, count));
            default: return setStatus(kWrongKind);
        }
    });
}

void edmiUndoCreateAggr(SdaiAggregate aggregate) {
    call("edmiUndoCreateAggr", [&] {
        FoundAggregate found;
        if (const int code = findAggregateToChange(aggregate, found)) return setStatus(code);
        setStatus(Database::current()->aggregates.undoCreate(found));
    });
}

void sdaiPutAggrByIndex(SdaiAggregate aggregate, int index, int kind, const tSdaiSelect* value) {
    call("sdaiPutAggrByIndex", [&] {
        FoundAggregate found;
        Slot element;
        if (kind != sdaiSELECT || !value) return setStatus(kWrongKind);
        if (const int code = findAggregateToChange(aggregate, found)) return setStatus(code);
        if (found.domain->aggregate != sdaiARRAY && found.domain->aggregate != sdaiLIST) return setStatus(kWrongKind);
        if (const int code = findElement(found, index, element)) return setStatus(code);
        setStatus(writeSlot(element, *value));
    });
}

void sdaiDeleteAggr(SdaiAggregate aggregate) {
    call("sdaiDeleteAggr", [&] {
        FoundAggregate found;
        if (const int code = findAggregateToChange(aggregate, found)) return setStatus(code);
        Database::current()->aggregates.remove(found);
    });
}

int sdaiGetMemberCount(SdaiAggregate aggregate) {
    return query("sdaiGetMemberCount", aggregate, [](const ReadableAggregate& found) { return found.count(); });
}
int sdaiGetLowerBound(SdaiAggregate aggregate) {
    return query("sdaiGetLowerBound", aggregate, [](const ReadableAggregate& found) { return found.firstIndex(); });
}
int sdaiGetLowerIndex(SdaiAggregate aggregate) {
    return query("sdaiGetLowerIndex", aggregate, [](const ReadableAggregate& found) { return found.firstIndex(); });
}

int edmiGetAggrType(SdaiAggregate aggregate) {
    const int previousStatus = status();
    const int kind = query("edmiGetAggrType", aggregate, [](const ReadableAggregate& found) { return found.kind(); });
    if (!status()) return kind;
    // Callers ask for the type of a new aggregate before they check whether it was created. If it wasn't, the status
    // that says why is more useful than kNoSuchAggregate.
    if (!aggregate && previousStatus) setStatus(previousStatus);
    return -1;
}

void* edmiGetAggrElement(SdaiAggregate aggregate, int index, int kind, void* out) {
    const int code = query("edmiGetAggrElement", aggregate, [&](const ReadableAggregate& found) {
        const std::int64_t position = std::int64_t{index} - found.firstIndex();
        if (position < 0 || position > 0xFFFF'FFFF) return int{kIndexOutside};
        return found.read(static_cast<std::uint32_t>(position), kind, out);
    });
    if (code) setStatus(code);
    return status() ? nullptr : out;
}

SdaiIterator sdaiCreateIterator(SdaiAggregate aggregate) {
    return static_cast<SdaiIterator>(query("sdaiCreateIterator", aggregate, [&](const ReadableAggregate&) {
        const SdaiIterator id = newHandle();
        Database::current()->iterators[id] = {aggregate};
        return id;
    }));
}

void sdaiBeginning(SdaiIterator iterator) {
    withIterator("sdaiBeginning", iterator, [](Iterator& found, const ReadableAggregate&) {
        found = {found.aggregate};
        return 0;
    });
}

int sdaiNext(SdaiIterator iterator) {
    return withIterator("sdaiNext", iterator, [](Iterator& found, const ReadableAggregate& aggregate) {
        // If the caller has deleted the current instance, the next one may have moved up into its position. Elements of
        // arrays never move.
        const bool isGone = found.current && !findInstance(found.current);
        if (isGone && aggregate.instanceAt(found.position - 1) != found.current && aggregate.kind() != sdaiARRAY)
            --found.position;

        const std::uint32_t count = aggregate.count();
        found.position = std::min(found.position, count) + 1;
        found.current = aggregate.instanceAt(found.position - 1);
        return found.position <= count ? 2 : 0;
    });
}

void* sdaiGetAggrByIterator(SdaiIterator iterator, int kind, void* out) {
    const int code =
        withIterator("sdaiGetAggrByIterator", iterator, [&](Iterator& found, const ReadableAggregate& aggregate) {
            return found.position ? aggregate.read(found.position - 1, kind, out) : int{kIndexOutside};
        });
    if (code) setStatus(code);
    return status() ? nullptr : out;
}

void sdaiDeleteIterator(SdaiIterator iterator) {
    call("sdaiDeleteIterator", [&] {
        Database* database = Database::current();
        if (!database || !database->iterators.erase(iterator)) setStatus(kNoSuchIterator);
    });
}

int sdai::testing::countOpenIterators() {
    return Database::current() ? static_cast<int>(Database::current()->iterators.size()) : 0;
}
