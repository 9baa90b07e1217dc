/*
 * Checks that a Value returns what it was made from, and that texts kept in an Arena stay readable
 * while arenas are filled, absorbed and moved.
 */
#include "sdai/store/Value.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace sdai {
namespace {

TEST(Value, ReturnsWhatItWasCreatedFrom) {
    Arena arena;
    EXPECT_FALSE(Value().isSet());
    for (double v :
         {0.0, -0.0, 2.5, -1e308, std::numeric_limits<double>::denorm_min(), std::numeric_limits<double>::max()}) {
        EXPECT_EQ(Value::real(v).kind(), Value::Kind::Real);
        EXPECT_EQ(std::signbit(Value::real(v).asReal()), std::signbit(v));
        EXPECT_EQ(Value::real(v).asReal(), v);
    }
    for (std::int64_t v :
         {std::int64_t{0}, std::int64_t{-1}, std::int64_t{1} << 40, Value::kLargestInteger, -Value::kLargestInteger}) {
        EXPECT_EQ(Value::integer(v).kind(), Value::Kind::Integer);
        EXPECT_EQ(Value::integer(v).asInteger(), v);
    }
    EXPECT_EQ(Value::instance(0xFFFFFFFF).asInstance(), 0xFFFFFFFF);
    for (std::string_view text : {std::string_view(""), std::string_view("Wand Süd"), std::string_view("a\0b", 3)}) {
        const Value value = Value::text(text, arena);
        EXPECT_EQ(value.kind(), Value::Kind::Text);
        EXPECT_EQ(value.asText(), text);
        // The text is followed by a zero byte that its size doesn't count, also when it holds one
        // itself: for the text of three bytes that is index 3.
        EXPECT_EQ(value.asText().data()[text.size()], '\0');
    }
}

TEST(Arena, KeepsItsContentsWhenAbsorbedOrMoved) {
    Arena arena;
    std::vector<std::pair<Value, std::string>> texts;
    const auto fill = [&](Arena& target) {
        // Small and huge lengths alternate, and the letter changes from text to text, so a text
        // that overwrote its neighbour would show.
        for (int length : {1, 5000, 3, 40000, 7, 5000000, 2}) {
            texts.emplace_back(Value(), std::string(length, static_cast<char>('a' + texts.size() % 26)));
            texts.back().first = Value::text(texts.back().second, target);
        }
    };
    fill(arena);
    // arena is filled again after each absorb, so new texts must not overwrite the absorbed ones.
    for (int i = 0; i != 3; ++i) {
        Arena other;
        fill(other);
        arena.absorb(std::move(other));
        fill(arena);
    }
    const Arena moved = std::move(arena);
    // EXPECT_EQ would print both texts on a failure, up to 5,000,000 characters each.
    for (const auto& [value, text] : texts) EXPECT_TRUE(value.asText() == text);
}

}    // namespace
}    // namespace sdai
