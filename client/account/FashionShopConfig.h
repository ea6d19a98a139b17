// The offers of the two clothing stores, and the lists that their screens show. The shop (ST_FASHION) sells clothes. In
// the workshop (ST_MAKE_FASHION), the player has clothes made. There is one list for each part of the body; the shop
// has separate lists for men and women ("_w"). Read this table after GoodsConfig, which defines the body part and the
// gender of each item.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "client/account/FashionShopConfigItem.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

class GoodsConfig;
struct GoodsAttrConfig;

class FashionShopConfig : public ConfigBase {
public:
    using Offer = std::shared_ptr<FashionShopConfigItem>;
    using Offers = std::vector<Offer>;

    // If `goods` is nullptr, uses the table that ConfigManager has.
    explicit FashionShopConfig(const GoodsConfig* goods = nullptr);

    // GetConfig() returns an offer of the shop, GetMakeConfig() an offer of the workshop. If there is no such offer,
    // both log this and return nullptr. On a server for app store reviewers, GetConfig() also returns nullptr for an
    // offer that is hidden from them.
    Offer GetConfig(uint32_t id) const;
    Offer GetMakeConfig(uint32_t id) const;
    // Returns the offers that are neither hidden nor expired. `somatotype`, the body type, has no effect.
    static Offers GetFashionSortBySomatotype(const Offers& list, uint32_t somatotype);

    // Returns the workshop's offers in a category from 1 to 6: head, clothes, trousers, shoes, back, suits.
    const Offers& GetMakeFashionListByCategory(int32_t category) const;
    // Returns whether the workshop has an offer that the player hasn't seen yet, in this category or, if `all` is true,
    // in any category.
    bool HasMakeFashionRedot(bool all, int32_t category) const;
    void SetReadTagByCategory(int32_t category) const;  // marks the category's offers as seen

    // The shop. The two "cAll" lists keep the order of the file, all others are sorted.
    OrderedMap<uint32_t, Offer> configs;
    Offers configsSort, configsSort_m, configsSort_w;
    Offers cAllSort, cHeadSort, cClothesSort, cTrouserseSort, cShoesSort, cBackSort, cSuiteSort;
    Offers cGlassSort, cRespirator, cNecklace, cGloves, cWristbands;
    Offers cAllSort_w, cHeadSort_w, cClothesSort_w, cTrouserseSort_w, cShoesSort_w, cBackSort_w, cSuiteSort_w;
    Offers cGlassSort_w, cRespirator_w, cNecklace_w, cGloves_w, cWristbands_w;

    // The workshop
    OrderedMap<uint32_t, Offer> makeConfigs;
    Offers kAllSort, kHeadSort, kClothesSort, kTrouserseSort, kShoesSort, kBackSort, kSuiteSort;

    // The shop where players pay with reputation. These lists stay empty, because no row is read into them.
    OrderedMap<uint32_t, Offer> reputationConfigs;
    Offers reputationConfigsSort, reputationConfigsSort_m, reputationConfigsSort_w;
    Offers reputationHeadSort, reputationClothesSort, reputationTrouserseSort, reputationShoesSort, reputationBackSort,
        reputationSuiteSort;
    Offers reputationHeadSort_w, reputationClothesSort_w, reputationTrouserseSort_w, reputationShoesSort_w,
        reputationBackSort_w, reputationSuiteSort_w;

private:
    // The lists for one part of the body. `maker` is the workshop's list.
    struct Shelf {
        Offers *men = nullptr, *women = nullptr, *maker = nullptr;
    };

    void Read(std::string_view text);
    Shelf ShelfFor(const GoodsAttrConfig& goods);
    void PlaceInShop(const Offer& offer, const GoodsAttrConfig& goods);
    void PlaceInMaker(const Offer& offer, const GoodsAttrConfig& goods);
    Offer Find(const OrderedMap<uint32_t, Offer>& offers, uint32_t id) const;

    const GoodsConfig* m_goods;
};

}  // namespace hc
