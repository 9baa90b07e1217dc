// Reading and writing attributes that hold many values, element by element.
#include "EDMSelect.h"
#include "IFCAggregate.h"
#include "IFCAnyHandle.h"
#include "IFCHandleOrValue.h"
#include "IFCLabel.h"
#include "IFCValue.h"
#include "module/toolkit/ToolkitErrors.h"
#include "module/toolkit/ToolkitMemory.h"

namespace {

// Where an aggregate's elements lie: arrays count from a bound of their own.
struct Range {
    int first = 0;
    int count = 0;
};
Range elementsOf(SdaiAggregate aggregate) {
    const int type = edmiGetAggrType(aggregate);
    if (checkEDMError()) return {};
    const int first = type == sdaiARRAY ? sdaiGetLowerIndex(aggregate) : 0;
    if (checkEDMError()) return {};
    const int count = sdaiGetMemberCount(aggregate);
    if (checkEDMError()) return {};
    return {first, count};
}

void* addressFor(EDMOwned<char>& text) { return &text.data; }
void* addressFor(EDMOwnedRecord& value) { return &value.data; }
template <class T> void* addressFor(T& value) { return &value; }

// Hands each element to `take`, in the order of the aggregate. The first that can't be read ends the walk.
template <class Element, class Take>
void readElements(const IFCAnyHandle& entity, const IFCName& attribute, SdaiKind kind, const Take& take,
                  EDMCodes accepted = kValueUnset) {
    SdaiAggregate aggregate = 0;
    sdaiGetAttrBN(entity.id(), attribute.text(), sdaiAGGR, &aggregate);
    if (checkEDMError(accepted)) return;
    const Range range = elementsOf(aggregate);
    for (int i = range.first; i < range.first + range.count; ++i) {
        Element element{};
        edmiGetAggrElement(aggregate, i, kind, addressFor(element));
        if (checkEDMError()) return;
        take(element);
    }
}

void readInstances(const IFCAnyHandle& entity, const IFCName& attribute, crs::Set<IFCAnyHandle>& out, EDMCodes accepted) {
    const auto take = [&](SdaiInstance instance) { if (instance) out.insert(IFCAnyHandle(instance)); };
    readElements<SdaiInstance>(entity, attribute, sdaiINSTANCE, take, accepted);
}

template <class List>
IFCAggregate writeElements(const IFCAnyHandle& entity, const IFCName& attribute, const List& elements, IFCEmptyList ifEmpty) {
    if (elements.empty() && ifEmpty == IFCEmptyList::LeaveUnset) return {};
    const SdaiAggregate id = sdaiCreateAggrBN(entity.id(), attribute.text());
    if (checkEDMError()) return {};
    IFCAggregate aggregate(id);
    for (const auto& element : elements) aggregate.add(element);
    return aggregate;
}

}  // namespace

void IFCAnyHandle::get(const IFCName& attribute, Arr<int>& out) const {
    readElements<int>(*this, attribute, sdaiINTEGER, [&](int value) { out.push_back(value); });
}

void IFCAnyHandle::get(const IFCName& attribute, Arr<double>& out) const {
    readElements<double>(*this, attribute, sdaiREAL, [&](double value) { out.push_back(value); });
}

void IFCAnyHandle::get(const IFCName& attribute, Arr<AString>& out) const {
    readElements<EDMOwned<char>>(*this, attribute, sdaiSTRING,
                                 [&](const EDMOwned<char>& text) { out.push_back(EDMString(text.data).toAString()); });
}

void IFCAnyHandle::get(const IFCName& attribute, Arr<IFCAnyHandle>& out) const {
    if (!hasValue()) return;
    readElements<SdaiInstance>(*this, attribute, sdaiINSTANCE,
                               [&](SdaiInstance instance) { if (instance) out.push_back(IFCAnyHandle(instance)); });
}

void IFCAnyHandle::get(const IFCName& attribute, Arr<IFCValue>& out) const {
    if (!hasValue()) return;
    readElements<EDMOwnedRecord>(*this, attribute, sdaiSELECT,
                                 [&](const EDMOwnedRecord& value) { out.push_back(IFCValue(EDMSelect(value.record))); });
}

void IFCAnyHandle::get(const IFCName& attribute, Arr<IFCHandleOrValue>& out) const {
    if (!hasValue()) return;
    readElements<EDMOwnedRecord>(*this, attribute, sdaiSELECT, [&](const EDMOwnedRecord& value) {
        out.push_back(IFCHandleOrValue(EDMSelect(value.record)));
    });
}

void IFCAnyHandle::get(const IFCName& attribute, crs::Set<IFCAnyHandle>& out) const {
    readInstances(*this, attribute, out, kValueUnset);
}

void IFCAnyHandle::getIfExist(const IFCName& attribute, crs::Set<IFCAnyHandle>& out) const {
    readInstances(*this, attribute, out, kValueUnsetOrUnknown);
}

#define QUORBIN_SET_LIST(List)                                                                                  \
    IFCAggregate IFCAnyHandle::set(const IFCName& attribute, const List& elements, IFCEmptyList ifEmpty) const { \
        return writeElements(*this, attribute, elements, ifEmpty);                                               \
    }
QUORBIN_SET_LIST(Arr<int>)
QUORBIN_SET_LIST(Arr<AString>)
QUORBIN_SET_LIST(Arr<IFCLabel>)
QUORBIN_SET_LIST(Arr<IFCAnyHandle>)
QUORBIN_SET_LIST(Arr<IFCValue>)
QUORBIN_SET_LIST(Arr<EDMSelect>)
QUORBIN_SET_LIST(crs::Set<IFCAnyHandle>)
#undef QUORBIN_SET_LIST
