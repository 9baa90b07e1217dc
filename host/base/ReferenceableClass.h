// The base of objects that the host hands across its libraries and deletes there.
#pragma once

class ReferenceableClass {
public:
    ReferenceableClass() = default;
    ReferenceableClass(const ReferenceableClass&) = default;
    ReferenceableClass& operator=(const ReferenceableClass&) = default;
    virtual ~ReferenceableClass();
};
