// MainPlayer: fills the account from the platform's record.
#include "client/account/MainPlayer.h"

#include <algorithm>
#include <utility>

#include "base/Debug.h"
#include "client/account/BadgeSystemInfo.h"
#include "client/account/Chapter.h"
#include "client/account/Goods.h"
#include "client/account/IPublisher.h"
#include "client/account/Role.h"
#include "client/common/LogManager.h"
#include "client/common/Texts.h"
#include "client/halltables/StoreGoodsConfig.h"
#include "client/script/LuaScriptMgr.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/codec/Codec.h"
#include "schema/msg/Account.h"
#include "schema/msg/Career.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Items.h"
#include "schema/msg/Players.h"
#include "schema/msg/Roles.h"
#include "schema/msg/Stores.h"

namespace hc {

namespace {

// Returns a sub-record that every response should have. If it is missing, logs that, and returns an empty one.
template <class T>
const T& Expected(const std::optional<T>& record, std::string_view name) {
    // Static, because callers keep the returned reference: SetBaseInfo() uses it through all its
    // steps. Each record type has its own empty object.
    static const T kEmpty;
    if (!record) Debug::LogWarningFormat("The platform's record of the account lacks its {0}.", name);
    return record ? *record : kEmpty;
}

// Finds a store by its place in the list: the type with value n sits at index n - 1. A type of 0
// wraps around to the largest size_t, so it fails the bounds check just as a list that is too
// short does, and both give null. The result points into `extra` and lives no longer than it.
const msg::StoreInfo* StoreOf(const msg::ExtraInfo& extra, msg::StoreType type) {
    const size_t place = static_cast<size_t>(type) - 1;
    return place < extra.store_info.size() ? &extra.store_info[place] : nullptr;
}

// The platform sends the types of the awards that the player has claimed. This function converts that list to one flag
// for each type, as the screens need it.
void TurnIntoFlags(std::vector<uint32_t>& taken) {
    // Two entries count as both awards claimed, whatever their values. A lone SUPER_PASS becomes
    // {0, 1}; an empty list, or a lone entry of another type, stays as it is. Convert each list
    // only once: a second pass would see the two entries of {0, 1} and turn them into {1, 1}.
    if (taken.size() == 2) {
        taken = {1, 1};
    } else if (taken.size() == 1 && taken[0] == uint32_t(msg::PASSCARD_TYPE::SUPER_PASS)) {
        taken = {0, 1};
    }
}

}  // namespace

// Takes the part of the record that does not need `extra_info`, and leaves _isInitialized alone.
// The account id is updated first because the sign-in to the publisher's services below passes
// _accountID on.
void MainPlayer::SetPreBaseInfo(const msg::PlayerInfo& info) {
    UpdateAccountID(info);
    AccountName = info.acc_name;
    set_Name(info.name);
    set_Level(info.level);
    WinPoint = Expected(info.week_award, "week_award").win_points;
    LogoutTime = info.logout_time;
    ToPublisher([&](IPublisher& services) { services.SignIn(_accountID); });

    PlatformPrivilege = Hold(info.platform_privilege);
    if (PlatformPrivilege && publisher) {
        // InitPrivilege() reports through these two variables. They start at 0, so a level that it
        // does not write is stored as 0. Without a publisher or a privilege record, the setters
        // are not called and the earlier levels stay.
        uint32_t login = 0, vip = 0;
        ToPublisher([&](IPublisher& services) { services.InitPrivilege(PlatformPrivilege->privileges, login, vip); });
        set_LoginPrivilege(login);
        set_PlatformVipPrivilege(vip);
    }

    set_weekMatchInfo(Hold(info.week_match_info));
    set_tempMatchInfo(Hold(info.temp_match_info));
    set_monthMatchInfo(Hold(info.month_match_info));
}

// The order of the steps matters. Uninitialize() has to come before any filling, as several steps
// append to lists. FillGoods() must precede FillSquad(), which looks up equipment among the stored
// goods. FillActivities() copies _level, which SetPreBaseInfo() takes from the record and this
// function does not.
void MainPlayer::SetBaseInfo(const msg::PlayerInfo& info) {
    Uninitialize();
    UpdateAccountID(info);
    FirstIn = false;
    CreateTime = info.create_time;
    login_day = info.login_day;

    const msg::ExtraInfo& extra = Expected(info.extra_info, "extra_info");
    FillCurrencies(info, extra);
    FillActivities(info, extra);
    FillRoles(info, extra);
    FillStores(info, extra);
    FillGoods(extra);
    FillProgress(info, extra);
    FillModes(info, extra);
    FillSquad(extra);
    FillVip(info);

    // From here on, changes raise onDataChanged.
    _isInitialized = true;
    // FillPass() stores its values through setters, so its place after the flag matters: moved
    // above it, those changes would fall into the quiet phase.
    FillPass(info);
    FillAdverts(extra);
}

// Both SetPreBaseInfo() and SetBaseInfo() call this. When the second brings the same id as the
// first, nothing happens, and set_AccountID() runs only for an id that differs.
void MainPlayer::UpdateAccountID(const msg::PlayerInfo& info) {
    if (info.acc_id_str.empty() || _accountID == info.acc_id_str) return;  // a platform may leave it out
    Debug::LogFormat("Error -- SetBaseInfo error occurs: {0} -- {1}", _accountID, info.acc_id);
    set_AccountID(info.acc_id_str);
}

void MainPlayer::FillCurrencies(const msg::PlayerInfo& info, const msg::ExtraInfo& extra) {
    _exp = info.exp;
    _gold = info.gold;
    _diamondFree = info.diamond_free;
    // Reads the flag and clears it in one step, so LoginCoupons counts for one fill only. With the
    // flag set, LoginCoupons at 50 and info.coupons at 30, this fill stores 50; the next one
    // stores whatever its own record says.
    _diamondBuy = std::exchange(LoginSetCoupons, false) ? LoginCoupons : info.coupons;
    _goldCoin = info.honor;
    _silverCoin = info.honor2;
    _prestige = info.prestige;
    _contribution = info.contribution;
    _reputation = info.reputation;
    _medal = info.medal;
    _fashionDebris = info.fashion_debris;
    _pop_top = info.pop_top;
    _paint_cans = info.paint_cans;
    diamond_lucky = info.diamond_lucky;
    coupons_lucky = info.coupons_lucky;

    set_Hp(info.hp);
    MoonHp = extra.noon_hp;
    EvenHp = extra.even_hp;
    ThirdHp = extra.three_times_hp;
    HpBuyTimes = extra.hp_buy_times;
    GoldBuyTimes = extra.gold_buy_times;
}

void MainPlayer::FillActivities(const msg::PlayerInfo& info, const msg::ExtraInfo& extra) {
    // Expected() supplies an empty record if the tasks are missing, so taskInfo can be
    // dereferenced right below, and signInfo then becomes null. Set the two together: if taskInfo
    // alone were replaced, signInfo would keep the old record alive and changes to it would no
    // longer reach taskInfo.
    taskInfo = Hold(Expected(extra.tasks, "tasks"));
    // signInfo points into taskInfo, and shares its ownership.
    signInfo = taskInfo->sign_info ? SharedRecord<msg::SignInfo>(taskInfo, &*taskInfo->sign_info) : nullptr;
    NewComerSign = Hold(info.new_comer_info);
    firstBoxWinInfo = Hold(extra.first_box_win);
    activityInfo = Hold(info.activity_info);

    const auto& trial = Expected(info.new_comer_trial_info, "new_comer_trial_info");
    trialFlag = trial.awards_flag;
    trialTotalScore = trial.total_score;
    _redDotInfo = info.red_hot;
    Debug::LogFormat("小红点信息：{0}", _redDotInfo);

    activeList = Expected(info.op_activity, "op_activity").info;
    // This list and the two fields of the share activity keep their earlier values when the record
    // lacks them.
    if (info.recharge_ret_info) rechargeList = Hold(info.recharge_ret_info->ret_goods);
    if (info.share_activity) {
        _shareActivityID = info.share_activity->id;
        _shareActivityStatus = static_cast<uint32_t>(info.share_activity->status);
    }
    // Remembers the level at the time of this fill; later changes of _level don't reach it.
    active_open_level = _level;
}

void MainPlayer::FillRoles(const msg::PlayerInfo& info, const msg::ExtraInfo& extra) {
    // Must come before the loop and the sort, which both compare role ids with _masterID.
    set_MasterID(info.main_role_id);
    _captainID = info.captain;
    CaptainInfos = extra.captains;
    // Drops the books first, so that an account whose main role has no badge_info ends up with
    // none instead of those of an earlier fill.
    badgeSystemInfo->UseBooksOf(nullptr);
    for (const msg::RoleInfo& record : extra.roles) {
        const Role& role = AddRole(record);
        IMLog::LogManager::LogWarningFormat("PlayerList_attrCount:{0}", record.ext_attrs.size());
        if (record.badge_info && record.id == _masterID) {
            // The books are taken from the role's own m_roleInfo and not from `record`, which
            // belongs to the response.
            badgeSystemInfo->UseBooksOf(role.m_roleInfo);
            badgeSystemInfo->currentUseBookId = static_cast<int32_t>(record.badge_book_id);
        }
    }
    // The key is a pair, and false sorts before true, so the main role comes first whatever its
    // level. The rest follow by rising level, and equal levels keep the platform's order. For a
    // main role of level 5 and others of levels 9 and 2, the list becomes 5, 2, 9.
    std::ranges::stable_sort(RoleList, {}, [this](const std::shared_ptr<Role>& role) {
        return std::pair(role->ID() != _masterID, role->m_roleInfo->level);
    });
}

void MainPlayer::FillStores(const msg::PlayerInfo& info, const msg::ExtraInfo& extra) {
    using enum msg::StoreType;
    for (const msg::StoreInfo& store : extra.store_info) StoreRefreshTimes.push_back(store.refresh_request);
    // If the list of stores ends before the wanted type, the member keeps what it held.
    const auto take = [&](SharedRecord<msg::StoreInfo>& held, msg::StoreType type) {
        if (const msg::StoreInfo* store = StoreOf(extra, type)) held = Hold(*store);
    };
    take(SaleInfo, ST_OUTLETS);
    take(CorpsSaleInfo, ST_CORPS);
    take(ActiveSaleInfo, ST_ACTIVITY);
    take(ConvertGoldSaleInfo, ST_GV_GLOD);
    take(ConvertSilverSaleInfo, ST_GV_SILVER);
    take(TrainSaleInfo, ST_TRAINCARD);

    if (const msg::StoreInfo* vipStore = StoreOf(extra, ST_EXP)) {
        const auto* offers = ConfigManager::GetConfig<StoreGoodsConfig>();
        for (const msg::StoreGoodsInfo& goods : vipStore->goods_list) {
            // Goods without a row in StoreGoodsConfig are left out, so SetVipExpGoodsBuyTimes()
            // will not find them later.
            if (!offers->GetStoreGoodsData(uint32_t(ST_EXP), goods.id)) continue;
            // If the platform lists an id twice, the first sell_out stays and the repetition is
            // only logged.
            if (!VipExpGoodsBuyInfo.InsertIfAbsent(goods.id, goods.sell_out).isNew) {
                Debug::LogErrorFormat("SetBaseInfo VipExpGoodsBuyInfo already has key ={0}", goods.id);
            }
        }
    } else {
        Debug::LogWarningFormat("The platform's record of the account has only {0} stores.", extra.store_info.size());
    }

    CorpsSaleLimit = Hold(Expected(info.corps_info, "corps_info").store_limit);
    SaleLimit = Hold(info.outlets_info);
    ActivityStoreLimit = Hold(info.activity_store);
    ConvertLimit = Hold(info.gv_store_info);
    train_buy_limit = Hold(info.traincard_store_info);
    const auto& exchanged = Expected(info.exchange_store_record, "exchange_store_record");
    exchangeItemFashion = exchanged.item_fashion;
    exchangeItemNormal = exchanged.item_normal;
    exchangeItemRole = exchanged.item_role;
    LotteryInfo = Hold(extra.lottery);
}

// Goes through Store() and not AddGoods(), which would take m_countdownLock again for each item,
// add up the amounts of duplicates and announce each addition. Here the lock is held once for the
// whole fill.
void MainPlayer::FillGoods(const msg::ExtraInfo& extra) {
    const std::lock_guard guard(m_countdownLock);
    for (const msg::GoodsList& list : extra.goods) {
        for (const msg::GoodsProto& record : list.item) {
            GoodsMap* map = MapOf(record.category);
            if (!map) continue;
            const auto goods = std::make_shared<Goods>(record);
            // Checked before storing, because Store() would overwrite. The first entry wins and
            // amounts are not added: an item listed with 3 and then with 5 stays at 3.
            if (map->Contains(goods->GetUUID())) {
                Debug::LogWarningFormat("The platform lists the item {0} twice.", goods->GetUUID());
                continue;
            }
            Store(*map, goods);
            if (map == &FashionGoodsList) {
                Debug::LogFormat("base:fid={0},eqed={1},lft={2},uuid={3}", record.id, goods->IsEquip(),
                                 goods->getTimeLeft(), goods->GetUUID());
            } else if (map == &MaterialList) {
                Debug::LogFormat("get material good={0}", record.id);
            }
        }
    }
}

void MainPlayer::FillProgress(const msg::PlayerInfo& info, const msg::ExtraInfo& extra) {
    for (const msg::ChapterProto& record : extra.chapters) {
        const auto [chapter, isNew] = ChapterList.InsertIfAbsent(record.id, std::make_shared<Chapter>());
        // Only a chapter that was just inserted is filled, so a second record with the same id is
        // ignored.
        if (isNew) chapter->Init(record, _accountID);
    }
    for (const msg::PracticeInfo& practice : extra.practice) {
        // PractiseFirstInfo keeps its entries from before this call, because the client itself may have marked a first
        // completion. If the platform lists an id twice, the last entry counts.
        if (PractiseInfo.Contains(practice.id) || !PractiseFirstInfo.Contains(practice.id)) {
            PractiseFirstInfo.InsertOrAssign(practice.id, practice.complete != 0);
        }
        // Has to follow the check above, which uses PractiseInfo to tell a repeated id from a
        // first one. Say the client has marked practice 5 as completed and the platform sends it
        // twice with complete = 0: the first time, 5 is not yet in PractiseInfo and the mark
        // stays; the second time it is there, and the mark becomes false.
        PractiseInfo.InsertOrAssign(practice.id, practice.finished != 0);
    }
    practice_cd = extra.practice_cd;
    for (const auto& practice : extra.practice_pve)
        PractrisePveInfo.InsertOrAssign(practice.id, practice.win_times != 0);
    for (const auto& award : extra.level_award_state) playerLevelAwardInfo.InsertOrAssign(award.id, award.value);
    if (info.guide_info) {
        for (const auto& guide : info.guide_info->info) GuideInfo.InsertOrAssign(guide.id, guide.value != 0);
    }
}

void MainPlayer::FillModes(const msg::PlayerInfo& info, const msg::ExtraInfo& extra) {
    BullFight = Hold(extra.bull_fight);
    ShootInfo = Hold(extra.shoot);
    RaceInfo = Hold(info.race_info);
    PvpPlusInfo = Hold(info.pvp_plus);
    pvp_regular = Hold(info.pvp_regular);
    CurScore = info.cur_regular_points;
    LastScore = info.last_regular_points;
    WinningStreak = info.regular_winning_streak;
    pvpLadderInfo = Hold(info.pvp_ladder);
    pvpLadderScore = info.pvp_ladder_score;
    assist_first_win_times = info.assist_first_win_times;
    first_win_time = info.first_win_time;

    // Unlike its neighbours, this record is replaced only if the platform sent one.
    if (extra.qualifying) QualifyingInfo = Hold(extra.qualifying);
    QualifyingRanking = info.qualifying_ranking;
    qualifying_new = Hold(info.qualifying_new);
    qualifyingStatsInfo = Hold(extra.self_qualifying_new_stats_record);

    const auto& ranked = Expected(info.qualifying_newer, "qualifying_newer");
    QualifyingNewerInfo = Hold(ranked);
    isPreRMT = ranked.is_star;
    InitPassQualifyingNewerSeason();
    Debug::LogFormat("1927 QualifyingNewerInfo.ranking{0}", ranked.ranking);
    // The previous scores start equal to the current ones, so a comparison right after the fill
    // shows no change.
    QualifyingNewerScore = QualifyingNewerPreScore = _QualifyingNewerScoreAfterScream = info.qualifying_newer_score;
    QualifyingNewerTime = info.qualifying_newer_time;
    QualifyingNewerScreamScore = QualifyingNewerPreScreamScore = ranked.scream_score;
}

// Works on copies, so the response stays as it came. Slots may arrive with a uuid but an
// equipment_id of 0; those get their id and level from the matching item in EquipmentGoodsList. A
// slot that already has an id, has an invalid uuid or names an item that the player doesn't hold
// is left as it is.
void MainPlayer::FillSquad(const msg::ExtraInfo& extra) {
    SquadInfo = extra.squad;
    EquipInfo = extra.equipments;
    for (msg::EquipInfo& place : EquipInfo) {
        for (msg::EquipmentSlot& slot : place.slot_info) {
            const std::string uuid = slot.equipment_uuid.value_or("");
            if (slot.equipment_id != 0 || GameUtils::CheckStringInvalid(uuid)) continue;
            if (const Goods* piece = GetGoods(msg::GoodsCategory::GC_EQUIPMENT, uuid)) {
                slot.equipment_id = piece->GetID();
                slot.equipment_level = piece->GetLevel();
            }
        }
    }
}

void MainPlayer::FillVip(const msg::PlayerInfo& info) {
    _vipInfo = Hold(Expected(info.vip, "vip"));
    // Appends without clearing, so VipGifts must be empty when this runs, or the levels of an
    // earlier fill would stay in front.
    for (const msg::giftInfo& gift : _vipInfo->gift) VipGifts.push_back(gift.level);
    _vipExp = _vipInfo->exp;
    VipRechargeList = _vipInfo->recharge_rec;
}

void MainPlayer::FillPass(const msg::PlayerInfo& info) {
    // A missing pass_info is treated as an empty pass, without the warning that Expected() would
    // log. The conversion below changes the held copy, once per level.
    passCheck_Info = Hold(info.pass_info.value_or(msg::PassInfo()));
    for (msg::PassRewardInfo& level : passCheck_Info->pass_award) TurnIntoFlags(level.award_type);
    set_pass_card(info.pass_card);
    set_pass_exp(info.pass_exp);
    set_pass_lv(info.pass_lv);
    set_pass_flag(info.pass_flag);
}

// Splits each advert in two: one cooldown per category, and one row per sub-category with its
// count. A category with two entries in ainfo gives one entry in AdCoolTimes and two rows in
// AdItemInfos. Both are cleared here, as on midnight, so no old rows remain.
void MainPlayer::FillAdverts(const msg::ExtraInfo& extra) {
    AdCoolTimes.Clear();
    AdItemInfos.clear();
    for (const msg::AdInfo& advert : extra.adinfo) {
        Debug::LogFormat("category is {0}", advert.category);
        AdCoolTimes.InsertOrAssign(advert.category, advert.cooldown);
        for (const msg::AdCountInfo& slot : advert.ainfo) {
            AdItemInfos.push_back({advert.category, slot.sub_category, slot.count});
            Debug::LogFormat("category is {0} subcategory is {1}", advert.category, slot.sub_category);
        }
    }
}

void MainPlayer::InitSkillActivatedInfo(const msg::SkillActivatedInfo& info) {
    // The script receives the message in its encoded form, so it has to decode it with the same
    // schema.
    CallScript("SGInfoCtrl.InitActivatedInfo", Encode(info));
}

}  // namespace hc
