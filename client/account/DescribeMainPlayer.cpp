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

// A script's map is a copy without an order, so he gets a list.
template <auto sort>
std::vector<std::shared_ptr<Goods>> Sorted(const MainPlayer&, MainPlayer::NumberedGoods goods) {
    for (const auto& [key, item] : goods) {
        if (!item) throw ArgumentError("Only goods can be sorted.");
    }
    std::vector<std::shared_ptr<Goods>> sorted;
    for (const auto& [key, item] : sort(goods)) sorted.push_back(item);
    return sorted;
}

void DescribeLife(Account& account) {
    account
        .HC_MEMBERS(MainPlayer, _isInitialized, FirstIn, onDataChanged, onCheckUpdate, onAnnounce, NewDayComeNotify,
                    onMidNightCome)
        .HC_FUNCTIONS(MainPlayer, Initialize, SetPreBaseInfo, SetBaseInfo, Uninitialize, OnLogout,
                      AddDataChangedDelegate, RemoveDataChangedDelegate, OnNewDayCome, OnNewDayComeMidNight)
        .Function("AddOnMidNightCome",
                  [](MainPlayer& self, const LuaFunction& handler) {
                      self.scriptTables().midnightHandlers.emplace_back(
                          handler, self.onMidNightCome.Add([handler] { Guarded([&] { handler.Call(); }); }));
                  })
        .Function("RemoveOnMidNightCome", [](MainPlayer& self, const LuaFunction& handler) {
            std::erase_if(self.scriptTables().midnightHandlers,
                          [&](const auto& each) { return each.first == handler; });
        });
}

void DescribeProfile(Account& account) {
    account.Property<&MainPlayer::AccountID, &MainPlayer::set_AccountID>("AccountID")
        .Property<&MainPlayer::Name, &MainPlayer::set_Name>("Name")
        .Property<&MainPlayer::Icon, &MainPlayer::set_Icon>("Icon")
        .Property<&MainPlayer::Level, &MainPlayer::set_Level>("Level")
        .Property<&MainPlayer::Exp, &MainPlayer::set_Exp>("Exp")
        .Property<&MainPlayer::LoginPrivilege, &MainPlayer::set_LoginPrivilege>("LoginPrivilege")
        .Property<&MainPlayer::PlatformVipPrivilege, &MainPlayer::set_PlatformVipPrivilege>("PlatformVipPrivilege")
        .HC_MEMBERS(MainPlayer, AccountName, VsServerId, prev_level, active_open_level, CreateStep, CreateTime,
                    LogoutTime, login_day, SilentTime, SilentStart, PlatformPrivilege, IsHavePlayerName, Tourist,
                    CanGoCenter, CanSwitchAccount, CanLogout, SDKLogin);
}

void DescribeCurrencies(Account& account) {
    account.Property<&MainPlayer::Gold, &MainPlayer::set_Gold>("Gold")
        .Property<&MainPlayer::DiamondFree, &MainPlayer::set_DiamondFree>("DiamondFree")
        .Property<&MainPlayer::DiamondBuy, &MainPlayer::set_DiamondBuy>("DiamondBuy")
        .Property<&MainPlayer::GoldCoin, &MainPlayer::set_GoldCoin>("GoldCoin")
        .Property<&MainPlayer::SilverCoin, &MainPlayer::set_SilverCoin>("SilverCoin")
        .Property<&MainPlayer::Prestige, &MainPlayer::set_Prestige>("Prestige")
        .Property<&MainPlayer::Contribution, &MainPlayer::set_Contribution>("Contribution")
        .Property<&MainPlayer::Reputation, &MainPlayer::set_Reputation>("Reputation")
        .Property<&MainPlayer::medal, &MainPlayer::set_medal>("medal")
        .Property<&MainPlayer::FashionDebris, &MainPlayer::set_FashionDebris>("FashionDebris")
        .Property<&MainPlayer::Pop_top, &MainPlayer::set_Pop_top>("Pop_top")
        .Property<&MainPlayer::Paint_cans, &MainPlayer::set_Paint_cans>("Paint_cans")
        .Property<&MainPlayer::Hp, &MainPlayer::set_Hp>("Hp")
        .HC_MEMBERS(MainPlayer, WinPoint, diamond_lucky, coupons_lucky, prev_hp, HpBuyTimes, GoldBuyTimes,
                    HpRestoreTime, MoonHp, EvenHp, ThirdHp);
}

void DescribeActivities(Account& account) {
    account.Property<&MainPlayer::VipExp, &MainPlayer::set_VipExp>("VipExp")
        .Property<&MainPlayer::VipInfo, &MainPlayer::set_VipInfo>("VipInfo")
        .Property<&MainPlayer::pass_card, &MainPlayer::set_pass_card>("pass_card")
        .Property<&MainPlayer::pass_exp, &MainPlayer::set_pass_exp>("pass_exp")
        .Property<&MainPlayer::pass_lv, &MainPlayer::set_pass_lv>("pass_lv")
        .Property<&MainPlayer::pass_flag, &MainPlayer::set_pass_flag>("pass_flag")
        .Property<&MainPlayer::ShareActivityID, &MainPlayer::set_ShareActivityID>("ShareActivityID")
        .Property<&MainPlayer::ShareActivityStatus, &MainPlayer::set_ShareActivityStatus>("ShareActivityStatus")
        .HC_MEMBERS(MainPlayer, VipRechargeList, VipGifts, VipExpGoodsBuyInfo, passCheck_Info, activityInfo, activeList,
                    rechargeList, firstBoxWinInfo, loginPushPopList, trialFlag, trialTotalScore)
        .HC_FUNCTIONS(MainPlayer, SetVipExpGoodsBuyTimes, SetFirstRechargeState, GetConditionInfoById,
                      SetConditionState, SetActiveState, GetRechargeInfoById)
        .Property("luaFirstBoxWinInfo",
                  [](const MainPlayer& self) { return self.scriptTables().FirstBoxWin(self.firstBoxWinInfo.get()); })
        // The account keeps no states of trials.
        .Function("IsTrialState", [](const MainPlayer&, uint32_t day, uint32_t index) { return 0; })
        .Function("IsTrialNotReceive", [](const MainPlayer&) { return false; })
        .Function("GetTrialRedList", [](const MainPlayer&) { return LuaTable(); });
}

void DescribeRoles(Account& account) {
    account.Property<&MainPlayer::CaptainID, &MainPlayer::set_CaptainID>("CaptainID")
        .Property<&MainPlayer::MasterID, &MainPlayer::set_MasterID>("MasterID")
        .HC_MEMBERS(MainPlayer, RoleList, CaptainInfos, addedRoleIdList, curHallRoleId, MapIDInfo, NewMapIDList,
                    InitMap, badgeSystemInfo, SquadInfo, EquipInfo)
        .HC_GETTERS(MainPlayer, Captain)
        .HC_FUNCTIONS(MainPlayer, GetRole, GetRoleByIndex, HasRole, GetRoleInfo, GetRole2, GetCaptainInfo,
                      RoleCountByType, GetHaveSkillCount, GetRoleMatchTimes, GetRoleIDList, GetRolePositionList,
                      IsCanCreateRole, GetRoleAttrData, SetRoleInfo, SetRoleQuality, SetRoleLvAndExp,
                      SetRoleFashionShow, AddInviteRoleInList, RemoveRole, RemoveSlotInfo, SwitchCaptain,
                      CheckSkillInRole, CheckSkillInRoleList, CheckGShowInRole, CheckGoodsStateInRole, GetFightRole,
                      IsInSquad, SetFightRole, GetEquipInfoByPos, GetEquipInfoBySlotID, SetEquipInfoByPos,
                      SetEquipInfoBySlotID)
        .Member<&MainPlayer::RoleList>("PlayerList");
}

void DescribeGoods(Account& account) {
    account
        .HC_MEMBERS(MainPlayer, AllGoodsList, FavoriteGoodsList, ConsumeGoodsList, EquipmentGoodsList, BadgeGoodsList,
                    RoleGoodsList, SkillGoodsList, GoalShowGoodsList, TrainingList, MaterialList, IconFrameGoodsList)
        .HC_GETTERS(MainPlayer, NewGoodsTabData, NewGiftTabData, NewBadgeTabData, NewGiftCount)
        .HC_FUNCTIONS(MainPlayer, GetGoods, GetGoodsList, GetGoodsCount, GetFashionByID, GetTrainingByID,
                      GetConsumeByID, GetMaterialByID, GetBadgesGoodByID, isCanWorldChat, AddGoods, DelGoods,
                      OnAllGoodsListChanged)
        // Only to be read: the countdown walks it on another thread.
        .Property("FashionGoodsList", [](const MainPlayer& self) { return self.FashionGoodsList; })
        .Function("GetIconFrames", [](const MainPlayer& self) { return self.IconFrameGoodsList; })
        .Function<&Sorted<MainPlayer::SortGoodsDesc>>("SortGoodsDesc")
        .Function<&Sorted<MainPlayer::SortGoodsDescExpPriority>>("SortGoodsDescExpPriority")
        .Function<&Sorted<MainPlayer::SortGoodsAsc>>("SortGoodsAsc");
}

void DescribeStores(Account& account) {
    account
        .HC_MEMBERS(MainPlayer, SaleInfo, ActiveSaleInfo, ConvertGoldSaleInfo, ConvertSilverSaleInfo, TrainSaleInfo,
                    CorpsSaleInfo, SaleLimit, ActivityStoreLimit, CorpsLimit, ConvertLimit, train_buy_limit,
                    CorpsSaleLimit, StoreRefreshTimes, exchangeItemFashion, exchangeItemNormal, exchangeItemRole,
                    LotteryInfo)
        .HC_FUNCTIONS(MainPlayer, getSellGoodsInfoByID, GetExchangeStoreRecord, AddExChangeStoreRecord);
}

void DescribeCareer(Account& account) {
    account.HC_MEMBERS(MainPlayer, ChapterList)
        .HC_FUNCTIONS(MainPlayer, GetChapter, CheckChapter, CheckChapterComplete, AddChapter, ChangeChapterData,
                      AddChaptersData, ChangeChaptersData, GetSection, CheckSection, CheckSectionComplete,
                      CheckAllSectionComplete, AddSection, CheckGetRole, SetGetRole, CheckSectionActivate,
                      SetSectionActivate, GetCurCompleteSec);
}

void DescribeProgress(Account& account) {
    account
        .HC_MEMBERS(MainPlayer, MailList, taskInfo, signInfo, NewComerSign, signFlag, practice_cd, playerLevelAwardInfo)
        .HC_FUNCTIONS(MainPlayer, InitMailInfo, AddNewMail, GetMailByID, GetMailByUUID, GetMailUUIDByID, ReadMail,
                      GetMailAttachment, IsTaskCompleted, SetTaskFinished, IsPractiseCompleted,
                      IsFirstPractiseCompleted, IsPractisePveCompleted, SetPractiseCompleted, SetFirstPractiseCompleted,
                      SetPractisePveCompleted, GetRemainTimes, IsGuideCompleted, GetUncompletedGuide, SetGuideCompleted,
                      SetGuideUnCompleted);
}

void DescribeModes(Account& account) {
    account.Property<&MainPlayer::BullFightHard, &MainPlayer::set_BullFightHard>("BullFightHard")
        .Property<&MainPlayer::MassBallHard, &MainPlayer::set_MassBallHard>("MassBallHard")
        .Property<&MainPlayer::GrabZoneHard, &MainPlayer::set_GrabZoneHard>("GrabZoneHard")
        .Property<&MainPlayer::GrabPointHard, &MainPlayer::set_GrabPointHard>("GrabPointHard")
        .Property<&MainPlayer::PvpRunTimes, &MainPlayer::set_PvpRunTimes>("PvpRunTimes")
        .Property<&MainPlayer::PvpPointBuyTimes, &MainPlayer::set_PvpPointBuyTimes>("PvpPointBuyTimes")
        .Property<&MainPlayer::QualifyingNewerScoreAfterScream, &MainPlayer::set_QualifyingNewerScoreAfterScream>(
            "QualifyingNewerScoreAfterScream")
        .Property<&MainPlayer::weekMatchInfo, &MainPlayer::set_weekMatchInfo>("weekMatchInfo")
        .Property<&MainPlayer::tempMatchInfo, &MainPlayer::set_tempMatchInfo>("tempMatchInfo")
        .Property<&MainPlayer::monthMatchInfo, &MainPlayer::set_monthMatchInfo>("monthMatchInfo")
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
                      if (grades) self.ResetQualifyingNewGrades(*grades);
                  })
        .Property("LWeekmatchInfo", [](const MainPlayer& self) { return self.scriptTables().weekMatch; })
        .Property("LTempmatchInfo", [](const MainPlayer& self) { return self.scriptTables().tempMatch; })
        .Property("LMonthmatchInfo", [](const MainPlayer& self) { return self.scriptTables().monthMatch; })
        .Function("packMatchInfo", [](const MainPlayer&, const LuaTable& table, const msg::WeekMatchInfo& record) {
            AccountScriptTables::packMatchInfo(table, record);
        });
}

void DescribeChat(Account& account) {
    account
        .HC_MEMBERS(MainPlayer, WorldChatList, ChatWordsNum, FriendChatMessage, TeamChatMessage, LeagueChatMessage,
                    RoomChatMessage, CorpsChatMessage, onNewChatMessage, onFriendChatMessage, OnTeamChatMessage,
                    OnLeagueChatMessage, OnRoomChatMessage, OnCorpsChatMessage)
        .HC_FUNCTIONS(MainPlayer, RemoveWorldMsgList);
}

void DescribeServices(Account& account) {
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
