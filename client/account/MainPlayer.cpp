// MainPlayer: creation and logout, listeners, and the setters that do more than store a value.
#include "client/account/MainPlayer.h"

#include <chrono>
#include <utility>

#include "base/Debug.h"
#include "base/Format.h"
#include "client/account/AccountScriptTables.h"
#include "client/account/BadgeSystemInfo.h"
#include "client/account/CustomPlayerPrefs.h"
#include "client/account/IPublisher.h"
#include "client/account/NewRoleManager.h"
#include "client/account/ServerManager.h"
#include "client/common/ClientStatus.h"
#include "client/common/LogManager.h"
#include "client/halltables/ActiveConfig.h"
#include "client/script/DetachRecords.h"
#include "schema/msg/Account.h"
#include "schema/msg/Chat.h"
#include "schema/msg/Players.h"
#include "schema/msg/Roles.h"

namespace hc {

// Keeps the account's state in step with those who watch it: the screens' listeners, the server
// list and the publisher. Listeners hear of a change only while _isInitialized is true, but the
// publisher is told regardless. The clearing of an account is split: Uninitialize() empties the
// collections and silences the listeners, while OnLogout() resets what would leak into the next
// login and then removes the listeners.
MainPlayer::MainPlayer()
    : badgeSystemInfo(std::make_shared<BadgeSystemInfo>(*this))
    , m_scriptTables(std::make_unique<AccountScriptTables>()) {
    Initialize();
}

MainPlayer::~MainPlayer() = default;

void MainPlayer::Initialize() {
    // The constructor has already started the countdown, so a further call must not start it
    // again.
    if (m_countdown.isRunning()) return;
    m_countdown.Start("clothingCountdown", std::chrono::seconds(1), [this] { UpdateEverySecond(); });
}

void MainPlayer::Uninitialize() {
    for (GoodsMap* map :
         {&AllGoodsList, &RoleGoodsList, &SkillGoodsList, &GoalShowGoodsList, &FavoriteGoodsList, &ConsumeGoodsList,
          &EquipmentGoodsList, &TrainingList, &MaterialList, &BadgeGoodsList, &IconFrameGoodsList}) {
        map->Clear();
    }
    {
        // FashionGoodsList is left out of the loop above because the countdown's thread iterates
        // over it, and clearing it without the lock could pull items away in mid-iteration.
        const std::lock_guard guard(m_countdownLock);
        FashionGoodsList.Clear();
    }
    // The bag's tabs hold maps of their own, so they must learn that the lists are now empty.
    OnAllGoodsListChanged();
    ChapterList.Clear();
    RoleList.clear();
    CaptainInfos.clear();
    SquadInfo.clear();
    EquipInfo.clear();
    PractiseInfo.Clear();
    GuideInfo.Clear();
    VipGifts.clear();
    VipExpGoodsBuyInfo.Clear();
    StoreRefreshTimes.clear();
    m_scriptTables->firstBoxWin = {};
    _isInitialized = false;
}

void MainPlayer::OnLogout() {
    Debug::Log("MainPlayer Logout");
    // At level 30, this leaves prev_level at 30 and _level at 1, and TellLevel() then reports 1.
    prev_level = std::exchange(_level, 1);  // not set_Level(), which would also change the server list
    TellLevel();
    DetachRecords();
    ForgetChat();
    ForgetLeftovers();
    // Listeners go last, so that the resets above can still reach them if the account is still
    // marked as initialized. This line drops the screens' named subscriptions, and the next one
    // also removes listeners that were added to the event directly.
    cachedOnDataChanged.clear();
    onDataChanged.Clear();
}

void MainPlayer::ForgetChat() {
    WorldChatList.clear();
    ChatWordsNum.clear();
    FriendChatMessage = TeamChatMessage = RoomChatMessage = LeagueChatMessage = CorpsChatMessage = nullptr;
    for (Event<>* channel : {&onNewChatMessage, &onFriendChatMessage, &OnTeamChatMessage, &OnRoomChatMessage,
                             &OnLeagueChatMessage, &OnCorpsChatMessage}) {
        channel->Clear();
    }
}

// Resets the members that would otherwise keep values of this account after the next login. SetBaseInfo() only adds to
// some of them, replaces others only if the platform sends them, and never changes the rest.
void MainPlayer::ForgetLeftovers() {
    PractiseFirstInfo.Clear();
    PractrisePveInfo.Clear();
    playerLevelAwardInfo.Clear();
    MailList = nullptr;

    SaleInfo = ActiveSaleInfo = ConvertGoldSaleInfo = ConvertSilverSaleInfo = TrainSaleInfo = CorpsSaleInfo = nullptr;
    CorpsLimit = nullptr;
    rechargeList = nullptr;
    loginPushPopList.clear();
    ActiveConfig::Instance().Clear();
    _shareActivityID = _shareActivityStatus = 0;
    HpRestoreTime = 0;
    LoginSetCoupons = false;
    // This flag, InitMap and LinkExerciseLeft go back to true, their initial value in the header,
    // and not to false like the other flags here.
    signFlag = true;
    // The privileges go through their setters, so that the publisher hears of the reset. If they
    // are 0 already, nothing is sent.
    set_LoginPrivilege(0);
    set_PlatformVipPrivilege(0);

    QualifyingInfo = nullptr;
    QualifyingNewerInfo = nullptr;
    QualifyingNewerScreamInfo = nullptr;
    NewSeasonStatsInfo = nullptr;
    m_lastSeasonAnswer = {};
    isPreRMT = QualifyingScreamScore = 0;
    inPvpJoining = IsLastShootGame = false;
    BullFightNpc.clear();
    RankDataReqTimesDic.Clear();

    addedRoleIdList.clear();
    curHallRoleId = 0;
    MapIDInfo.clear();
    NewMapIDList.clear();
    InitMap = true;
    badgeSystemInfo->currentUseBookId = 1;
    NewRoleManager::Destroy();

    LinkRoleId = LinkExerciseId = LinkTab = 0;
    LinkUiName.clear();
    LinkExerciseLeft = true;
    LinkEnable = false;
    BuyItemId = BuyItemNum = BuyItemCost = 0;
}

void MainPlayer::AddDataChangedDelegate(DataChangedDelegate func, const std::string& uiName) {
    // Each listener gets its own CatchAndLog(), so its exception is logged here and doesn't reach
    // the event that calls it. Assigning to the map entry releases the screen's previous
    // subscription.
    cachedOnDataChanged[uiName] =
        onDataChanged.Add([func = std::move(func)](DataType what) { CatchAndLog([&] { func(what); }); });
}

void MainPlayer::RemoveDataChangedDelegate(const std::string& uiName) {
    // Erasing the subscription is what ends the listening. The name is also unknown if a logout
    // has emptied the map in the meantime.
    if (cachedOnDataChanged.erase(uiName) == 0) Debug::LogWarningFormat("Remove delegate faile with name {0}", uiName);
}

void MainPlayer::set_AccountID(std::string id) {
    Debug::LogFormat("Set my accountID:{0}", id);
    _accountID = std::move(id);
    // Reads the member, because `id` has been moved from.
    ClientStatus::Instance().accountId.set(_accountID);
}

void MainPlayer::set_Name(std::string name) {
    _name = std::move(name);
    ServerManager::Instance().UpdateRoleLevelState();
    if (_isInitialized) Announce(onDataChanged, DataType::NAME);
}

void MainPlayer::set_Level(uint32_t level) {
    // Going from 9 to 10 sets prev_level to 9. Setting 10 once more makes prev_level 10 too, so
    // the two then show no rise.
    prev_level = std::exchange(_level, level);
    ServerManager::Instance().UpdateRoleLevelState();
    TellLevel();
}

void MainPlayer::TellLevel() {
    if (_isInitialized) Announce(onDataChanged, DataType::LEVEL);
    ToPublisher([this](IPublisher& services) { services.SetLevel(_level); });
}

void MainPlayer::set_LoginPrivilege(uint32_t privilege) {
    if (privilege == loginPrivilege) return;
    // The publisher is told before the value is stored, so during this call LoginPrivilege() still
    // returns the old one.
    ToPublisher([&](IPublisher& services) { services.SetLoginPrivilege(privilege); });
    Change(loginPrivilege, privilege, DataType::DOVRA_VIP);
}

void MainPlayer::set_PlatformVipPrivilege(uint32_t privilege) {
    if (privilege == platformVipPrivilege) return;
    ToPublisher([&](IPublisher& services) { services.SetVipPrivilege(privilege); });
    // Both privileges are announced as DOVRA_VIP, so a listener can't tell from the type which of
    // them has changed.
    Change(platformVipPrivilege, privilege, DataType::DOVRA_VIP);
}

void MainPlayer::set_Hp(uint32_t value) {
    // There is no check for an equal value: after 50 to 45, prev_hp is 50, but a second call with
    // 45 makes it 45, and still notifies everyone.
    prev_hp = _hp;
    Change(_hp, value, DataType::HP);
    ToPublisher([](IPublisher& services) { services.SetHpPush(); });
}

void MainPlayer::set_MasterID(uint32_t id) {
    IMLog::LogManager::LogWarningFormat("服务器返回主控球员ID:{0}", id);
    _masterID = id;
}

void MainPlayer::set_VipInfo(SharedRecord<msg::VipInfo> info) {
    if (info) Change(_vipInfo, std::move(info), DataType::VIP);
}

int32_t MainPlayer::GetSkillNewState(uint32_t skillId) const {
    return CustomPlayerPrefs::GetInt(_accountID, Format("NewState_{0}", skillId));
}

void MainPlayer::SetSkillNewState(uint32_t skillId, int32_t state) {
    // The key must match the one in GetSkillNewState(): skill 12 uses "NewState_12" in both. The
    // account id is passed along, so it has to be set before either function is called.
    CustomPlayerPrefs::SetInt(_accountID, Format("NewState_{0}", skillId), state);
}

}  // namespace hc
