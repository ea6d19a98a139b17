/*
 * Fills a NameMap with 500 keys and checks look-ups, duplicates and order.
 */
#include "base/NameMap.h"

#include <gtest/gtest.h>

namespace hc {
namespace {

TEST(NameMapTest, FindsEveryKeyAndKeepsTheOrderOfInsertion) {
    constexpr int kCount = 500;
    const auto name = [](int i) { return Name("key" + std::to_string(i)); };
    NameMap<int> map;
    EXPECT_EQ(map.Find(name(0)), nullptr);
    // Inserts from key499 down to key0, so insertion order differs from numeric order.
    for (int i = kCount - 1; i >= 0; --i) EXPECT_TRUE(map.InsertIfAbsent(name(i), i));
    EXPECT_FALSE(map.InsertIfAbsent(name(7), -7));
    EXPECT_THROW(map.InsertUnique(name(7), -7), ArgumentError);
    map.GetOrAdd(name(7)) += 1000;

    // Key 7 holds 7 + 1000, as both attempts to insert -7 changed nothing.
    for (int i = 0; i < kCount; ++i) EXPECT_EQ(map.Get(name(i), -1), i == 7 ? 1007 : i);
    EXPECT_EQ(map.Get(name(kCount), -1), -1);
    EXPECT_EQ(map.begin()->key, name(kCount - 1));
    EXPECT_EQ(map.size(), size_t{kCount});
}

}  // namespace
}  // namespace hc
