// Memory allocated by the toolkit, which is freed at the end of the scope.
//
//   EDMOwned<char> name;
//   sdaiGetAttrBN(id, "Name", sdaiSTRING, &name.data);
#pragma once

#include "sdai/sdai.h"

template <class T>
struct EDMOwned {
    EDMOwned() = default;
    EDMOwned(const EDMOwned&) = delete;
    EDMOwned& operator=(const EDMOwned&) = delete;
    ~EDMOwned() {
        if (data) edmiFree(data);
    }

    T* data = nullptr;
};

// A value with its text and types. The toolkit expects the address of a pointer to the record.
//
//   EDMOwnedRecord value;
//   sdaiGetAttrBN(id, "NominalValue", sdaiSELECT, &value.data);
struct EDMOwnedRecord {
    EDMOwnedRecord() = default;
    EDMOwnedRecord(const EDMOwnedRecord&) = delete;
    EDMOwnedRecord& operator=(const EDMOwnedRecord&) = delete;
    ~EDMOwnedRecord() {
        if (record.path) edmiFree(record.path);
        const bool isText = record.kind >= sdaiSTRING && record.kind <= sdaiENUM;
        if (isText && record.value.text) edmiFree(record.value.text);
    }

    sdai::tSdaiSelect record;
    sdai::tSdaiSelect* data = &record;
};
