// Who refers to whom in one model: what deletion and inverse attributes live on.
//
// Built in one pass over the model when somebody first asks, and kept from then on by adding only. An overwritten
// reference stays listed; its referrer is marked (Instance::kReferencesChanged), and a marked one is looked at
// again before it is believed. So setting an attribute costs the same however many others refer to the target.
#pragma once

#include <cstdint>
#include <vector>

namespace sdai {

class Model;

struct Reference {
    std::uint32_t referrer;
    std::uint16_t attribute;    // explicit index
};

class References {
public:
    explicit References(Model& model);

    void add(std::uint32_t target, Reference reference);

    // Appends each referrer and attribute once, in ascending order, however often the attribute names the target.
    void collect(std::uint32_t target, std::vector<Reference>& found) const;

private:
    Model& model_;
    // The lists are References.cpp's business.
    struct Lists;
    std::shared_ptr<Lists> lists_;
};

}  // namespace sdai
