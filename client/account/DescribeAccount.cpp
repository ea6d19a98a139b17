/*
 * Registers the account's types, tables and helper functions with ClassInfo, so that scripts can
 * use them by name. Each local function describes one group of types; DescribeAccount() runs them
 * in turn and ends with DescribeMainPlayer(), which covers the account object itself. The names in
 * these lists are what scripts look up, so renaming or dropping one changes the scripts' interface
 * too. Lambdas stand in where a member can't simply be listed, such as for a setter that checks
 * its input or a method form of a static function.
 */
#include "client/account/DescribeAccount.h"

#include "client/account/AccountHelpers.h"
#include "client/account/BadgeSystemInfo.h"
#include "client/account/BaseDataBuyConfig.h"
#include "client/account/Chapter.h"
#include "client/account/ConvertRoleInfo.h"
#include "client/account/DescribeMainPlayer.h"
#include "client/account/FashionShopConfig.h"
#include "client/account/FashionShopConfigItem.h"
#include "client/account/Goods.h"
#include "client/account/LoginPushPopConfig.h"
#include "client/account/NewRoleManager.h"
#include "client/account/Role.h"
#include "client/halltables/DescribeTable.h"
#include "client/halltables/GoodsConfig.h"
#include "schema/msg/Career.h"
#include "schema/msg/Items.h"
#include "schema/msg/Roles.h"
#include "stage/draw/Texture.h"

namespace hc {

namespace {

using Offer = FashionShopConfigItem;

void DescribePossessions() {
    // SetPlayerAttriData is registered twice under one name, once without arguments and once with
    // a list, so that scripts can call either form.
    ClassInfo::Describe<Role>("Role")
        .ForScripts()
        .KeptByScripts()
        .Constructor<SharedRecord<msg::RoleInfo>>({"info"})
        .HC_MEMBERS(Role, m_RestAttributePoint)
        .Property(
            "m_roleInfo", [](const Role& role) { return role.m_roleInfo; },
            [](Role& role, const SharedRecord<msg::RoleInfo>& record) {
                // The check comes before the assignment, so a role keeps its old record when a
                // script passes an empty one.
                if (!record) throw ArgumentError("A role needs his record.");
                role.m_roleInfo = record;
            })
        .HC_GETTERS(Role, ID, m_id, m_name, m_position, m_PlayerAttriData)
        .HC_FUNCTIONS(Role, SetRestAttributePoint, RefreshPlayerAttriData, GetAttriNumByID, GetAttrAddNum,
                      GetPassiveAddNum, GetFashionAddNum, IsAttrisChanged, RoleType, GetQuality, SetQuality,
                      OwnLimitTime, Getproficiency, GetGrade)
        .Function("SetPlayerAttriData", [](Role& role) { role.SetPlayerAttriData(); })
        .Function("SetPlayerAttriData",
                  [](Role& role, const std::vector<msg::KeyValueData>& list) { role.SetPlayerAttriData(list); });
    // Only functions are listed, no fields, so a member function that is new to Goods stays
    // unknown to scripts until its name is added here.
    DescribeRow<Goods>("Goods").KeptByScripts().HC_FUNCTIONS(
        Goods, Init, GetUUID, GetTimeLeft, GetStartTime, getTimeLeft, isUsed, GetID, GetName, GetPurpose, GetSubName,
        GetIcon, GetCategory, GetSubCategory, GetBadgeCategory, GetFashionSubCategory, GetNum, GetLevel, GetQuality,
        IsEquip, GetExp, CanUser, GetUseType, GetUseLimit, CanSell, GetSuitID, GetFashionAttrIDList, GetProto, SetNum,
        SetLevel, SetQuality, SetExp, Equip, Unequip, IsSuit, IsInjectExp, decreaseTimeLeft, GetFashionAtlas);
    // CreateBadgeBook and CreateBadgeSlot ignore the object. The parameter only makes them
    // callable as methods, and creating a record leaves the system's own books as they were.
    ClassInfo::Describe<BadgeSystemInfo>("BadgeSystemInfo")
        .ForScripts()
        .HC_MEMBERS(BadgeSystemInfo, currentUseBookId)
        .HC_FUNCTIONS(BadgeSystemInfo, InitBadgeBookData, AddBadgeBooks, RemoveBadgeBook, SetBadgeBookSlot,
                      SetBadgeBook, GetBadgeBookByBookId, GetBadgeSlotByBookIdAndSlotId, GetAllBadgeBooks,
                      GetBadgeUseCountInAllSlots, GetBadgeUseCountInAllBooks, GetBadgeleftNumExceptUsed,
                      GetBadgeLeftNumExceptAllUsed, GetSpecificAttrNum, GetAllOwnBadgeBooksNum,
                      SavePlayerUseBadgeBookId, GetPlayerUserBadgeBookdId, GetBookProvideTotalBadgeLevelByBookId,
                      RefreshBadgeRedDot, RefreshTrainRedDot)
        // These return empty records, which scripts then fill.
        .Function("CreateBadgeBook", [](const BadgeSystemInfo&) { return msg::BadgeBook(); })
        .Function("CreateBadgeSlot", [](const BadgeSystemInfo&) { return msg::BadgeSlot(); });
    ClassInfo::Describe<NewRoleManager>("NewRoleManager")
        .ForScripts()
        .HC_FUNCTIONS(NewRoleManager, AddNewRoleData, RemoveRoleData, CheckRoleData, CheckShowStrategyEffect, Destroy);
}

void DescribeChapters() {
    // ChangeData() skips get_role and is_activate, so a script that calls it with a new record
    // still finds the former values in these two fields.
    DescribeRow<Section>("Section")
        .KeptByScripts()
        .HC_MEMBERS(Section, id, is_complete, challenge_times, buy_times, medal_rank, player_id, get_role, is_activate)
        .HC_FUNCTIONS(Section, Init, ChangeData);
    // GetSection() isn't listed for Chapter. Scripts reach a section through the `sections` map,
    // or through the GetSection that DescribeMainPlayer() registers for the account.
    DescribeRow<Chapter>("Chapter")
        .KeptByScripts()
        .HC_MEMBERS(Chapter, id, is_complete, is_bronze_awarded, is_silver_awarded, is_gold_awarded, star_num,
                    player_id, sections)
        .HC_FUNCTIONS(Chapter, Init, ChangeData, CheckSectionComplete, CheckAllSectionComplete, AddFirstSection,
                      AddSection);
}

void DescribeShops() {
    DescribeRow<BuyData>("BuyData").HC_MEMBERS(BuyData, times, diamond_need, value, level_min, level_max);
    DescribeTable<BaseDataBuyConfig>("BaseDataBuyConfig")
        .HC_MEMBERS(BaseDataBuyConfig, BuyGoldDatas, BuyHpDatas)
        .Function<&BaseDataBuyConfig::GetBuyGoldDataByTimes>("GetBuyGoldDataByTimes", {"times"})
        .Function<&BaseDataBuyConfig::GetBuyHpDataByTimes>("GetBuyHpDataByTimes", {"times"})
        .HC_FUNCTIONS(BaseDataBuyConfig, GetBuyGoldMaxTimes, GetBuyHpMaxTimes);
    // The alias Offer serves only the C++ side; scripts know the type by the string. getGender,
    // getSomatotype and getFashionType are static functions of an id. The list registers that
    // form, and the lambdas add one of the same name that takes the offer and passes its
    // _fashionID, so for an offer with id 12 both end in getGender(12). The last four lambdas
    // return the stored times unchanged. A _limitTime of 0 has to be read as "no end", as
    // HasEnded() in FashionShopConfig.cpp does.
    DescribeRow<Offer>("FashionShopConfigItem")
        .HC_MEMBERS(Offer, _fashionID, _timeDur, _costType, _costNum, _isDiscount, _discountCost, _isNew, _sortValue,
                    _vip, _limitTime, _startTime, open_appraisal, _startDiscount, _endDiscount, fashion_recommend,
                    _renewTimeDur, _renewCostType, _renewCostNum)
        .HC_FUNCTIONS(Offer, isMine, getGood, isDressOn, isInDate, isForver, isUsed, getActualTimeDur, getActualDayDur,
                      getTimeLeftStr, getSpriteName, getAtlas, getName, getGender, getSomatotype, getFashionType)
        .Function<&Offer::getActuallyCost>("getActuallyCost", {"index", "out type"})
        .Function("getGender", [](const Offer& offer) { return Offer::getGender(offer._fashionID); })
        .Function("getSomatotype", [](const Offer& offer) { return Offer::getSomatotype(offer._fashionID); })
        .Function("getFashionType", [](const Offer& offer) { return Offer::getFashionType(offer._fashionID); })
        .Function("getLimitTime", [](const Offer& offer) { return offer._limitTime; })
        .Function("getStartTime", [](const Offer& offer) { return offer._startTime; })
        .Function("getStartDiscount", [](const Offer& offer) { return offer._startDiscount; })
        .Function("getEndDiscount", [](const Offer& offer) { return offer._endDiscount; });
    // Of the c lists that PlaceInShop() fills, those with a plain name hold what men can wear and
    // those ending in _w what women can; an offer for both genders is in both. The k lists belong
    // to the workshop and aren't split by gender. Scripts know these lists by their field names,
    // so a new list also needs an entry here.
    DescribeTable<FashionShopConfig>("FashionShopConfig")
        .HC_MEMBERS(FashionShopConfig, configs, configsSort, configsSort_m, configsSort_w, cAllSort, cHeadSort,
                    cClothesSort, cTrouserseSort, cShoesSort, cBackSort, cSuiteSort, cGlassSort, cRespirator, cNecklace,
                    cGloves, cWristbands, cAllSort_w, cHeadSort_w, cClothesSort_w, cTrouserseSort_w, cShoesSort_w,
                    cBackSort_w, cSuiteSort_w, cGlassSort_w, cRespirator_w, cNecklace_w, cGloves_w, cWristbands_w,
                    makeConfigs, kAllSort, kHeadSort, kClothesSort, kTrouserseSort, kShoesSort, kBackSort, kSuiteSort)
        .Function<&FashionShopConfig::GetConfig>("GetConfig", {"id"})
        .Function<&FashionShopConfig::GetMakeConfig>("GetMakeConfig", {"id"})
        .Function<&FashionShopConfig::GetMakeFashionListByCategory>("GetMakeFashionListByCategory", {"category"})
        .Function<&FashionShopConfig::HasMakeFashionRedot>("HasMakeFashionRedot", {"all", "category"})
        .Function<&FashionShopConfig::SetReadTagByCategory>("SetReadTagByCategory", {"category"})
        .HC_MEMBERS(FashionShopConfig, reputationConfigs, reputationConfigsSort, reputationConfigsSort_m,
                    reputationConfigsSort_w, reputationHeadSort, reputationClothesSort, reputationTrouserseSort,
                    reputationShoesSort, reputationBackSort, reputationSuiteSort, reputationHeadSort_w,
                    reputationClothesSort_w, reputationTrouserseSort_w, reputationShoesSort_w, reputationBackSort_w,
                    reputationSuiteSort_w)
        .Function<&FashionShopConfig::GetFashionSortBySomatotype>("GetFashionSortBySomatotype", {"list", "somatotype"});
}

void DescribeHelpers() {
    DescribeTable<LoginPushPopConfig>("LoginPushPopConfig")
        .HC_MEMBERS(LoginPushPopConfig, LoginPushPopConfigs)
        .Function<&LoginPushPopConfig::GetDataById>("GetDataById", {"id"})
        .Function<&LoginPushPopConfig::LoadTexture>("LoadTexture", {"id", "callback"});
    // Scripts share these preferences with the C++ code. FashionShopConfig stores its marks for
    // clothing that was seen through the same functions, with the bare id as the key, so a script
    // shouldn't use a plain number as a key for something else.
    ClassInfo::DescribeNamespace("CommonFunction")
        .HC_FUNCTIONS(CommonFunction, PreferSetInt, PreferGetInt, PreferSave, GetAreaName);
    // ConvertRoleInfo is overloaded, so a lambda has to choose. The conditional expression is a
    // pointer in both cases and therefore selects the pointer overload: an absent role becomes
    // nullptr, which logs an error and returns an empty optional instead of throwing.
    ClassInfo::DescribeNamespace("GameUtils").Function("ConvertRoleInfo", [](const std::optional<msg::RoleInfo>& role) {
        return GameUtils::ConvertRoleInfo(role ? &*role : nullptr);
    });
}

}  // namespace

void DescribeAccount() {
    DescribePossessions();
    DescribeChapters();
    DescribeShops();
    DescribeHelpers();
    DescribeMainPlayer();
}

}  // namespace hc
