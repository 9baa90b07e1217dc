// Ids of an ifcXML document as numbers of a STEP file.
//
// "i123" is #123. Ids of other shapes get numbers behind the largest of all, which is known only in the end, since
// references come before and after what they name. Until then a key stands for each.
#pragma once

#include <cstdint>
#include <string_view>
#include <unordered_map>

#include "sdai/files/ReadData.h"
#include "sdai/store/Arena.h"

namespace sdai {

class XmlIds {
public:
    // Numbers end here and keys begin.
    static constexpr std::uint32_t kFirstKey = 0xF000'0000;

    // The number or key of the id. Throws std::bad_alloc when there are no more keys.
    std::uint32_t find(std::string_view id);

    // For an instance that has no id.
    std::uint32_t makeKey();

    bool isUsed() const { return keys_ != 0; }

    // Puts numbers in the place of all keys.
    void numberKeys(ReadData& data, const Schema& schema) const;

private:
    std::uint32_t keys_ = 0;
    Arena arena_;    // the ids
    std::unordered_map<std::string_view, std::uint32_t> known_;
};

}    // namespace sdai
