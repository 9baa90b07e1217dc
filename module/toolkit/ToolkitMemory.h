// Memory allocated by the toolkit, which is freed at the end of the scope.
//
//   EDMAllocated<char> name;
//   sdaiGetAttrBN(id, "Name", sdaiSTRING, &name.data);
#pragma once

#include "sdai/sdai.h"

template <class T>
struct EDMAllocated {
    EDMAllocated() = default;
    EDMAllocated(const EDMAllocated&) = delete;
    EDMAllocated& operator=(const EDMAllocated&) = delete;
    ~EDMAllocated() {
        if (data) edmiFree(data);
    }

    T* data = nullptr;
};

// A value with its text and types. The toolkit expects the address of a pointer to the record.
//
//   EDMAllocatedRecord value;
//   sdaiGetAttrBN(id, "NominalValue", sdaiSELECT, &value.data);
struct EDMAllocatedRecord {
    EDMAllocatedRecord() = default;
    EDMAllocatedRecord(const EDMAllocatedRecord&) = delete;
    EDMAllocatedRecord& operator=(const EDMAllocatedRecord&) = delete;
    ~EDMAllocatedRecord() {
        if (record.path) edmiFree(record.path);
        const bool isText = record.kind >= sdaiSTRING && record.kind <= sdaiENUM;
        if (isText && record.value.text) edmiFree(record.value.text);
    }

    sdai::tSdaiSelect record;
    sdai::tSdaiSelect* data = &record;
};
