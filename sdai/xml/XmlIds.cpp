#include "sdai/xml/XmlIds.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <new>

namespace sdai {
namespace {

// Some programs store numbers as signed integers.
constexpr std::uint32_t kLargestNumber = std::numeric_limits<std::int32_t>::max();

// Returns `count` numbers that no instance has or refers to.
std::vector<std::uint32_t> findFreeNumbers(const ReadData& data, const Schema& schema, std::uint32_t count) {
    std::uint32_t largest = 0;
    forEachUsedNumber(data, schema, [&](std::uint32_t number) {
        if (number < XmlIds::kFirstKey) largest = std::max(largest, number);
    });
    std::uint32_t candidate = largest;
    std::vector<std::uint32_t> taken;
    if (largest > kLargestNumber - std::min(count, kLargestNumber)) {    // too few numbers follow the largest
        forEachUsedNumber(data, schema, [&](std::uint32_t number) { taken.push_back(number); });
        std::sort(taken.begin(), taken.end());
        candidate = 0;
    }
    std::vector<std::uint32_t> numbers;
    numbers.reserve(count);
    auto next = taken.begin();
    while (numbers.size() < count) {
        next = std::lower_bound(next, taken.end(), ++candidate);
        if (next == taken.end() || *next != candidate) numbers.push_back(candidate);
    }
    return numbers;
}

void replaceKeysInValue(Value& value, const std::vector<std::uint32_t>& numbers) {
    if (value.kind() == Value::Kind::Instance && value.asInstance() >= XmlIds::kFirstKey) {
        value = Value::instance(numbers[value.asInstance() - XmlIds::kFirstKey]);
    } else if (value.kind() == Value::Kind::Aggregate) {
        for (Value& element : value.asAggregate()->elements()) replaceKeysInValue(element, numbers);
    } else if (value.kind() == Value::Kind::Typed) {
        replaceKeysInValue(value.asTyped()->value, numbers);
    }
}

}    // namespace

std::uint32_t XmlIds::getNumberOrKey(std::string_view id) {
    if (id.size() > 1 && id.front() == 'i' && id[1] != '0') {
        std::uint32_t number = 0;
        const auto [end, error] = std::from_chars(id.data() + 1, id.data() + id.size(), number);
        if (error == std::errc() && end == id.data() + id.size() && number < kFirstKey) return number;
    }
    if (const auto known = keysById_.find(id); known != keysById_.end()) return known->second;
    char* copy = static_cast<char*>(arena_.allocate(id.size()));
    std::copy(id.begin(), id.end(), copy);
    return keysById_[{copy, id.size()}] = makeKey();
}

std::uint32_t XmlIds::makeKey() {
    if (numKeys_ == ~kFirstKey) throw std::bad_alloc();
    return kFirstKey + numKeys_++;
}

void XmlIds::replaceKeys(ReadData& data, const Schema& schema) const {
    if (numKeys_ == 0) return;
    const std::vector<std::uint32_t> numbers = findFreeNumbers(data, schema, numKeys_);
    for (const ReadBatch& batch : data.batches) {
        for (Instance& instance : std::span(batch.instances, batch.count)) {
            if (instance.stepId >= kFirstKey) instance.stepId = numbers[instance.stepId - kFirstKey];
            const std::size_t numAttributes = schema.entities()[instance.entity].attributes.size();
            for (Value& value : std::span(instance.values, numAttributes)) replaceKeysInValue(value, numbers);
        }
    }
}

}    // namespace sdai
