// Converts the ids of an ifcXML document to instance numbers.
//
// "i123" becomes #123. Other ids get free numbers, if possible after the largest one in use, which is only known at the
// end of the document. Until then, a key represents each of them, because references can come before their target.
#pragma once

#include <cstdint>
#include <string_view>
#include <unordered_map>

#include "sdai/files/ReadData.h"
#include "sdai/store/Arena.h"

namespace sdai {

class XmlIds {
public:
    // Keys start here. All numbers are smaller.
    static constexpr std::uint32_t kFirstKey = 0xF000'0000;

    // Returns the id's number or key. Throws std::bad_alloc if no keys are left.
    std::uint32_t getNumberOrKey(std::string_view id);

    // Returns a key for an instance without an id.
    std::uint32_t makeKey();

    bool hasKeys() const { return numKeys_ != 0; }

    // Replaces all keys by numbers.
    void replaceKeys(ReadData& data, const Schema& schema) const;

private:
    std::uint32_t numKeys_ = 0;
    Arena arena_;    // owns the texts of the ids
    std::unordered_map<std::string_view, std::uint32_t> keysById_;
};

}    // namespace sdai
