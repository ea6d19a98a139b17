/*
 * Writes the values that the server sends into the player's account, and reports the changes. An
 * update of amounts or levels passes through SetValue(), which looks up the type in two tables of
 * getters and setters; effects that need the old value run before the new one is stored. The other
 * two messages replace the VIP data and set the flags of claimed pass rewards. A message with an
 * error code, or a VIP update without info, leaves the account unchanged.
 */
#include <algorithm>

#include "base/Clock.h"
#include "base/Find.h"
#include "client/account/IPublisher.h"
#include "client/account/MainPlayer.h"
#include "client/halltables/StoreGoodsConfig.h"
#include "client/session/handlers/Handlers.h"
#include "client/session/handlers/TellScreens.h"
#include "client/ui/Popups.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/SkillConfig.h"
#include "schema/msg/Account.h"
#include "schema/msg/Awards.h"
#include "schema/msg/Players.h"

namespace hc::Handlers {

namespace {

using DataType = msg::DataInfo::DataType;
using enum msg::DataInfo::DataType;
using enum msg::PASSCARD_TYPE;
using Getter = uint32_t (MainPlayer::*)() const;
using Setter = void (MainPlayer::*)(uint32_t);

// A value whose changes are reported to the statistics of the game's publisher, as goods that the player has gained or
// lost.
struct Currency {
    DataType type;
    Getter get;
    Setter set;
    // DiamondFree and DiamondBuy share the id "1", so in the goods log only the name and the text
    // of the change tell them apart.
    const char *id, *name, *gain, *loss;
    PublisherStatistic statistic;
};
constexpr Currency kCurrencies[] = {
    {DIAMOND_FREE, &MainPlayer::DiamondFree, &MainPlayer::set_DiamondFree, "1", "DiamondFree", "Add Diamond",
     "Reduce Diamond", PublisherStatistic::DiamondFree},
    {GOLD, &MainPlayer::Gold, &MainPlayer::set_Gold, "2", "Gold", "Add Gold", "Reduce Gold",
     PublisherStatistic::GetGold},
    {COUPONS, &MainPlayer::DiamondBuy, &MainPlayer::set_DiamondBuy, "1", "DiamondBuy", "Add Diamond Buy",
     "Reduce Diamond Buy", PublisherStatistic::DiamondBuy},
};

// A value of the account. If it has a key, its changes are reported to the statistics of the game's publisher, as a
// property of the player.
struct Property {
    DataType type;
    Getter get;
    Setter set;
    // The pass values have no key, so they are stored without being reported.
    const char* key = nullptr;
};
constexpr Property kProperties[] = {
    {GV_GOLD, &MainPlayer::GoldCoin, &MainPlayer::set_GoldCoin, "GoldCoin"},
    {HP, &MainPlayer::Hp, &MainPlayer::set_Hp, "Hp"},
    {EXP, &MainPlayer::Exp, &MainPlayer::set_Exp, "Exp"},
    {LEVEL, &MainPlayer::Level, &MainPlayer::set_Level, "Level"},
    {PRESTIGE, &MainPlayer::Prestige, &MainPlayer::set_Prestige, "Prestige"},
    {GV_SILVER, &MainPlayer::SilverCoin, &MainPlayer::set_SilverCoin, "SilverCoin"},
    {REPUTATION, &MainPlayer::Reputation, &MainPlayer::set_Reputation, "Reputation"},
    {CONTRIBUTION, &MainPlayer::Contribution, &MainPlayer::set_Contribution, "Contribution"},
    {MEDAL, &MainPlayer::medal, &MainPlayer::set_medal, "StreetMedal"},
    {FASHION_DEBRIS, &MainPlayer::FashionDebris, &MainPlayer::set_FashionDebris, "Fashion_Debris"},
    {POP_TOP, &MainPlayer::Pop_top, &MainPlayer::set_Pop_top, "Pop_top"},
    {PAINT_CANS, &MainPlayer::Paint_cans, &MainPlayer::set_Paint_cans, "paint_cans"},
    {PASSCARD, &MainPlayer::pass_card, &MainPlayer::set_pass_card},
    {PASSEXP, &MainPlayer::pass_exp, &MainPlayer::set_pass_exp},
    {PASSLV, &MainPlayer::pass_lv, &MainPlayer::set_pass_lv},
    {SUPERPASS, &MainPlayer::pass_flag, &MainPlayer::set_pass_flag},
};

// The message carries the new total, so the change is worked out here. If gold goes from 100 to
// 70, the log gets "0", 30 and "Reduce Gold"; from 70 to 120, it gets "1", 50 and "Add Gold".
void Set(MainPlayer& account, const Currency& currency, uint32_t value) {
    const uint32_t old = (account.*currency.get)();
    (account.*currency.set)(value);
    // Separating the two directions keeps both subtractions from wrapping round, because the
    // operands are unsigned.
    if (value <= old) return account.SendGoodsLog("0", currency.id, currency.name, old - value, currency.loss);
    account.SendGoodsLog("1", currency.id, currency.name, value - old, currency.gain);
    // Only a gain goes to these statistics, and as the amount gained, not as the new total.
    account.ToPublisher(
        [&](IPublisher& books) { books.SetStatistics(currency.statistic, std::to_string(value - old)); });
}

void Set(MainPlayer& account, const Property& property, uint32_t value) {
    // Must be computed before the setter replaces the old value. A decrease wraps round: from 100
    // to 70 gives 4294967266, which the cast to int32_t below turns into -30.
    const uint32_t change = value - (account.*property.get)();
    (account.*property.set)(value);
    if (!property.key) return;
    // As int32_t, a change of 2^31 or more would become negative. For these two types it is
    // printed as the unsigned number instead.
    const bool isUnsigned = property.type == EXP || property.type == LEVEL;
    account.SendPlayerLog(property.key, std::to_string(value),
                          isUnsigned ? std::to_string(change) : std::to_string(static_cast<int32_t>(change)));
}

// Adds a red dot to each type of skill for which the store has an offer that this level unlocks.
void UpdateSkillTipByLevel(uint32_t level) {
    constexpr int kTipOfAction[] = {1, 1, 2, 5, 4, 3, 6};  // index 0 is the skill's action type 1
    const auto* const offers = ConfigManager::GetConfig<StoreGoodsConfig>()->GetStoreGoodsDataList(
        static_cast<uint32_t>(msg::StoreType::ST_SKILL));
    if (!offers) return;
    for (const StoreGoodsData& offer : *offers) {
        // Only an exact match counts, so offers that were unlocked at a lower level don't get
        // another red dot.
        if (static_cast<uint32_t>(offer.apply_min_level) != level) continue;
        const auto* skill =
            ConfigManager::GetConfig<SkillConfig>()->GetSkill(static_cast<uint32_t>(offer.store_good_id));
        // The table is indexed with the action type minus 1, so types outside 1 to 7 must be
        // skipped. Type 4, for example, reads index 3 and gives tip 5; types 1 and 2 share tip 1.
        if (!skill || skill->action_type < 1 || skill->action_type > std::size(kTipOfAction)) continue;
        TellScreens::Script("UpdateRedDotHandler.OperateSkillTip", "Add", kTipOfAction[skill->action_type - 1]);
    }
}

void SetValue(MainPlayer& account, DataType type, uint32_t value) {
    if (type == HP) {
        account.HpRestoreTime =
            Clock::UnixSeconds() + ConfigManager::GetConfig<CommonConfig>()->GetUInt("gHpRestoreTime");
    }
    // The scripts get the experience from before this update, so this must precede the store
    // below.
    if (type == EXP) TellScreens::SetGlobal("PreExp", account.Exp());
    // This also needs the old level. A message that repeats the current level doesn't set the
    // flag.
    if (type == LEVEL && value != account.Level()) UIManager::Current()->showTeamUpgrade = true;

    // No type is in both tables, so a value is stored at most once. FindBy() gives nullptr for a
    // type that a table lacks.
    if (const Currency* const currency = FindBy(kCurrencies, &Currency::type, type)) Set(account, *currency, value);
    if (const Property* const property = FindBy(kProperties, &Property::type, type)) Set(account, *property, value);

    if (type == LEVEL) UpdateSkillTipByLevel(value);
    // These two types are in neither table. They are only passed on to the publisher, along with
    // whether the value is 0.
    if (type == DOVRA_VIP || type == DOVRA_SVIP) {
        account.ToPublisher(
            [&](IPublisher& services) { services.FreshPrivilege(type == DOVRA_VIP ? 3 : 4, value == 0); });
    }
}

// Marks a level's reward as claimed. Each level has a list of flags: first the normal reward, then the super reward.
void MarkClaimed(msg::PassInfo& pass, uint32_t level, msg::PASSCARD_TYPE type) {
    msg::PassRewardInfo* record = FindBy(pass.pass_award, &msg::PassRewardInfo::pass_lv, level);
    if (!record) record = &pass.pass_award.emplace_back(msg::PassRewardInfo{.pass_lv = level});
    // For any other type, the level keeps its record, even one that was just added, but no flag
    // changes.
    if (type != NEW_PASS && type != SUPER_PASS) return;
    const size_t index = type == SUPER_PASS ? 1 : 0;
    // The list grows if needed but never shrinks. Claiming the super reward on an empty list gives
    // 0, 1; claiming the normal reward afterwards gives 1, 1.
    record->award_type.resize(std::max(record->award_type.size(), index + 1));
    record->award_type[index] = 1;
}

}  // namespace

void Take(const msg::UpdatePlayerData& message) {
    Debug::Log("---------------------UpdatePlayerDataHandle");
    if (TellScreens::ShowIfRefused(message.result)) return;
    MainPlayer& account = MainPlayer::Instance();
    for (const msg::DataInfo& entry : message.player_data) {
        const auto type = static_cast<DataType>(entry.name);
        const auto value = static_cast<uint32_t>(entry.value_int);
        Debug::LogFormat("UpdatePlayerDataHandle : {0}", type);
        SetValue(account, type, value);
    }
}

void Take(const msg::UpdateVipInfo& message) {
    Debug::Log("---------------------UpdateVipInfoHandle");
    if (!message.info) return;
    MainPlayer& account = MainPlayer::Instance();
    // The message has the complete list, so the old one is dropped first. Otherwise each update
    // would add the same levels again.
    account.VipGifts.clear();
    for (const msg::giftInfo& gift : message.info->gift) account.VipGifts.push_back(gift.level);
    account.VipRechargeList = message.info->recharge_rec;
    account.set_VipExp(message.info->exp);
    account.set_VipInfo(Hold(message.info));
}

void Take(const msg::GetPassCardAwardResp& message) {
    constexpr uint32_t kBoughtSuperPass = 2;
    constexpr uint32_t kMostLevels = 10'000;  // more than any season has; a limit, since the server sends the level
    Debug::Log("---------------------GetPassCardAwardResp");
    // Comes before the check of the result, so that a refusal ends the wait too.
    CommonFunction::StopWaitUI();
    if (TellScreens::ShowIfRefused(message.result)) return;
    MainPlayer& account = MainPlayer::Instance();
    if (!account.passCheck_Info) account.passCheck_Info = Hold(msg::PassInfo());
    msg::PassInfo& pass = *account.passCheck_Info;
    // Level 0 stands for all levels that the account has reached. At pass level 3, levels 1 to 3
    // get the normal flag, and also the super flag if the super pass was bought.
    if (message.level != 0) {
        MarkClaimed(pass, message.level, message.type);
    } else {
        for (uint32_t level = 1; level <= std::min(account.pass_lv(), kMostLevels); ++level) {
            MarkClaimed(pass, level, NEW_PASS);
            if (account.pass_flag() == kBoughtSuperPass) MarkClaimed(pass, level, SUPER_PASS);
        }
    }
    // The flags were changed inside the record and not through a setter of the account, so the
    // change has to be announced here.
    account.onDataChanged(PASSREWARD);
}

}  // namespace hc::Handlers
