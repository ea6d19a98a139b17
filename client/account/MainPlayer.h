// The account that is logged in: who the player is, what he owns and what he has achieved. The platform session fills
// it, message handlers and match results keep it up to date, and screens listen to its changes.
//
// A change is first stored, and then announced by onDataChanged. Until the account is filled, setters announce nothing.
// Main thread only, except that another thread counts down the remaining time of clothes. The files MainPlayer*.cpp
// implement the topics below.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "base/Singleton.h"
#include "base/StepThread.h"
#include "client/account/AccountRecords.h"
#include "client/ui/CatchAndLog.h"
#include "schema/msg/AccountValues.h"

namespace hc {

class AccountScriptTables;
class BadgeSystemInfo;
class Chapter;
class Goods;
class IPublisher;
class Role;
class Section;
struct AdData;
struct AttrData;
struct RoleBaseData;

class MainPlayer : public Singleton<MainPlayer> {
public:
    using DataType = msg::DataInfo::DataType;
    using DataChangedDelegate = std::function<void(DataType)>;
    using GoodsMap = OrderedMap<std::string, std::shared_ptr<Goods>>;  // by the item's unique id
    using NumberedGoods = OrderedMap<uint64_t, std::shared_ptr<Goods>>;

    MainPlayer();
    ~MainPlayer();

    // ---- Lifetime

    void Initialize();  // starts the thread that counts down the remaining time of clothes
    // Fills name, level and privileges as soon as the platform has accepted the login. At that time, most
    // configuration tables may not have been read yet, so this function must not use them.
    void SetPreBaseInfo(const msg::PlayerInfo& info);
    // Fills the rest of the account from scratch, when the player enters the game. If an expected sub-record is
    // missing, that is logged, and it counts as empty.
    void SetBaseInfo(const msg::PlayerInfo& info);
    void Uninitialize();
    // Removes the listeners of onDataChanged and of the chat events, and all data that the next account's SetBaseInfo()
    // wouldn't replace.
    void OnLogout();

    bool _isInitialized = false;
    bool FirstIn = true;  // true until the first SetBaseInfo()

    // ---- Listeners

    // Registers a screen's listener. Each screen, identified by its name, has one listener, and a second call replaces
    // it.
    void AddDataChangedDelegate(DataChangedDelegate func, const std::string& uiName);
    void RemoveDataChangedDelegate(const std::string& uiName);

    Event<DataType> onDataChanged;  // all listeners are removed at logout
    Event<> onCheckUpdate, onAnnounce;

    // ---- Profile

    const std::string& AccountID() const { return _accountID; }
    void set_AccountID(std::string id);
    const std::string& Name() const { return _name; }
    void set_Name(std::string name);
    const std::string& Icon() const { return _icon; }
    void set_Icon(std::string icon) { Change(_icon, std::move(icon), DataType::ICON); }
    uint32_t Level() const { return _level; }
    void set_Level(uint32_t level);
    uint32_t Exp() const { return _exp; }
    void set_Exp(uint32_t value) { Change(_exp, value, DataType::EXP); }
    uint32_t LoginPrivilege() const { return loginPrivilege; }
    void set_LoginPrivilege(uint32_t privilege);
    uint32_t PlatformVipPrivilege() const { return platformVipPrivilege; }
    void set_PlatformVipPrivilege(uint32_t privilege);

    std::string AccountName, VsServerId;
    uint32_t prev_level = 0, active_open_level = 0;
    uint32_t CreateStep = 0, CreateTime = 0, LogoutTime = 0, login_day = 0;
    uint32_t SilentTime = 0, SilentStart = 0;  // duration and start of the player's chat ban
    SharedRecord<msg::PlatformPrivilege> PlatformPrivilege;
    bool IsHavePlayerName = true, Tourist = false;
    bool CanGoCenter = false, CanSwitchAccount = true, CanLogout = true, SDKLogin = false;

    // ---- Currencies and stamina

    uint32_t Gold() const { return _gold; }
    void set_Gold(uint32_t value) { Change(_gold, value, DataType::GOLD); }
    uint32_t DiamondFree() const { return _diamondFree; }
    void set_DiamondFree(uint32_t value) { Change(_diamondFree, value, DataType::DIAMOND_FREE); }
    uint32_t DiamondBuy() const { return _diamondBuy; }
    void set_DiamondBuy(uint32_t value) { Change(_diamondBuy, value, DataType::COUPONS); }
    uint32_t GoldCoin() const { return _goldCoin; }
    void set_GoldCoin(uint32_t value) { Change(_goldCoin, value, DataType::GV_GOLD); }
    uint32_t SilverCoin() const { return _silverCoin; }
    void set_SilverCoin(uint32_t value) { Change(_silverCoin, value, DataType::GV_SILVER); }
    uint32_t Prestige() const { return _prestige; }
    void set_Prestige(uint32_t value) { Change(_prestige, value, DataType::PRESTIGE); }
    uint32_t Contribution() const { return _contribution; }
    void set_Contribution(uint32_t value) { Change(_contribution, value, DataType::CONTRIBUTION); }
    uint32_t Reputation() const { return _reputation; }
    void set_Reputation(uint32_t value) { Change(_reputation, value, DataType::REPUTATION); }
    uint32_t medal() const { return _medal; }
    void set_medal(uint32_t value) { Change(_medal, value, DataType::MEDAL); }
    uint32_t FashionDebris() const { return _fashionDebris; }
    void set_FashionDebris(uint32_t value) { Change(_fashionDebris, value, DataType::FASHION_DEBRIS); }
    uint32_t Pop_top() const { return _pop_top; }
    void set_Pop_top(uint32_t value) { Change(_pop_top, value, DataType::POP_TOP); }
    uint32_t Paint_cans() const { return _paint_cans; }
    void set_Paint_cans(uint32_t value) { Change(_paint_cans, value, DataType::PAINT_CANS); }
    uint32_t Hp() const { return _hp; }
    void set_Hp(uint32_t value);

    uint32_t WinPoint = 0, diamond_lucky = 0, coupons_lucky = 0;
    // Coupons are bought diamonds. If a script sets LoginSetCoupons, the next SetBaseInfo() takes their number from
    // LoginCoupons instead of the platform's record.
    bool LoginSetCoupons = false;
    uint32_t LoginCoupons = 0;
    uint32_t prev_hp = 0, HpBuyTimes = 0, GoldBuyTimes = 0;  // stamina before its last change; purchases today
    int64_t HpRestoreTime = 0;                               // when the next stamina point is due; seconds since 1970
    uint32_t MoonHp = 0, EvenHp = 0, ThirdHp = 0;            // states of the day's three free gifts of stamina

    // ---- VIP, season pass, activities

    uint32_t VipExp() const { return _vipExp; }
    void set_VipExp(uint32_t value) { Change(_vipExp, value, DataType::VIP); }
    const SharedRecord<msg::VipInfo>& VipInfo() const { return _vipInfo; }
    void set_VipInfo(SharedRecord<msg::VipInfo> info);  // ignores nullptr
    uint32_t pass_card() const { return _pass_card; }
    void set_pass_card(uint32_t value) { Change(_pass_card, value, DataType::PASSCARD); }
    uint32_t pass_exp() const { return _pass_exp; }
    void set_pass_exp(uint32_t value) { Change(_pass_exp, value, DataType::PASSEXP); }
    uint32_t pass_lv() const { return _pass_lv; }
    void set_pass_lv(uint32_t value) { Change(_pass_lv, value, DataType::PASSLV); }
    uint32_t pass_flag() const { return _pass_flag; }
    void set_pass_flag(uint32_t value) { Change(_pass_flag, value, DataType::SUPERPASS); }
    uint32_t ShareActivityID() const { return _shareActivityID; }
    void set_ShareActivityID(uint32_t value) { Change(_shareActivityID, value, DataType::SHARE_ACTIVITY_ID); }
    uint32_t ShareActivityStatus() const { return _shareActivityStatus; }
    void set_ShareActivityStatus(uint32_t value) {
        Change(_shareActivityStatus, value, DataType::SHARE_ACTIVITY_STATUS);
    }

    void SetVipExpGoodsBuyTimes(uint32_t goodsId, uint32_t BuyTims);
    void SetFirstRechargeState(uint32_t state);
    msg::OperatingActivityInfo* GetConditionInfoById(uint32_t activeId);
    void SetConditionState(uint32_t id, int32_t pos, uint32_t state);
    void SetActiveState(uint32_t id, uint32_t state);
    msg::RechargeRetGoods* GetRechargeInfoById(uint32_t activeId);

    std::vector<uint32_t> VipRechargeList, VipGifts;
    OrderedMap<uint32_t, uint32_t> VipExpGoodsBuyInfo;  // key: goods id; value: number of purchases
    SharedRecord<msg::PassInfo> passCheck_Info;
    SharedRecord<msg::ActivityInfo> activityInfo;
    std::vector<msg::OperatingActivityInfo> activeList;
    SharedRecord<std::vector<msg::RechargeRetGoods>> rechargeList;
    SharedRecord<msg::FirstBoxWinInfo> firstBoxWinInfo;
    std::vector<uint32_t> loginPushPopList;
    uint32_t trialFlag = 0, trialTotalScore = 0;

    // ---- Roles. If the player doesn't own the role, these functions return nullptr, 0 or false

    uint32_t CaptainID() const { return _captainID; }
    void set_CaptainID(uint32_t id) { Change(_captainID, id, DataType::CAPTAIN); }
    uint32_t MasterID() const { return _masterID; }  // the role that the player chose as a newcomer, or 0
    void set_MasterID(uint32_t id);
    Role* Captain() const { return GetRole(_captainID); }

    Role* GetRole(uint32_t roleID) const;
    Role* GetRoleByIndex(int32_t index) const;
    bool HasRole(uint32_t roleId) const { return GetRole(roleId) != nullptr; }
    msg::RoleInfo* GetRoleInfo(uint32_t roleId) const;
    msg::RoleInfo* GetRole2(uint32_t roleId) const { return GetRoleInfo(roleId); }
    msg::RoleInfo* GetCaptainInfo(uint32_t captainID) const { return GetRoleInfo(captainID); }
    uint32_t RoleCountByType(uint32_t roleType) const;
    uint32_t GetHaveSkillCount(uint32_t roleID) const;
    int32_t GetRoleMatchTimes(uint32_t roleId) const;  // -1 if he doesn't own the role
    std::vector<uint32_t> GetRoleIDList() const;
    std::vector<int32_t> GetRolePositionList() const;
    bool IsCanCreateRole(const RoleBaseData& rolebase) const;
    std::optional<AttrData> GetRoleAttrData(uint32_t roleID) const;

    void SetRoleInfo(const msg::RoleInfo& info);
    void SetRoleQuality(uint32_t roleId, uint32_t newQulaity);
    void SetRoleLvAndExp(uint32_t roleId, uint32_t level, uint32_t exp);
    void SetRoleFashionShow(uint32_t roleId, uint32_t is_show);
    void AddInviteRoleInList(const msg::RoleInfo& info);
    bool RemoveRole(uint32_t roleId);
    void RemoveSlotInfo(uint32_t roleid, const std::string& uuid);
    void SwitchCaptain(uint32_t newCaptainID);

    bool CheckSkillInRole(uint32_t roleID, const std::string& skillUUID) const;
    bool CheckSkillInRoleList(uint32_t roleID, const std::vector<Goods*>& skillGoods) const;
    bool CheckGShowInRole(uint32_t roleID, const std::string& gShowUUID) const;
    using GoodsStateCallback = std::function<void(bool isNotSold, bool isHeld, bool isUsed, bool isOfAge)>;
    void CheckGoodsStateInRole(msg::GoodsCategory cateGory, uint32_t roleId, uint32_t goodsId,
                               const GoodsStateCallback& callBack) const;

    std::vector<std::shared_ptr<Role>> RoleList;
    std::vector<msg::RoleInfo> CaptainInfos;
    std::vector<uint32_t> addedRoleIdList;
    uint32_t curHallRoleId = 0;
    std::vector<uint32_t> MapIDInfo, NewMapIDList;  // ids of completed role groups: all, and those added last
    bool InitMap = true;
    const std::shared_ptr<BadgeSystemInfo> badgeSystemInfo;

    // ---- Squad and equipment

    uint32_t GetFightRole(msg::FightStatus pos) const;
    bool IsInSquad(uint32_t roleId) const;
    void SetFightRole(const std::vector<msg::FightRole>& info);
    std::vector<msg::EquipmentSlot>* GetEquipInfoByPos(msg::FightStatus pos);
    std::optional<std::string> GetEquipInfoBySlotID(msg::FightStatus pos, msg::EquipmentSlotID slotID) const;
    void SetEquipInfoByPos(msg::FightStatus pos, const std::vector<msg::EquipmentSlot>& slotInfo);
    void SetEquipInfoBySlotID(msg::FightStatus pos, msg::EquipmentSlotID slotID, std::optional<std::string> uuid);

    std::vector<msg::FightRole> SquadInfo;
    std::vector<msg::EquipInfo> EquipInfo;

    // ---- Goods. Add and remove them only with AddGoods and DelGoods

    Goods* GetGoods(msg::GoodsCategory category, const std::string& uuid) const;
    std::vector<Goods*> GetGoodsList(msg::GoodsCategory category, uint32_t goodsID) const;
    uint32_t GetGoodsCount(uint32_t goodsID) const;  // works for currencies, too
    Goods* GetFashionByID(uint32_t goodsID) const { return FirstWithID(FashionGoodsList, goodsID); }
    Goods* GetTrainingByID(uint32_t goodsID) const { return FirstWithID(TrainingList, goodsID); }
    Goods* GetConsumeByID(uint32_t goodsID) const { return FirstWithID(ConsumeGoodsList, goodsID); }
    Goods* GetMaterialByID(uint32_t goodsID) const { return FirstWithID(MaterialList, goodsID); }
    Goods* GetBadgesGoodByID(uint32_t goodsID) const { return FirstWithID(BadgeGoodsList, goodsID); }
    bool isCanWorldChat() const;

    void AddGoods(std::shared_ptr<Goods> goods);
    void DelGoods(msg::GoodsCategory category, const std::string& uuid);

    // These return the goods on each tab of the bag. If the goods have changed, the call rebuilds the tab.
    const GoodsMap& NewGoodsTabData();
    const GoodsMap& NewGiftTabData();
    const GoodsMap& NewBadgeTabData();
    uint32_t NewGiftCount() { return static_cast<uint32_t>(NewGiftTabData().size()); }
    void OnAllGoodsListChanged();

    static NumberedGoods& SortGoodsDesc(NumberedGoods& goodsList);
    static NumberedGoods& SortGoodsDescExpPriority(NumberedGoods& goodsList);
    static NumberedGoods& SortGoodsAsc(NumberedGoods& goodsList);

    // All goods in the bag, and the goods of the category GC_RESOURCE, such as currencies. Each item in the bag is also
    // in one of the next four lists.
    GoodsMap AllGoodsList;
    GoodsMap FavoriteGoodsList, ConsumeGoodsList, EquipmentGoodsList, BadgeGoodsList;
    GoodsMap RoleGoodsList, SkillGoodsList, GoalShowGoodsList, TrainingList, MaterialList, IconFrameGoodsList;
    GoodsMap FashionGoodsList;  // also used by the countdown's thread

    // ---- Stores

    msg::StoreGoodsInfo* getSellGoodsInfoByID(uint32_t id) const;
    std::vector<msg::KeyValueData>& GetExchangeStoreRecord(msg::GoodsCategory category);
    void AddExChangeStoreRecord(msg::GoodsCategory category, uint32_t id, uint32_t addValue);

    SharedRecord<msg::StoreInfo> SaleInfo, ActiveSaleInfo, ConvertGoldSaleInfo, ConvertSilverSaleInfo, TrainSaleInfo,
        CorpsSaleInfo;
    SharedRecord<msg::OutletsStoreLimit> SaleLimit, ActivityStoreLimit, CorpsLimit, ConvertLimit, train_buy_limit;
    SharedRecord<msg::CorpsStoreLimit> CorpsSaleLimit;
    std::vector<uint32_t> StoreRefreshTimes;  // refreshes of each store today; index 0 is store type 1
    std::vector<msg::KeyValueData> exchangeItemFashion, exchangeItemNormal, exchangeItemRole;
    SharedRecord<msg::LotteryInfo> LotteryInfo;

    // ---- Career

    Chapter* GetChapter(uint32_t chapterID) const;
    bool CheckChapter(uint32_t chapterID) const { return GetChapter(chapterID) != nullptr; }
    bool CheckChapterComplete(uint32_t chapterID) const;
    bool AddChapter(uint32_t chapterID);
    void ChangeChapterData(const msg::ChapterProto& chapterProto);
    // These update chapters from their records. If the player doesn't have a chapter yet, they only add it with its
    // first section, and ignore the rest of its record.
    void AddChaptersData(const msg::ChapterProto& chapter);
    void ChangeChaptersData(const std::vector<msg::ChapterProto>& chapters);

    Section* GetSection(uint32_t chapterID, uint32_t sectionID) const;
    bool CheckSection(uint32_t chapterID, uint32_t sectionID) const { return GetSection(chapterID, sectionID); }
    bool CheckSectionComplete(uint32_t chapterID, uint32_t sectionID) const;
    bool CheckAllSectionComplete(uint32_t chapterID) const;
    bool AddSection(uint32_t chapterID, uint32_t sectionID);
    uint32_t CheckGetRole(uint32_t chapterID, uint32_t sectionID) const;
    void SetGetRole(uint32_t chapterID, uint32_t sectionID);
    uint32_t CheckSectionActivate(uint32_t chapterID, uint32_t sectionID) const;
    void SetSectionActivate(uint32_t chapterID, uint32_t sectionID);
    uint32_t GetCurCompleteSec() const;

    OrderedMap<uint32_t, std::shared_ptr<Chapter>> ChapterList;

    // ---- Mails, tasks, practice, guides

    void InitMailInfo(const std::vector<msg::MailInfo>& mails);
    void AddNewMail(const msg::MailInfo& newMail);
    msg::MailInfo* GetMailByID(uint32_t mailID) const;
    msg::MailInfo* GetMailByUUID(const std::string& uuid) const;
    std::optional<std::string> GetMailUUIDByID(uint32_t mailID) const;
    void ReadMail(const std::string& uuid);
    void GetMailAttachment(const std::string& uuid);

    bool IsTaskCompleted(uint32_t taskID) const;
    void SetTaskFinished(uint32_t taskID);

    bool IsPractiseCompleted(uint32_t id) const { return IsMarked(PractiseInfo, id); }
    bool IsFirstPractiseCompleted(uint32_t id) const { return IsMarked(PractiseFirstInfo, id); }
    bool IsPractisePveCompleted(uint32_t id) const { return IsMarked(PractrisePveInfo, id); }
    void SetPractiseCompleted(uint32_t id, bool completed) { PractiseInfo.InsertOrAssign(id, completed); }
    void SetFirstPractiseCompleted(uint32_t id, bool completed) { PractiseFirstInfo.InsertOrAssign(id, completed); }
    void SetPractisePveCompleted(uint32_t id, bool completed) { PractrisePveInfo.InsertOrAssign(id, completed); }
    uint32_t GetRemainTimes() const;  // number of unfinished drills with `is_activity` 1

    bool IsGuideCompleted(uint32_t id) const { return IsMarked(GuideInfo, id); }
    uint32_t GetUncompletedGuide() const;
    void SetGuideCompleted(uint32_t id) { GuideInfo.InsertOrAssign(id, true); }
    void SetGuideUnCompleted(uint32_t id) { GuideInfo.InsertOrAssign(id, false); }

    SharedRecord<std::vector<msg::MailInfo>> MailList;
    SharedRecord<msg::TaskInfo> taskInfo;
    SharedRecord<msg::SignInfo> signInfo;
    SharedRecord<msg::NewComerInfo> NewComerSign;
    bool signFlag = true;
    uint32_t practice_cd = 0;
    OrderedMap<uint32_t, uint32_t> playerLevelAwardInfo;  // key: player level; value: state of its award

    // ---- Modes and ranked play

    // The difficulties that the player has chosen. They are stored on this device.
    int32_t BullFightHard() const { return GetHard("BullFightHard"); }
    void set_BullFightHard(int32_t hard) { SetHard("BullFightHard", hard); }
    int32_t MassBallHard() const { return GetHard("MassBallHard"); }
    void set_MassBallHard(int32_t hard) { SetHard("MassBallHard", hard); }
    int32_t GrabZoneHard() const { return GetHard("GrabZoneHard"); }
    void set_GrabZoneHard(int32_t hard) { SetHard("GrabZoneHard", hard); }
    int32_t GrabPointHard() const { return GetHard("GrabPointHard"); }
    void set_GrabPointHard(int32_t hard) { SetHard("GrabPointHard", hard); }
    void SetBullFightTimes(uint32_t fightTimes);
    void SetBullFightCompleteByClient();

    uint32_t PvpRunTimes() const;
    void set_PvpRunTimes(uint32_t times);
    uint32_t PvpPointBuyTimes() const;
    void set_PvpPointBuyTimes(uint32_t times);
    uint32_t QualifyingNewerScoreAfterScream() const { return _QualifyingNewerScoreAfterScream; }
    void set_QualifyingNewerScoreAfterScream(uint32_t score);
    void ResetQualifyingNewGrades(const std::vector<uint32_t>& gl);
    // Requests the results of the last ranked season, if the player hasn't seen them yet.
    void InitPassQualifyingNewerSeason();
    void OnQueryLastSeasonResp(const msg::QualifyingNewerSeasonStatsResp& answer);
    // Marks the last season's results as seen. The platform learns this only with the player's next ranked match.
    void MarkLastSeasonSeen();

    const SharedRecord<msg::WeekMatchInfo>& weekMatchInfo() const { return _weekMatchInfo; }
    void set_weekMatchInfo(SharedRecord<msg::WeekMatchInfo> info);
    const SharedRecord<msg::WeekMatchInfo>& tempMatchInfo() const { return _tempMatchInfo; }
    void set_tempMatchInfo(SharedRecord<msg::WeekMatchInfo> info);
    const SharedRecord<msg::WeekMatchInfo>& monthMatchInfo() const { return _monthMatchInfo; }
    void set_monthMatchInfo(SharedRecord<msg::WeekMatchInfo> info);

    int64_t GetRankDataLastTimeByType(const std::string& rank_type) const;  // -1 if never requested
    void SetRankDataLastTimeByType(const std::string& rank_type, int64_t time);

    Event<uint32_t, uint32_t> OnQualifyNewerScoreChanged;  // old and new score; raised before the new one is stored
    SharedRecord<msg::BullFight> BullFight;
    std::vector<uint32_t> BullFightNpc;
    SharedRecord<msg::ShootInfo> ShootInfo;
    SharedRecord<msg::RaceInfo> RaceInfo;
    SharedRecord<msg::PvpPlusInfo> PvpPlusInfo;
    SharedRecord<msg::PvpRegularInfo> pvp_regular;
    SharedRecord<msg::PvpLadderInfo> pvpLadderInfo;
    SharedRecord<msg::QualifyingInfo> QualifyingInfo;
    SharedRecord<msg::QualifyingNewInfo> qualifying_new;
    SharedRecord<msg::QualifyingStatsInfo> qualifyingStatsInfo;
    SharedRecord<msg::QualifyingNewerInfo> QualifyingNewerInfo;
    SharedRecord<msg::ScreamScoreInfo> QualifyingNewerScreamInfo;
    SharedRecord<msg::QualifyingNewerSeasonStatsInfo> NewSeasonStatsInfo;
    // After a ranked match, QualifyingNewerPreScore is the score before it, and QualifyingNewerScore lacks the star for
    // the scream score. The result screen adds this star, and sets QualifyingNewerPreScore to the score without it.
    uint32_t QualifyingNewerScore = 0, QualifyingNewerPreScore = 0, QualifyingNewerTime = 0, isPreRMT = 0;
    uint32_t QualifyingNewerScreamScore = 0, QualifyingNewerPreScreamScore = 0, QualifyingScreamScore = 0;
    uint32_t CurScore = 0, LastScore = 0, WinningStreak = 0, QualifyingRanking = 0, pvpLadderScore = 0;
    uint32_t assist_first_win_times = 0, first_win_time = 0;
    bool inPvpJoining = false;  // true while the client rejoins a running match, and catches up
    bool QualifyingNewerBegin = true, IsLastShootGame = false;
    OrderedMap<std::string, int64_t> RankDataReqTimesDic;

    // ---- Day changes and countdown

    void OnNewDayCome();
    void OnNewDayComeMidNight(const msg::NewDayCome& resp);
    // Takes a second off the remaining time of all clothes with isUsed(), even if no role wears them. Called on the
    // countdown's thread.
    void UpdateEverySecond();

    Event<> NewDayComeNotify, onMidNightCome;

    // ---- Chat: the latest messages of the world channel, and the last message of every other channel

    void RemoveWorldMsgList(const std::string& acc_id);

    std::vector<msg::ChatBroadcast> WorldChatList;
    std::vector<int32_t> ChatWordsNum;
    SharedRecord<msg::ChatBroadcast> FriendChatMessage, TeamChatMessage, LeagueChatMessage, RoomChatMessage,
        CorpsChatMessage;
    Event<> onNewChatMessage, onFriendChatMessage, OnTeamChatMessage, OnLeagueChatMessage, OnRoomChatMessage,
        OnCorpsChatMessage;

    // ---- Adverts

    uint32_t GetAdCoolDownTime(uint32_t category) const;
    void SetAdCoolDownTime(uint32_t category, uint32_t cooldown) { AdCoolTimes.InsertOrAssign(category, cooldown); }
    uint32_t GetAdWatchTime(uint32_t category, uint32_t subcategory) const;
    void SetAdWatchTime(uint32_t category, uint32_t subcategory, uint32_t time);
    uint32_t GetNextAd(uint32_t category) const;
    uint32_t GetCanRewardCount(uint32_t category) const;
    uint32_t GetTotalRewardCount(uint32_t category) const;

    // ---- Purchases, and the publisher

    void Pay(uint32_t id);
    void getItemsInfo();
    void consumeItems();
    void SetPayItemsInfo(OrderedMap<std::string, std::string> info) { payItemsInfo = std::move(info); }
    std::string getPayItemPrice(uint32_t rechargeId) const;
    void ConfirmBuy();
    void ConfirmCommonBuy(const std::string& item, int32_t itemNumber, double priceInVirtualCurrency);

    void SendGoodsLog(const std::string& updateType, const std::string& itemId, const std::string& itemName,
                      uint32_t itemCount, const std::string& custom);
    void SendPlayerLog(const std::string& propKey, const std::string& propValue, const std::string& rangeAbility);
    void SendGiftExchangeCode(const std::string& giftCode, const std::string& url, const std::string& extendParams);
    void AddCreateNewRoleLog(bool isLogin);
    void OpenPlayerPlat();
    bool EnterServiceQuestion();

    // Calls `order` with the publisher, if there is one. Exceptions are logged, and don't affect the account.
    template <class Order>
    void ToPublisher(const Order& order) const {
        if (publisher) CatchAndLog([&] { order(*publisher); });
    }
    IPublisher* publisher = nullptr;
    uint32_t BuyItemId = 0, BuyItemNum = 0, BuyItemCost = 0;

    // ---- Red dots, and other state of the screens

    uint32_t RedDotInfo() const { return _redDotInfo; }  // bit 0 is RedHotPos 1, bit 1 is RedHotPos 2, etc.
    bool GetRedDot(uint32_t bits) const { return (_redDotInfo & bits) != 0; }
    void AddRedDot(uint32_t bits) { _redDotInfo |= bits; }
    void DisRedDot(uint32_t bits);  // clears these bits, and notifies the platform
    int32_t GetSkillNewState(uint32_t skillId) const;
    void SetSkillNewState(uint32_t skillId, int32_t state);
    void InitSkillActivatedInfo(const msg::SkillActivatedInfo& info);
    AccountScriptTables& scriptTables() const { return *m_scriptTables; }

    int32_t LinkRoleId = 0, LinkExerciseId = 0, LinkTab = 0;
    std::string LinkUiName;
    bool LinkExerciseLeft = true, LinkEnable = false;

private:
    using Marks = OrderedMap<uint32_t, bool>;
    struct AdItemData {
        bool Is(uint32_t kind, uint32_t subKind) const { return category == kind && sub_category == subKind; }
        uint32_t category = 0, sub_category = 0, count = 0;
    };
    struct Tab {
        GoodsMap goods;
        bool isChanged = false;
    };

    template <class T>
    void Change(T& field, T value, DataType what) {
        field = std::move(value);
        if (_isInitialized) Announce(onDataChanged, what);
    }
    // Raises an event. An exception from a listener is only logged, so that the rest of the account is still updated.
    template <class... Args>
    static void Announce(const Event<Args...>& event, std::type_identity_t<Args>... news) {
        CatchAndLog([&] { event(news...); });
    }
    void TellLevel();

    // The steps of SetBaseInfo() and OnLogout().
    void UpdateAccountID(const msg::PlayerInfo& info);
    void FillCurrencies(const msg::PlayerInfo& info, const msg::ExtraInfo& extra);
    void FillActivities(const msg::PlayerInfo& info, const msg::ExtraInfo& extra);
    void FillRoles(const msg::PlayerInfo& info, const msg::ExtraInfo& extra);
    void FillStores(const msg::PlayerInfo& info, const msg::ExtraInfo& extra);
    void FillGoods(const msg::ExtraInfo& extra);
    void FillProgress(const msg::PlayerInfo& info, const msg::ExtraInfo& extra);
    void FillModes(const msg::PlayerInfo& info, const msg::ExtraInfo& extra);
    void FillSquad(const msg::ExtraInfo& extra);
    void FillVip(const msg::PlayerInfo& info);
    void FillPass(const msg::PlayerInfo& info);
    void FillAdverts(const msg::ExtraInfo& extra);
    void ForgetChat();
    void ForgetLeftovers();

    Role& AddRole(const msg::RoleInfo& info);
    GoodsMap* MapOf(msg::GoodsCategory category);
    const GoodsMap* MapOf(msg::GoodsCategory category) const { return const_cast<MainPlayer*>(this)->MapOf(category); }
    void Store(GoodsMap& map, const std::shared_ptr<Goods>& goods);
    const GoodsMap& Refreshed(Tab& tab, bool (*belongs)(const Goods&));
    static Goods* FirstWithID(const GoodsMap& map, uint32_t goodsID);
    static bool IsMarked(const Marks& marks, uint32_t id);
    std::vector<const AdData*> OpenAdSlots(uint32_t category) const;
    int32_t GetHard(const char* key) const;
    void SetHard(const char* key, int32_t hard);

    std::string _accountID, _name, _icon;
    uint32_t _level = 0, _exp = 0, _hp = 0, loginPrivilege = 0, platformVipPrivilege = 0;
    uint32_t _gold = 0, _diamondFree = 0, _diamondBuy = 0, _goldCoin = 0, _silverCoin = 0, _prestige = 0;
    uint32_t _contribution = 0, _reputation = 0, _medal = 0, _fashionDebris = 0, _pop_top = 0, _paint_cans = 0;
    uint32_t _vipExp = 0, _pass_card = 0, _pass_exp = 0, _pass_lv = 0, _pass_flag = 0;
    uint32_t _shareActivityID = 0, _shareActivityStatus = 0, _redDotInfo = 0;
    uint32_t _captainID = 0, _masterID = 0, _QualifyingNewerScoreAfterScream = 0;
    SharedRecord<msg::VipInfo> _vipInfo;
    SharedRecord<msg::WeekMatchInfo> _weekMatchInfo, _tempMatchInfo, _monthMatchInfo;
    Marks PractiseInfo, PractiseFirstInfo, PractrisePveInfo, GuideInfo;
    OrderedMap<uint32_t, uint32_t> AdCoolTimes;
    std::vector<AdItemData> AdItemInfos;
    OrderedMap<std::string, std::string> payItemsInfo;  // key: product id; value: price as the store displays it
    Tab m_goodsTab, m_giftTab, m_badgeTab;

    std::map<std::string, Subscription> cachedOnDataChanged;
    Subscription m_lastSeasonAnswer;
    std::unique_ptr<AccountScriptTables> m_scriptTables;
    std::mutex m_countdownLock;  // guards FashionGoodsList, over which the countdown iterates
    StepThread m_countdown;
};

}  // namespace hc
