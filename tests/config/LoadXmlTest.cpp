/*
 * Loads XML rows into a plain struct through LoadXml, and checks which rows are left out and which
 * ones make it throw.
 */
#include "matchcore/config/LoadXml.h"

#include <gtest/gtest.h>

#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

struct Fruit {
    std::string name;
    int32_t taste = 0;
    uint32_t weight = 0;
};

// The list pairs an element name with the member that receives it, and the member's type decides
// how the text is read.
OrderedMap<uint32_t, Fruit> Load(const std::string& rows) {
    return LoadXml<Fruit>("<Data>" + rows + "</Data>",
                          {{"name", &Fruit::name}, {"taste", &Fruit::taste}, {"weight", &Fruit::weight}});
}

constexpr const char* kFig = "<Line><ID>7</ID><name>fig</name><taste>-2</taste><weight>30</weight></Line>";

// The last two rows have no name, taste or weight, yet don't throw, so the switch and the ID are
// checked before the fields. The switched-off row is silent, and the bad ID is logged.
TEST(LoadXml, ReadsRowsByTheirIdAndLeavesOutThoseWithout) {
    FakeLoader log;
    const auto fruits = Load(std::string(kFig) + "<Line><switch>#</switch><ID>8</ID></Line><Line><ID>x</ID></Line>");
    ASSERT_EQ(fruits.size(), 1u);
    const Fruit* fig = fruits.Find(7);
    ASSERT_TRUE(fig);
    EXPECT_EQ(Format("{0} {1} {2}", fig->name, fig->taste, fig->weight), "fig -2 30");
    EXPECT_EQ(log.TakeErrors(), std::vector<std::string>{"LoadXml Error : Fruit ID=x"});
}

// Unlike a bad ID, a missing field or a repeated ID fails the whole load.
TEST(LoadXml, FailsForAMissingElementAndARepeatedId) {
    FakeLoader log;
    EXPECT_THROW(Load("<Line><ID>1</ID><name>fig</name><weight>3</weight></Line>"), MissingError);
    EXPECT_EQ(log.TakeErrors(), std::vector<std::string>{"LoadXml Error : Fruit not find filed taste type Int32"});
    EXPECT_THROW(Load(std::string(kFig) + kFig), ArgumentError);
}

}  // namespace
}  // namespace hc
