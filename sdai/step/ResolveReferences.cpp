#include "sdai/step/ResolveReferences.h"

#include <algorithm>

#include "sdai/step/StepNumberTable.h"
#include "sdai/store/Parallel.h"

namespace sdai {
namespace {

class ReferenceResolver {
public:
    ReferenceResolver(const ReadData& data, const StepNumberTable& numbers, const Schema& schema);

    struct Result {
        Findings findings;
        std::vector<std::uint32_t> misnumbered;    // indexes of instances whose number is 0 or already in use
    };

    // Can be called for several batches in parallel.
    void resolve(const ReadBatch& batch, Result& result) const;

private:
    struct Location {
        const ReadBatch& batch;
        std::uint32_t index;
        std::uint16_t attribute;
        Findings& findings;
    };

    void resolve(Value& value, DomainIndex domain, const Location& location) const;
    void resolveElements(Aggregate& aggregate, DomainIndex domain, const Location& location) const;
    static void note(FileFault fault, std::uint32_t target, const Location& location);

    const StepNumberTable& numbers_;
    const Schema& schema_;
    std::uint32_t firstId_ = 0;
    std::vector<EntityIndex> entities_;    // of all instances, by id; compact, so that it fits into the cache
};

ReferenceResolver::ReferenceResolver(const ReadData& data, const StepNumberTable& numbers, const Schema& schema)
    : numbers_(numbers), schema_(schema) {
    if (data.batches.empty()) return;
    firstId_ = data.batches.front().firstId;
    entities_.resize(data.batches.back().firstId + data.batches.back().count - firstId_, kNone);
    for (const ReadBatch& batch : data.batches) {
        for (std::uint32_t i = 0; i < batch.count; ++i)
            entities_[batch.firstId + i - firstId_] = batch.instances[i].entity;
    }
}

void ReferenceResolver::resolve(const ReadBatch& batch, Result& result) const {
    for (std::uint32_t i = 0; i < batch.count; ++i) {
        Instance& instance = batch.instances[i];
        if (instance.stepId == 0 || numbers_.idOf(instance.stepId) != batch.firstId + i)
            result.misnumbered.push_back(i);
        if (!(instance.flags & kHasUnresolvedReferences)) continue;
        instance.flags = 0;
        const std::vector<Attribute>& attributes = schema_.entities()[instance.entity].attributes;
        for (std::size_t a = 0; a < attributes.size(); ++a) {
            resolve(instance.values[a], attributes[a].domain,
                    {batch, i, static_cast<std::uint16_t>(a), result.findings});
        }
    }
}

void ReferenceResolver::resolve(Value& value, DomainIndex domain, const Location& location) const {
    if (value.kind() == Value::Kind::Instance) {
        const std::uint32_t number = value.asInstance();
        const std::uint32_t id = numbers_.idOf(number);
        value = id ? Value::instance(id) : Value();
        if (!id) {
            note(FileFault::NoSuchInstance, number, location);
        } else if (domain == kNone || !schema_.accepts(domain, entities_[id - firstId_])) {
            note(FileFault::WrongReference, number, location);
        }
    } else if (value.kind() == Value::Kind::Aggregate) {
        resolveElements(*value.asAggregate(), domain, location);
    } else if (value.kind() == Value::Kind::Typed) {
        resolve(value.asTyped()->value, schema_.types()[value.asTyped()->type].domain, location);
        if (!value.asTyped()->value.isSet()) value = Value();
    }
}

// Resolves the references in an aggregate. Those to missing instances are removed or, in an array, become unset, so
// that the other elements keep their positions.
void ReferenceResolver::resolveElements(Aggregate& aggregate, DomainIndex domain, const Location& location) const {
    const bool expectsAggregate = domain != kNone && schema_.domain(domain).kind == Domain::Kind::Aggregate;
    const bool keepsPositions = expectsAggregate && schema_.domain(domain).aggregate == sdaiARRAY;
    const DomainIndex elementDomain = expectsAggregate ? schema_.domain(domain).element : kNone;
    const std::span<Value> elements = aggregate.elements();
    std::size_t kept = 0;
    for (Value value : elements) {
        const bool wasSet = value.isSet();
        resolve(value, elementDomain, location);
        if (value.isSet() || !wasSet || keepsPositions) elements[kept++] = value;
    }
    aggregate.count = static_cast<std::uint32_t>(kept);
}

void ReferenceResolver::note(FileFault fault, std::uint32_t target, const Location& location) {
    const Instance& instance = location.batch.instances[location.index];
    location.findings.add(
        {fault, location.attribute, instance.entity, instance.stepId, target, location.batch.offsetOf(location.index)});
}

// Gives free numbers to instances whose own are 0 or already in use, because a part of the building would be missing
// without these instances. Returns the largest number.
std::uint32_t renumber(ReadData& data, const std::vector<ReferenceResolver::Result>& results,
                       const StepNumberTable& numbers) {
    std::uint32_t lastNumber = numbers.largest();
    for (std::size_t i = 0; i < results.size(); ++i) {
        const ReadBatch& batch = data.batches[i];
        for (const std::uint32_t index : results[i].misnumbered) {
            do ++lastNumber;    // starts again at 1 after the largest possible number
            while (lastNumber == 0 || numbers.idOf(lastNumber) != 0);
            Instance& instance = batch.instances[index];
            data.findings.add(
                {FileFault::InvalidStepId, kNone, instance.entity, instance.stepId, lastNumber, batch.offsetOf(index)});
            instance.stepId = lastNumber;
        }
    }
    return std::max(lastNumber, numbers.largest());
}

void adopt(ReadData& data, Model& model) {
    for (Arena& arena : data.arenas) model.adopt(Batch{.arena = std::move(arena)});
    for (const ReadBatch& batch : data.batches) {
        model.adopt(Batch{.instances = batch.instances, .count = batch.count, .firstId = batch.firstId});
    }
}

}    // namespace

std::size_t fillModel(Model& model, ReadData& data, int threads) {
    std::size_t count = 0;
    for (ReadBatch& batch : data.batches) {
        batch.firstId = model.reserveIds(batch.count);
        count += batch.count;
    }
    const StepNumberTable numbers(data.batches);
    const ReferenceResolver resolver(data, numbers, model.schema());

    std::vector<ReferenceResolver::Result> results(data.batches.size());
    runParallel(threads, results.size(), [&](int, std::size_t i) { resolver.resolve(data.batches[i], results[i]); });
    for (const ReferenceResolver::Result& result : results) data.findings.append(result.findings);
    model.setLastStepId(renumber(data, results, numbers));
    adopt(data, model);
    return count;
}

}    // namespace sdai
