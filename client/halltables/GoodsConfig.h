// The table of goods: everything that an account can hold, from currencies to clothes. Another table lists what a pack
// contains when the player opens it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "client/common/Texts.h"
#include "client/halltables/Amounts.h"
#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/config/Goods.h"

namespace hc {

struct GoodsAttrConfig {
    // These return texts in the player's language. The table has their keys.
    std::string name() const { return TextOf(nameKey); }
    std::string purpose() const { return TextOf(purposeKey); }
    std::string intro() const { return TextOf(introKey); }
    std::string ConstStringValue1() const { return TextOf(valueKey1); }
    std::string ConstringValue2() const { return TextOf(valueKey2); }
    std::string ConstStringValue3() const { return TextOf(valueKey3); }
    // Returns the parts of the body that a piece of clothing covers.
    std::vector<uint32_t> parts() const;

    uint32_t id = 0;
    std::string nameKey, purposeKey, introKey, valueKey1, valueKey2, valueKey3;
    std::string icon;
    uint32_t category = 0;  // a GoodsCategory
    std::string sub_category;
    uint32_t quality = 0;
    uint32_t stack_num = 0;  // 0: doesn't stack
    uint32_t time_limit = 0;

    uint32_t gender = 0;  // 0: anybody, 1: men, 2: women
    uint32_t somatotype = 0;
    uint32_t suit_id = 0;
    std::string suit_addn_attr, suit_multi_attr;

    uint32_t can_use = 0, use_result_id = 0, min_use_level = 0;
    uint32_t can_sell = 0, sell_id = 0, sell_price = 0;
    uint32_t access_way_type = 0;
    std::string access_way;  // where the player can get the goods
    std::string show_special_effect;
    uint32_t can_composite = 0, ability = 0, min_qualifying_grade = 0;  // no table file sets these

private:
    static std::string TextOf(const std::string& key) { return CommonFunction::GetConstString(key); }
};

// The attributes that a piece of clothing adds as part of a suit. A suit can have several bonuses, each with its own
// attributes. The keys of `addn_attr` and `multi_attr` are the numbers of the bonuses, from 1.
struct SuitAddnAttrData {
    uint32_t goodsID = 0;
    uint32_t suitID = 0;
    std::vector<uint32_t> parts;
    OrderedMap<uint32_t, Amounts> addn_attr, multi_attr;
};

class GoodsConfig : public ConfigBase {
public:
    GoodsConfig();

    // The functions that return a pointer log a message and return nullptr for an unknown id.
    const GoodsAttrConfig* GetgoodsAttrConfig(uint32_t good_id) const;
    const GoodsAttrConfig* GetHeadIconGoods(uint32_t goodsId) const;
    const cfg::GoodsUseConfig* GetGoodsUseConfig(uint32_t id) const;
    const SuitAddnAttrData* GetSuitAttrConfig(uint32_t goods_id) const;
    const cfg::GoodsCompositeConfig* GetComposite(uint32_t id) const;
    bool CanComposite(uint32_t id) const;
    OrderedMap<uint32_t, GoodsAttrConfig> GetGoodsDicByCategory(uint32_t category) const;

    OrderedMap<uint32_t, GoodsAttrConfig> goodsAttrConfig;
    OrderedMap<uint32_t, cfg::GoodsUseConfig> goodsUseConfig;
    OrderedMap<uint32_t, cfg::GoodsCompositeConfig> goodsCompositeConfig;  // no table file fills it
    OrderedMap<uint32_t, SuitAddnAttrData> suitAttrConfig;
    OrderedMap<uint32_t, const GoodsAttrConfig*> iconFrameConfig;

private:
    void ReadUses(std::string_view text);
    void ReadGoods(std::string_view text);
};

}  // namespace hc
