// Tests the account's shop tables, as far as they work without an account.
#include <gtest/gtest.h>

#include "client/account/BaseDataBuyConfig.h"
#include "client/account/FashionShopConfig.h"
#include "client/common/ServerTime.h"
#include "client/halltables/GoodsConfig.h"
#include "tests/config/FakeLoader.h"
#include "tests/halltables/Sheet.h"

namespace hc {
namespace {

using Numbers = std::vector<uint32_t>;

Numbers IdsOf(const FashionShopConfig::Offers& offers) {
    Numbers ids;
    for (const auto& offer : offers) ids.push_back(offer->_fashionID);
    return ids;
}

class ShopsTest : public testing::Test {
protected:
    // The body runs before the member loader is destroyed, so the loader still exists while the
    // singletons go. Without this, one test's configs and server time would reach the next test.
    ~ShopsTest() override { DestroySingletons(); }

    FakeLoader loader;
};

TEST_F(ShopsTest, ClothesAreGroupedByCategoryAndGenderAndSorted) {
    loader.files["Goods"] = Sheet({"id;sub_category;gender", "1;2;0", "2;2;1", "3;2;2", "4;1&2;0", "5;6;1", "6;7;3"});
    loader.files["FashionShop"] =
        Sheet({"store_id;id;sort_value;limit_date", "3;1;5;0", "3;2;5;0", "3;3;9;2001-01-01 00:00:00", "3;4;-1;0",
               "3;99;0;0", "3;5;0;0", "14;6;0;0", "6;1;0;0"});
    loader.Register<GoodsConfig, FashionShopConfig>();
    const auto& shop = *ConfigManager::GetConfig<FashionShopConfig>();

    EXPECT_EQ(loader.errors().size(), 1u);  // Goods has no row 99
    // Offers of store 3 come by falling sort_value: 9, 5, 5, 0, -1. Items 1 and 2 tie at 5, and
    // the later row, which also has the higher id, comes first.
    EXPECT_EQ(IdsOf(shop.configsSort), (Numbers{3, 2, 1, 5, 4}));
    EXPECT_EQ(IdsOf(shop.cAllSort), (Numbers{1, 2, 4}));  // in the file's order
    EXPECT_EQ(IdsOf(shop.cClothesSort), (Numbers{2, 1}));
    // Item 1 has gender 0 and so appears in both clothes lists, while items 2 and 3 appear in one
    // each.
    EXPECT_EQ(IdsOf(shop.cClothesSort_w), (Numbers{3, 1}));
    EXPECT_EQ(IdsOf(shop.cSuiteSort_w), (Numbers{4}));
    EXPECT_EQ(IdsOf(shop.GetMakeFashionListByCategory(5)), (Numbers{6}));

    ServerTime::Instance().set_mTime(1'000'000'000);  // September 2001, after the limit_date of item 3
    // The list itself still holds item 3, as the check above shows. The offer drops out only when
    // the list is asked for, so {3, 1} becomes {1}.
    EXPECT_EQ(IdsOf(FashionShopConfig::GetFashionSortBySomatotype(shop.cClothesSort_w, 1)), (Numbers{1}));
}

// Such rows may be unfinished, or belong to a store whose offers have no dates.
TEST_F(ShopsTest, ClothesThatAreNotForSaleNeedNoValidDates) {
    loader.files["Goods"] = Sheet({"id;sub_category", "1;2", "2;2"});
    // "soon" stands in a row with # as its switch, and "never" in a row of store 6. Neither may
    // log an error.
    loader.files["FashionShop"] =
        Sheet({"store_id;id;limit_date;switch", "3;1;soon;#", "6;1;never;", "3;2;2001-01-01 00:00:00;"});
    loader.Register<GoodsConfig, FashionShopConfig>();
    EXPECT_EQ(IdsOf(ConfigManager::GetConfig<FashionShopConfig>()->configsSort), (Numbers{2}));
    EXPECT_TRUE(loader.errors().empty());
}

// Only BuyGold is supplied. The hp limit is asked for twice, yet the total stays at one error, so
// a repeated call must not log again.
TEST_F(ShopsTest, EmptyPriceTableAllowsNoPurchasesAndLogsOneError) {
    loader.files["BuyGold"] = Sheet({"times", "3", "2"});
    const auto prices = loader.Read<BaseDataBuyConfig>();
    EXPECT_EQ(prices->GetBuyGoldMaxTimes(), 2u);
    EXPECT_EQ(prices->GetBuyHpMaxTimes(), 0u);
    EXPECT_EQ(prices->GetBuyHpMaxTimes(), 0u);
    EXPECT_EQ(loader.errors().size(), 1u);
}

}  // namespace
}  // namespace hc
