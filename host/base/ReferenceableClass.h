// A base class for objects that one library creates and another may delete.
#pragma once

class ReferenceableClass {
public:
    ReferenceableClass() = default;
    ReferenceableClass(const ReferenceableClass&) = default;
    ReferenceableClass& operator=(const ReferenceableClass&) = default;
    virtual ~ReferenceableClass();
};
