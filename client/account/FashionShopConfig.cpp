/*
 * Reads the offers of the clothing shop and the workshop from one table and files each, as its row
 * is read, into lists by gender and body part. Shop offers go to `configs` and the c lists,
 * workshop offers to `makeConfigs` and the k lists, and all of them share one object per offer.
 * Insert() keeps the lists sorted, except cAllSort and cAllSort_w, which keep the order of the
 * table. Whether an offer has ended or was seen is tested at each query, because the time and the
 * player's marks change after loading.
 */
#include "client/account/FashionShopConfig.h"

#include <algorithm>
#include <utility>

#include "base/Debug.h"
#include "client/account/AccountHelpers.h"
#include "client/common/ServerTime.h"
#include "client/halltables/GoodsConfig.h"
#include "client/halltables/TableCells.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/CoreConst.h"
#include "schema/msg/Enums.h"

namespace hc {

namespace {

using Offer = FashionShopConfig::Offer;
using Offers = FashionShopConfig::Offers;

struct Row : FashionShopConfigItem {
    msg::StoreType store{};
    std::string start, limit, discountStart, discountEnd;  // only the dates of offers that are kept must be valid
};

void ReadDates(Row& row) {
    const auto read = [](std::string_view column, std::string_view cell) {
        // The dates aren't read by kColumns, so the cursor must be told the column here for a
        // message about a bad date to name the right one.
        TableCursor::SetColumn(column);
        return ReadLocalDate(cell);
    };
    row._startTime = read("start_time", row.start);
    row._limitTime = read("limit_date", row.limit);
    row._startDiscount = read("start_discount", row.discountStart);
    row._endDiscount = read("end_discount", row.discountEnd);
}

bool IsHidden(const FashionShopConfigItem& offer) {
    return CoreConst::IsAppraisalServer && offer.open_appraisal == 0;
}

bool HasEnded(const FashionShopConfigItem& offer) {
    // A limit of 0 means that the offer never ends. Otherwise it ends at the limit itself: with a
    // limit of 1000 it is still on at 999 and over at 1000.
    return offer._limitTime != 0 && offer._limitTime <= ServerTime::Instance().mTime();
}

bool WasSeen(const FashionShopConfigItem& offer) {
    // The key is the bare id, such as "1203" for clothing 1203. SetReadTagByCategory() must write
    // the same key.
    return CommonFunction::PreferGetInt(std::to_string(offer._fashionID)) != 0;
}

// Returns whether `a` comes before `b` in a list: it has the higher sort value or, if these are equal, the higher id.
bool FashionComparison(const Offer& a, const Offer& b) {
    // For example, offers with (sort value, id) of (5, 10), (9, 1) and (5, 12) end up as (9, 1),
    // (5, 12), (5, 10).
    return std::pair(a->_sortValue, a->_fashionID) > std::pair(b->_sortValue, b->_fashionID);
}

void Insert(Offers& sorted, const Offer& offer) {
    // The binary search needs a list that is already in this order, so nothing may be appended to
    // such a list in another way.
    sorted.insert(std::ranges::upper_bound(sorted, offer, FashionComparison), offer);
}

}  // namespace

FashionShopConfig::FashionShopConfig(const GoodsConfig* goods) : m_goods(goods) {
    // The callback captures `this`, so the table must stay at its address for as long as the
    // callback can run.
    RegisterFile("FashionShop", [this](std::string_view text) { Read(text); });
}

// Reads the offers of the clothing shop and the clothing workshop. A row whose id is unknown or repeated is logged and
// skipped.
void FashionShopConfig::Read(std::string_view text) {
    static const TableReader<Row> kColumns = {
        {"store_id", &Row::store},
        {"id", &Row::_fashionID},
        {"time_dur", ValidList(&Row::_timeDur, '&')},
        {"cost_type", ValidList(&Row::_costType, '&')},
        {"cost_num", ValidList(&Row::_costNum, '&')},
        {"discount_cost", ValidList(&Row::_discountCost, '&')},
        {"renew_time_dur", ValidList(&Row::_renewTimeDur, '&')},
        {"renew_cost_type", ValidList(&Row::_renewCostType, '&')},
        {"renew_cost_num", ValidList(&Row::_renewCostNum, '&')},
        {"is_discount", &Row::_isDiscount},
        {"is_new", &Row::_isNew},
        {"vip", &Row::_vip},
        {"sort_value", &Row::_sortValue},
        {"fashion_recommend", &Row::fashion_recommend},
        {"start_time", &Row::start},
        {"limit_date", &Row::limit},
        {"start_discount", &Row::discountStart},
        {"end_discount", &Row::discountEnd},
        {"open_appraisal", OrDefault(&Row::open_appraisal)},
    };
    if (!HasRows(text)) return;
    // If the constructor got no GoodsConfig, the shared one is fetched only here, once there are
    // rows that need it.
    const GoodsConfig& allGoods = m_goods ? *m_goods : *ConfigManager::GetConfig<GoodsConfig>();
    kColumns.Read(text, [&](Row& row) {
        const bool isShop = row.store == msg::StoreType::ST_FASHION;
        // This test comes before ReadDates(), so a row that is dropped here may have dates that
        // can't be read.
        if (IsHidden(row) || (!isShop && row.store != msg::StoreType::ST_MAKE_FASHION)) return;
        ReadDates(row);
        const GoodsAttrConfig* goods = allGoods.goodsAttrConfig.Find(row._fashionID);
        // The copy takes only the FashionShopConfigItem part of the row; the store and the texts
        // of the dates are left behind.
        const Offer offer = std::make_shared<FashionShopConfigItem>(row);
        // An unknown id is caught before the insertion and so never enters a map. Of repeated ids
        // the first row wins, but the same id may occur once in the shop and once in the workshop.
        if (!goods || !(isShop ? configs : makeConfigs).InsertIfAbsent(row._fashionID, offer).isNew) {
            Debug::LogErrorFormat("{0}: the clothing {1} is unknown, or occurs twice.", TableCursor::Text(),
                                  row._fashionID);
        } else if (isShop) {
            PlaceInShop(offer, *goods);
        } else {
            PlaceInMaker(offer, *goods);
        }
    });
}

FashionShopConfig::Shelf FashionShopConfig::ShelfFor(const GoodsAttrConfig& goods) {
    const std::vector<uint32_t> parts = goods.parts();
    // Clothing that covers several parts counts as a suit, whatever the parts are. Parts 5 and 7
    // share the back lists, parts 8 to 11 have no workshop list, and for other parts all pointers
    // are null, which the callers must check.
    if (parts.size() > 1) return {&cSuiteSort, &cSuiteSort_w, &kSuiteSort};
    switch (parts.empty() ? 0 : parts[0]) {
        case 1:
            return {&cHeadSort, &cHeadSort_w, &kHeadSort};
        case 2:
            return {&cClothesSort, &cClothesSort_w, &kClothesSort};
        case 3:
            return {&cTrouserseSort, &cTrouserseSort_w, &kTrouserseSort};
        case 4:
            return {&cShoesSort, &cShoesSort_w, &kShoesSort};
        case 5:
        case 7:
            return {&cBackSort, &cBackSort_w, &kBackSort};
        case 8:
            return {&cRespirator, &cRespirator_w};
        case 9:
            return {&cNecklace, &cNecklace_w};
        case 10:
            return {&cGloves, &cGloves_w};
        case 11:
            return {&cWristbands, &cWristbands_w};
        default:
            return {};
    }
}

void FashionShopConfig::PlaceInShop(const Offer& offer, const GoodsAttrConfig& goods) {
    const auto place = [&](Offers& ofGender, Offers* ofPart, Offers& ofAllParts) {
        Insert(ofGender, offer);
        // An offer without a list for its part still appears under its gender and in configsSort,
        // but not in cAllSort or cAllSort_w.
        if (!ofPart) return;
        Insert(*ofPart, offer);
        ofAllParts.push_back(offer);
    };
    const Shelf shelf = ShelfFor(goods);
    // Gender 0 fits both, so a head item with gender 0 enters configsSort_m, cHeadSort and
    // cAllSort and also their three counterparts for women.
    if (goods.gender == 0 || goods.gender == 1) place(configsSort_m, shelf.men, cAllSort);
    if (goods.gender == 0 || goods.gender == 2) place(configsSort_w, shelf.women, cAllSort_w);
    Insert(configsSort, offer);
}

void FashionShopConfig::PlaceInMaker(const Offer& offer, const GoodsAttrConfig& goods) {
    Offers* ofPart = ShelfFor(goods).maker;
    // An offer whose part has no workshop list can be found only by its id, through
    // GetMakeConfig().
    if (!ofPart) return;
    Insert(*ofPart, offer);
    Insert(kAllSort, offer);
}

Offer FashionShopConfig::Find(const OrderedMap<uint32_t, Offer>& offers, uint32_t id) const {
    CheckState();
    const Offer* offer = offers.Find(id);
    if (!offer) Debug::LogFormat("配置中没有找到这个id：{0}", id);
    return ValueOr(offer);
}

Offer FashionShopConfig::GetConfig(uint32_t id) const {
    const Offer offer = Find(configs, id);
    // Read() has dropped hidden rows already; this repeats the test with the present value of
    // IsAppraisalServer, in case it differs from the value at loading.
    return offer && IsHidden(*offer) ? nullptr : offer;
}

Offer FashionShopConfig::GetMakeConfig(uint32_t id) const {
    return Find(makeConfigs, id);
}

Offers FashionShopConfig::GetFashionSortBySomatotype(const Offers& list, uint32_t somatotype) {
    Offers shown = list;
    // The filter works on a copy, because `list` may be one of the table's own lists. The null
    // test must come first, since the other two dereference the offer.
    std::erase_if(shown, [](const Offer& offer) { return !offer || IsHidden(*offer) || HasEnded(*offer); });
    return shown;
}

const Offers& FashionShopConfig::GetMakeFashionListByCategory(int32_t category) const {
    static const Offers kNone;
    // Categories count from 1, so category 3 is lists[2], the trousers. Suits are category 6 here,
    // although they have no part number of their own in ShelfFor().
    const Offers* const lists[] = {&kHeadSort, &kClothesSort, &kTrouserseSort, &kShoesSort, &kBackSort, &kSuiteSort};
    if (category >= 1 && category <= std::ssize(lists)) return *lists[category - 1];
    Debug::LogError("category is invalid!");
    return kNone;
}

bool FashionShopConfig::HasMakeFashionRedot(bool all, int32_t category) const {
    // With `all` set, the category isn't looked at, so even an invalid one logs nothing. One offer
    // that has started, hasn't ended and wasn't seen is enough for the dot.
    return std::ranges::any_of(all ? kAllSort : GetMakeFashionListByCategory(category), [](const Offer& offer) {
        return offer->_startTime < ServerTime::Instance().mTime() && !HasEnded(*offer) && !WasSeen(*offer);
    });
}

void FashionShopConfig::SetReadTagByCategory(int32_t category) const {
    for (const Offer& offer : GetMakeFashionListByCategory(category)) {
        if (!WasSeen(*offer)) CommonFunction::PreferSetInt(std::to_string(offer->_fashionID), 1);
    }
    // Saving once after the loop avoids a write for each offer.
    CommonFunction::PreferSave();
}

}  // namespace hc
