/*
 * Tests a map that is walked in the order of insertion while values are found by key. Walk turns
 * the content into text, so one comparison covers keys, values and order.
 */
#include "base/OrderedMap.h"

#include <gtest/gtest.h>

#include <memory>

namespace hc {
namespace {

template <class K, class V>
std::string Walk(const OrderedMap<K, V>& map) {
    std::string out;
    for (const auto& [key, value] : map) out += Format("{0}={1} ", key, value);
    return out;
}

TEST(OrderedMap, InsertFunctionsAssignKeepOrThrowForExistingKey) {
    OrderedMap<std::string, int> map;
    map.InsertOrAssign("z", 1);
    map.InsertOrAssign("a", 2);
    map.InsertOrAssign("m", 3);
    EXPECT_EQ(Walk(map), "z=1 a=2 m=3 ");

    const auto first = map.InsertIfAbsent("a", 20);
    EXPECT_FALSE(first.isNew);
    // The result refers to the value inside the map, not to a copy.
    EXPECT_EQ(&first.value, map.Find("a"));
    EXPECT_TRUE(map.InsertIfAbsent("b", 4).isNew);
    // Assigning to an existing key keeps its place at the front.
    EXPECT_EQ(map.InsertOrAssign("z", 10), 10);
    EXPECT_EQ(Walk(map), "z=10 a=2 m=3 b=4 ");

    EXPECT_THROW(map.InsertUnique("m", 30), ArgumentError);
    map.GetOrAdd("m") += 1;
    // A missing key starts with the value 0, so n becomes 1.
    map.GetOrAdd("n") += 1;
    EXPECT_EQ(Walk(map), "z=10 a=2 m=4 b=4 n=1 ");
}

TEST(OrderedMap, ErasingKeepsTheOrderAndTheLookUps) {
    OrderedMap<int, std::unique_ptr<int>> map;
    for (int i = 0; i < 5; ++i) map.InsertUnique(i * 10, std::make_unique<int>(i));
    EXPECT_TRUE(map.Erase(20));
    EXPECT_FALSE(map.Erase(20));
    EXPECT_TRUE(map.Erase(map.At(0).first));
    ASSERT_EQ(map.size(), 3u);
    // The keys 10, 30 and 40 remain. Look-ups must still lead to their values after the entries
    // before them are gone.
    for (const auto& [key, value] : map) {
        EXPECT_EQ(*value, key / 10);
        EXPECT_EQ(map.Find(key), &value);
    }
    EXPECT_EQ(map.Find(20), nullptr);
    map.InsertUnique(20, std::make_unique<int>(2));
    // A key that was erased and inserted again goes to the end.
    EXPECT_EQ(map.At(3).first, 20);
}

TEST(OrderedMap, ValuesKeepTheirAddressWhenOthersAreAdded) {
    OrderedMap<int, int> map;
    int& first = map.GetOrAdd(-1);
    for (int i = 0; i < 1000; ++i) map.InsertUnique(i, i);
    EXPECT_EQ(&first, map.Find(-1));
}

TEST(OrderedMap, CopiesAreIndependent) {
    OrderedMap<std::string, int> map;
    map.InsertUnique("a", 1);
    OrderedMap<std::string, int> copy;
    copy.InsertUnique("old", 0);
    // Assignment replaces the former content, so "old" disappears.
    copy = map;
    copy.InsertOrAssign("a", 2);
    copy.InsertOrAssign("b", 3);
    EXPECT_EQ(Walk(map), "a=1 ");
    EXPECT_EQ(Walk(copy), "a=2 b=3 ");
}

}  // namespace
}  // namespace hc
