/*
 * Builds the script description of MainPlayer in one shared `Account` object, to which each local
 * function adds the members of one theme. Plain fields, properties and functions are listed by
 * name, and lambdas or small wrappers adapt what scripts can't use directly: optional lists,
 * script handlers and maps that must be checked before sorting. Some data exists in two forms, as
 * a record in MainPlayer and as a Lua table in scriptTables(), and has a name for each.
 * DescribeMainPlayer() runs the groups one after another; none reads what another has added.
 */
#include "client/account/DescribeMainPlayer.h"

#include "base/ClassInfo.h"
#include "client/account/AccountScriptTables.h"
#include "client/account/BadgeSystemInfo.h"
#include "client/account/Chapter.h"
#include "client/account/Goods.h"
#include "client/account/MainPlayer.h"
#include "client/account/Role.h"
#include "matchcore/config/AttrData.h"
#include "matchcore/config/BaseDataConfig.h"
#include "schema/msg/Account.h"
#include "schema/msg/Activities.h"
#include "schema/msg/Awards.h"
#include "schema/msg/Career.h"
#include "schema/msg/Chat.h"
#include "schema/msg/Corps.h"
#include "schema/msg/Items.h"
#include "schema/msg/Leagues.h"
#include "schema/msg/Mail.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/Newcomer.h"
#include "schema/msg/Players.h"
#include "schema/msg/Roles.h"
#include "schema/msg/Standings.h"
#include "schema/msg/Stores.h"

namespace hc {

namespace {

using Account = ClassInfo::Description<MainPlayer>;

// Returns the map in the order of the function `sort`.
template <auto sort>
MainPlayer::NumberedGoods Sorted(const MainPlayer&, MainPlayer::NumberedGoods goods) {
    // The whole map is checked before `sort` runs, so an empty entry from a script raises an
    // ArgumentError and the sort never meets one.
    for (const auto& [key, item] : goods) {
        if (!item) throw ArgumentError("Only goods can be sorted.");
    }
    // `goods` was taken by value, so the caller's map keeps its order. The move avoids another
    // copy if `sort` returns a reference to its argument.
    return std::move(sort(goods));
}

// Three script names lead here: GetRoleInfo, GetRole2 and GetCaptainInfo. None of them looks up
// the captain, so a caller of GetCaptainInfo must pass the captain's id. When GetRole() finds no
// role, the script gets an empty record instead of an error.
SharedRecord<msg::RoleInfo> RecordOf(const MainPlayer& self, uint32_t roleId) {
    const Role* const role = self.GetRole(roleId);
    return role ? role->m_roleInfo : nullptr;
}

void DescribeLife(Account& account) {
    account
        .HC_MEMBERS(MainPlayer, _isInitialized, FirstIn, onDataChanged, onCheckUpdate, onAnnounce, NewDayComeNotify,
                    onMidNightCome)
        .HC_FUNCTIONS(MainPlayer, Initialize, SetPreBaseInfo, SetBaseInfo, Uninitialize, OnLogout,
                      AddDataChangedDelegate, RemoveDataChangedDelegate, OnNewDayCome, OnNewDayComeMidNight)
        .Function("AddOnMidNightCome",
                  [](MainPlayer& self, const LuaFunction& handler) {
                      // The value that Add() returns is stored beside the handler, because
                      // RemoveOnMidNightCome finds the entry by its handler and does nothing more
                      // than erase it. The inner lambda holds its own copy of the handler, and
                      // CatchAndLog() wraps the call so that a script's error ends here and not in
                      // the code that raises the event.
                      self.scriptTables().midnightHandlers.emplace_back(
                          handler, self.onMidNightCome.Add([handler] { CatchAndLog([&] { handler.Call(); }); }));
                  })
        .Function("RemoveOnMidNightCome", [](MainPlayer& self, const LuaFunction& handler) {
            // This erases every registration of the handler: with handlers f, g, f, removing f
            // once leaves only g. A handler that was never added changes nothing.
            std::erase_if(self.scriptTables().midnightHandlers,
                          [&](const auto& each) { return each.first == handler; });
        });
}

// HC_PROPERTIES is for values that are read and written through a pair of functions, like
// ShareActivityStatus() and set_ShareActivityStatus(), and HC_MEMBERS is for plain fields. A value
// whose change has to run code therefore belongs in the first list.
void DescribeProfile(Account& account) {
    account.HC_PROPERTIES(MainPlayer, AccountID, Name, Icon, Level, Exp, LoginPrivilege, PlatformVipPrivilege)
        .HC_MEMBERS(MainPlayer, AccountName, VsServerId, prev_level, active_open_level, CreateStep, CreateTime,
                    LogoutTime, login_day, SilentTime, SilentStart, PlatformPrivilege, IsHavePlayerName, Tourist,
                    CanGoCenter, CanSwitchAccount, CanLogout, SDKLogin);
}

// The balances and Hp go through accessors, while counters such as HpBuyTimes and GoldBuyTimes are
// fields, so a script's assignment to a counter runs no code of MainPlayer.
void DescribeCurrencies(Account& account) {
    account
        .HC_PROPERTIES(MainPlayer, Gold, DiamondFree, DiamondBuy, GoldCoin, SilverCoin, Prestige, Contribution,
                       Reputation, medal, FashionDebris, Pop_top, Paint_cans, Hp)
        .HC_MEMBERS(MainPlayer, WinPoint, diamond_lucky, coupons_lucky, LoginSetCoupons, LoginCoupons, prev_hp,
                    HpBuyTimes, GoldBuyTimes, HpRestoreTime, MoonHp, EvenHp, ThirdHp);
}

// _shareActivityStatus and ShareActivityStatus are two names for one value, and writing either
// goes through the same setter. luaFirstBoxWinInfo gives the script table for firstBoxWinInfo and
// has no setter. GetTrialRedList builds a new table for each call, so entries that a script adds
// to it are gone the next time.
void DescribeActivities(Account& account) {
    account
        .HC_PROPERTIES(MainPlayer, VipExp, VipInfo, pass_card, pass_exp, pass_lv, pass_flag, ShareActivityID,
                       ShareActivityStatus)
        .HC_MEMBERS(MainPlayer, VipRechargeList, VipGifts, VipExpGoodsBuyInfo, passCheck_Info, activityInfo, activeList,
                    rechargeList, firstBoxWinInfo, loginPushPopList, trialFlag, trialTotalScore)
        .HC_FUNCTIONS(MainPlayer, SetVipExpGoodsBuyTimes, SetFirstRechargeState, GetConditionInfoById,
                      SetConditionState, SetActiveState, GetRechargeInfoById)
        // Some scripts use the field's own name.
        .Property(
            "_shareActivityStatus", [](const MainPlayer& self) { return self.ShareActivityStatus(); },
            [](MainPlayer& self, uint32_t status) { self.set_ShareActivityStatus(status); })
        .Property("luaFirstBoxWinInfo",
                  [](const MainPlayer& self) { return self.scriptTables().FirstBoxWin(self.firstBoxWinInfo.get()); })
        // These return fixed values, because the account doesn't store the state of trials.
        .Function("IsTrialState", [](const MainPlayer&, uint32_t day, uint32_t index) { return 0; })
        .Function("IsTrialNotReceive", [](const MainPlayer&) { return false; })
        .Function("GetTrialRedList", [](const MainPlayer&) { return LuaTable(); });
}

void DescribeRoles(Account& account) {
    // GetRole gives scripts the Role object, whereas GetRoleInfo and GetRole2 give only its
    // record. PlayerList and RoleList name the same field, so a change through one shows in the
    // other.
    account.HC_PROPERTIES(MainPlayer, CaptainID, MasterID)
        .HC_MEMBERS(MainPlayer, RoleList, CaptainInfos, addedRoleIdList, curHallRoleId, MapIDInfo, NewMapIDList,
                    InitMap, badgeSystemInfo, SquadInfo, EquipInfo)
        // Scripts may assign Captain, but that has no effect: CaptainID determines the captain.
        .Property(
            "Captain", [](const MainPlayer& self) { return self.Captain(); }, [](MainPlayer&, Role*) {})
        .Function<&RecordOf>("GetRoleInfo")
        .Function<&RecordOf>("GetRole2")
        .Function<&RecordOf>("GetCaptainInfo")
        .Function<&MainPlayer::CheckSkillInRole>("CheckSkillInRole", {"roleID", "skillUUID="})
        .Function(
            "SetEquipInfoByPos",
            [](MainPlayer& self, msg::FightStatus pos, const std::optional<std::vector<msg::EquipmentSlot>>& slots) {
                // Without a list the equipment at this position stays as it is. An empty list is
                // still a list and is passed on.
                if (slots) self.SetEquipInfoByPos(pos, *slots);
            })
        .HC_FUNCTIONS(MainPlayer, GetRole, GetRoleByIndex, HasRole, RoleCountByType, GetHaveSkillCount,
                      GetRoleMatchTimes, GetRoleIDList, GetRolePositionList, IsCanCreateRole, GetRoleAttrData,
                      SetRoleInfo, SetRoleQuality, SetRoleLvAndExp, SetRoleFashionShow, AddInviteRoleInList, RemoveRole,
                      RemoveSlotInfo, SwitchCaptain, CheckSkillInRoleList, CheckGShowInRole, CheckGoodsStateInRole,
                      GetFightRole, IsInSquad, SetFightRole, GetEquipInfoByPos, GetEquipInfoBySlotID,
                      SetEquipInfoBySlotID)
        .Member<&MainPlayer::RoleList>("PlayerList");
}

void DescribeGoods(Account& account) {
    // The lambdas for FashionGoodsList and GetIconFrames return by value, so scripts receive a
    // copy of the field and not the field itself. The three sort functions are registered through
    // Sorted(), which adds the check for empty entries that a script's map may need.
    account
        .HC_MEMBERS(MainPlayer, AllGoodsList, FavoriteGoodsList, ConsumeGoodsList, EquipmentGoodsList, BadgeGoodsList,
                    RoleGoodsList, SkillGoodsList, GoalShowGoodsList, TrainingList, MaterialList, IconFrameGoodsList)
        .HC_GETTERS(MainPlayer, NewGoodsTabData, NewGiftTabData, NewBadgeTabData, NewGiftCount)
        .Function<&MainPlayer::GetGoods>("GetGoods", {"category", "uuid="})
        .HC_FUNCTIONS(MainPlayer, GetGoodsList, GetGoodsCount, GetFashionByID, GetTrainingByID, GetConsumeByID,
                      GetMaterialByID, GetBadgesGoodByID, isCanWorldChat, AddGoods, DelGoods, OnAllGoodsListChanged)
        // Read-only, because the countdown uses it on another thread.
        .Property("FashionGoodsList", [](const MainPlayer& self) { return self.FashionGoodsList; })
        .Function("GetIconFrames", [](const MainPlayer& self) { return self.IconFrameGoodsList; })
        .Function<&Sorted<MainPlayer::SortGoodsDesc>>("SortGoodsDesc")
        .Function<&Sorted<MainPlayer::SortGoodsDescExpPriority>>("SortGoodsDescExpPriority")
        .Function<&Sorted<MainPlayer::SortGoodsAsc>>("SortGoodsAsc");
}

void DescribeStores(Account& account) {
    // Scripts look up names literally, so the different capitals in GetExchangeStoreRecord and
    // AddExChangeStoreRecord are part of the interface and must stay in step with the scripts.
    account
        .HC_MEMBERS(MainPlayer, SaleInfo, ActiveSaleInfo, ConvertGoldSaleInfo, ConvertSilverSaleInfo, TrainSaleInfo,
                    CorpsSaleInfo, SaleLimit, ActivityStoreLimit, CorpsLimit, ConvertLimit, train_buy_limit,
                    CorpsSaleLimit, StoreRefreshTimes, exchangeItemFashion, exchangeItemNormal, exchangeItemRole,
                    LotteryInfo)
        .HC_FUNCTIONS(MainPlayer, getSellGoodsInfoByID, GetExchangeStoreRecord, AddExChangeStoreRecord);
}

void DescribeCareer(Account& account) {
    // What scripts can see of a Chapter or Section is decided by DescribeChapters() in
    // DescribeAccount.cpp. A field that is new to either class has to be added there, not here.
    account.HC_MEMBERS(MainPlayer, ChapterList)
        .HC_FUNCTIONS(MainPlayer, GetChapter, CheckChapter, CheckChapterComplete, AddChapter, ChangeChapterData,
                      AddChaptersData, ChangeChaptersData, GetSection, CheckSection, CheckSectionComplete,
                      CheckAllSectionComplete, AddSection, CheckGetRole, SetGetRole, CheckSectionActivate,
                      SetSectionActivate, GetCurCompleteSec);
}

void DescribeProgress(Account& account) {
    // GetMailByUUID is registered apart from the list, in the form that also gives a name to its
    // parameter.
    account
        .HC_MEMBERS(MainPlayer, MailList, taskInfo, signInfo, NewComerSign, signFlag, practice_cd, playerLevelAwardInfo)
        .Function<&MainPlayer::GetMailByUUID>("GetMailByUUID", {"uuid="})
        .HC_FUNCTIONS(MainPlayer, InitMailInfo, AddNewMail, GetMailByID, GetMailUUIDByID, ReadMail, GetMailAttachment,
                      IsTaskCompleted, SetTaskFinished, IsPractiseCompleted, IsFirstPractiseCompleted,
                      IsPractisePveCompleted, SetPractiseCompleted, SetFirstPractiseCompleted, SetPractisePveCompleted,
                      GetRemainTimes, IsGuideCompleted, GetUncompletedGuide, SetGuideCompleted, SetGuideUnCompleted);
}

void DescribeModes(Account& account) {
    // weekMatchInfo, tempMatchInfo and monthMatchInfo are properties of the account, while
    // LWeekmatchInfo, LTempmatchInfo and LMonthmatchInfo return what scriptTables() keeps for
    // scripts. The latter have no setter, so a script can't put another table in their place.
    account
        .HC_PROPERTIES(MainPlayer, BullFightHard, MassBallHard, GrabZoneHard, GrabPointHard, PvpRunTimes,
                       PvpPointBuyTimes, QualifyingNewerScoreAfterScream, weekMatchInfo, tempMatchInfo, monthMatchInfo)
        .HC_MEMBERS(MainPlayer, OnQualifyNewerScoreChanged, BullFight, BullFightNpc, ShootInfo, RaceInfo, PvpPlusInfo,
                    pvp_regular, pvpLadderInfo, QualifyingInfo, qualifying_new, qualifyingStatsInfo,
                    QualifyingNewerInfo, QualifyingNewerScreamInfo, NewSeasonStatsInfo, QualifyingNewerScore,
                    QualifyingNewerPreScore, QualifyingNewerTime, isPreRMT, QualifyingNewerScreamScore,
                    QualifyingNewerPreScreamScore, QualifyingScreamScore, CurScore, LastScore, WinningStreak,
                    QualifyingRanking, pvpLadderScore, assist_first_win_times, first_win_time, QualifyingNewerBegin,
                    inPvpJoining, IsLastShootGame, RankDataReqTimesDic)
        .HC_FUNCTIONS(MainPlayer, SetBullFightTimes, SetBullFightCompleteByClient, InitPassQualifyingNewerSeason,
                      GetRankDataLastTimeByType, SetRankDataLastTimeByType)
        .Function("ResetQualifyingNewGrades",
                  [](MainPlayer& self, const std::optional<std::vector<uint32_t>>& grades) {
                      // Absent grades mean no reset at all, whereas an empty list does reach
                      // ResetQualifyingNewGrades().
                      if (grades) self.ResetQualifyingNewGrades(*grades);
                  })
        .Property("LWeekmatchInfo", [](const MainPlayer& self) { return self.scriptTables().weekMatch; })
        .Property("LTempmatchInfo", [](const MainPlayer& self) { return self.scriptTables().tempMatch; })
        .Property("LMonthmatchInfo", [](const MainPlayer& self) { return self.scriptTables().monthMatch; })
        .Function("packMatchInfo", [](const MainPlayer&, const LuaTable& table, const msg::WeekMatchInfo& record) {
            // The account is unused; the static function gets just the script's table and the
            // record. The parameter is there so that scripts can call this as a method of the
            // account.
            AccountScriptTables::packMatchInfo(table, record);
        });
}

void DescribeChat(Account& account) {
    // Friend, team, league, room and corps chat each have a message field and an event field of a
    // matching name. The events begin partly with "on" and partly with "On", and scripts must use
    // exactly the spelling listed.
    account
        .HC_MEMBERS(MainPlayer, WorldChatList, ChatWordsNum, FriendChatMessage, TeamChatMessage, LeagueChatMessage,
                    RoomChatMessage, CorpsChatMessage, onNewChatMessage, onFriendChatMessage, OnTeamChatMessage,
                    OnLeagueChatMessage, OnRoomChatMessage, OnCorpsChatMessage)
        .HC_FUNCTIONS(MainPlayer, RemoveWorldMsgList);
}

void DescribeServices(Account& account) {
    // RedDotInfo is listed as a getter, so scripts can read but not assign it; AddRedDot and
    // DisRedDot are registered for changes.
    account
        .HC_MEMBERS(MainPlayer, BuyItemId, BuyItemNum, BuyItemCost, LinkRoleId, LinkExerciseId, LinkTab, LinkUiName,
                    LinkExerciseLeft, LinkEnable)
        .HC_GETTERS(MainPlayer, RedDotInfo)
        .HC_FUNCTIONS(MainPlayer, GetAdCoolDownTime, SetAdCoolDownTime, GetAdWatchTime, SetAdWatchTime, GetNextAd,
                      GetCanRewardCount, GetTotalRewardCount, Pay, getItemsInfo, consumeItems, SetPayItemsInfo,
                      getPayItemPrice, ConfirmBuy, ConfirmCommonBuy, SendGoodsLog, SendPlayerLog, SendGiftExchangeCode,
                      AddCreateNewRoleLog, OpenPlayerPlat, EnterServiceQuestion, GetRedDot, AddRedDot, DisRedDot,
                      GetSkillNewState, SetSkillNewState, InitSkillActivatedInfo);
}

}  // namespace

void DescribeMainPlayer() {
    // All groups extend this one description by reference. A new group must also be called below,
    // or its members stay unknown to scripts.
    Account account = ClassInfo::Describe<MainPlayer>("MainPlayer").ForScripts();
    DescribeLife(account);
    DescribeProfile(account);
    DescribeCurrencies(account);
    DescribeActivities(account);
    DescribeRoles(account);
    DescribeGoods(account);
    DescribeStores(account);
    DescribeCareer(account);
    DescribeProgress(account);
    DescribeModes(account);
    DescribeChat(account);
    DescribeServices(account);
}

}  // namespace hc
