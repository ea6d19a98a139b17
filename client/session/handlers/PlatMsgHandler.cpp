/*
 * Links the ids of the platform's messages to the code that handles them, and holds back messages
 * that change the account until the account is there. The constructor registers two tables, and
 * the ids of the first also form the set that the `keep` hook checks. What the hook holds back
 * waits in m_deferredMessages. OnAccountFilled() then sends it through the same handlers in the
 * order of arrival, and OnLogout() throws it away.
 */
#include "client/session/handlers/PlatMsgHandler.h"

#include <set>
#include <utility>

#include "client/net/Links.h"
#include "client/session/NetworkManager.h"
#include "client/session/handlers/AppointMsgHandle.h"
#include "client/session/handlers/Handlers.h"
#include "client/session/handlers/RoomInvitations.h"
#include "client/session/handlers/TellScreens.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/MatchMsgCenter.h"
#include "schema/msg/AccountValues.h"
#include "schema/msg/Activities.h"
#include "schema/msg/Awards.h"
#include "schema/msg/Career.h"
#include "schema/msg/Chat.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Equipment.h"
#include "schema/msg/Goods.h"
#include "schema/msg/Leagues.h"
#include "schema/msg/Login.h"
#include "schema/msg/Mail.h"
#include "schema/msg/Newcomer.h"
#include "schema/msg/Notices.h"
#include "schema/msg/PlayerShow.h"
#include "schema/msg/Roles.h"
#include "schema/msg/Standings.h"
#include "schema/msg/Stores.h"
#include "schema/msg/Tasks.h"

namespace hc {

namespace {

// Makes a handler from a method of a singleton. Instance() is called for each message and not at
// registration, so building the tables doesn't touch the singletons.
template <class Taker>
MsgHandler::Handle By(void (Taker::*handle)(const PackPtr&)) {
    return [handle](const PackPtr& pack) { (Taker::Instance().*handle)(pack); };
}

template <class Message>
void Decoded(const PackPtr& pack) {
    // The type of the decoded message selects the overload of Take(), so a message without one
    // fails to compile.
    Handlers::Take(pack->Deserialize<Message>());
}

// For responses that only scripts read. Logs a malformed body.
template <class Message>
void OnlyChecked(const PackPtr& pack) {
    pack->Deserialize<Message>();
}

// For a response that needs nothing done here but still has its place in the table.
void Ignored(const PackPtr&) {}

void JoinRecruit(const PackPtr& pack) {
    // The script gets the bytes of the body as they came, so nothing is decoded or checked here.
    TellScreens::Script("GameProcessUtil.JoinRecuit", pack->BodyBuffer.GetByteBuffer());
}

void HandleHandShake(const PackPtr& pack) {
    NetworkManager::Current()->OnHandshake(NetworkConnType::ePlatformServer, pack);
}

}  // namespace

// Some handlers and the `keep` hook capture `this`, so the object must stay at its address as long
// as they can be called.
PlatMsgHandler::PlatMsgHandler() : m_invitations(std::make_unique<RoomInvitations>()) {
    using enum msg::MsgID;
    // Messages that change the account or build on it. Each id in this table may be held back, so
    // a new message belongs here if it must not run before the account is filled, and in the
    // second table if it can't wait.
    const std::pair<msg::MsgID, Handle> ofTheAccount[] = {
        // Currencies, VIP and the season pass
        {UpdatePlayerDataID, Decoded<msg::UpdatePlayerData>},
        {UpdateVipInfoID, Decoded<msg::UpdateVipInfo>},
        {GetPassCardAwardRespID, Decoded<msg::GetPassCardAwardResp>},
        // Goods
        {UpdateGoodsID,
         [this](const PackPtr& pack) { Handlers::Take(pack->Deserialize<msg::UpdateGoods>(), m_isOlder); }},
        {RefreshStoreGoodsRespID, Decoded<msg::RefreshStoreGoodsResp>},
        {BuyStoreGoodsRespID, Decoded<msg::BuyStoreGoodsResp>},
        {BadgeSlotInfoUpdateID, Decoded<msg::BadgeSlotInfoUpdate>},
        {BadgeBookRandomRespID, Decoded<msg::BadgeBookRadomResp>},
        {DecomposeGoodsRespID, OnlyChecked<msg::DecomposeGoodsResp>},
        {FashionOperationRespID, Ignored},
        // Roles
        {CreateStepInRespID, Decoded<msg::CreateStepInResp>},
        {BuyCaptainRespID, Decoded<msg::BuyCaptainResp>},
        {InviteRoleRespID, Decoded<msg::InviteRoleResp>},
        {EnhanceLevelRespID, Decoded<msg::EnhanceLevelResp>},
        {ImproveQualityRespID, Decoded<msg::ImproveQualityResp>},
        {ResetRoleRespID, Decoded<msg::ResetRoleResp>},
        {NotifyFreeRoleTimeoutID, Decoded<msg::NotifyFreeRoleTimeout>},
        {UpdateFightRoleID, Decoded<msg::UpdateFightRole>},
        {UpdateRoleMapAddAttrID, Decoded<msg::UpdateRoleMapAddAttr>},
        {NotifyRoleTaskChangeID, Decoded<msg::NotifyRoleTaskChange>},
        {SwitchCaptainRespID, OnlyChecked<msg::SwitchCaptainResp>},
        // Progress
        {OnNewDayComeID, Decoded<msg::OnNewDayCome>},
        {NewDayComeID, Decoded<msg::NewDayCome>},
        {SweepSectionRespID, Decoded<msg::SweepSectionResp>},
        {RefreshQualifyingNewInfoID, Decoded<msg::QualifyingNewInfo>},
        {RefreshLadderInfoID, Decoded<msg::PvpLadderInfo>},
        {RefreshQualifyingNewerInfoID, Decoded<msg::RefreshQualifyingNewerInfo>},
        {NotifyTaskFinishID, Decoded<msg::NotifyTaskFinish>},
        {FirstBoxWinInfoID, Decoded<msg::FirstBoxWinInfo>},
        {NewComerTrialNotifyID, OnlyChecked<msg::NewComerTrialNotify>},
        // Activities
        {NotifyOperatingActivityID, Decoded<msg::NotifyOperatingActivity>},
        {NotifyOperatingActivityConfigID, Decoded<msg::NotifyOperatingActivityConfig>},
        {NotifyOperatingRechargeRetGoodsID, Decoded<msg::NotifyOperatingRechargeRetGoods>},
        {AddOperatingActivityID, Decoded<msg::AddOperatingActivity>},
        {DelteOperatingActivityID, Decoded<msg::DelteOperatingActivity>},
        {NotifyEntertainmentConfigID, Decoded<msg::NotifyEntertainmentConfig>},
        {NotifyLoginPushPopID, Decoded<msg::NotifyLoginPushPop>},
        {UpdateActivityInfoID, Decoded<msg::UpdateActivityInfo>},
        // Mail and chat
        {MailInfoNotifyID, Decoded<msg::MailInfoNotify>},
        {NewMailNotifyID, Decoded<msg::NewMailNotify>},
        {ChatBroadcastID, Decoded<msg::ChatBroadcast>},
        {ChatLatestInfoRespID, Decoded<msg::ChatLatestInfoResp>},
    };
    // For messages of a match that MatchMsgCenter takes in through AddProcessPack(), instead of a
    // handler for each.
    const Handle queued = By(&MatchMsgCenter::AddProcessPack);
    // Handled at once even while the account is awaited. The answer to entering the platform is
    // among them, and so are the messages of a running match.
    const std::pair<msg::MsgID, Handle> others[] = {
        // The session
        {GatewayHandshakeRespID, HandleHandShake},
        {EnterPlatRespID, By(&PlatNetwork::EnterPlatRespHandle)},
        {LogoutRespID, Decoded<msg::LogoutResp>},
        // Rooms and appointments
        {RoomActionRespID, [this](const PackPtr& pack) { m_invitations->RoomActionHandler(*pack); }},
        {JoinRoomRespID, [this](const PackPtr& pack) { m_invitations->JoinRoomHandler(*pack); }},
        {JoinRecruitRespID, JoinRecruit},
        {AppointmentOperationRespID, By(&AppointMsgHandle::HandlerNotifyAppointment)},
        {NotifyAppointmentOverID, By(&AppointMsgHandle::HandlerNotifyAppointmentOver)},
        // Matches
        {CreateRoomRespID, By(&MatchMsgCenter::HandleCreateRoomResp)},
        {DestroyRoomID, queued},
        {ExitGameRespID, queued},
        {NotifyGameStartID,
         [this, queued](const PackPtr& pack) {
             // The invitations are told first, before the match's own code receives the message.
             // `queued` is captured as a copy, because the local variable ends with the
             // constructor.
             m_invitations->OnMatchAnnounced();
             queued(pack);
         }},
        {NotifyMatchInfoID, queued},
        {NotifySelectFightRoleID, queued},
        {MatchOverID, queued},
        {NotifyEntryPrePareID, queued},
        {PVPLoadProgressBroadcastID, By(&MatchMsgCenter::HandleLoadProgress)},
        {GameBeginRespID, By(&MatchMsgCenter::HandleGameBeginResp)},
        {InstructionBroadcastID, By(&MatchMsgCenter::HandleBroadcast)},
        {NotifyOutSyncID, By(&MatchMsgCenter::HandleOutSync)},
    };
    MsgHandler& platform = Links::Instance().platHandler;
    std::set<msg::MsgID> deferred;
    for (const auto& [id, handle] : ofTheAccount) {
        m_subscriptions.push_back(platform.RegisterHandler(id, handle));
        // Filled from the table itself, so that the registered ids and those that can wait don't
        // drift apart.
        deferred.insert(id);
    }
    for (const auto& [id, handle] : others) m_subscriptions.push_back(platform.RegisterHandler(id, handle));
    // Returns true if it has taken the message for later, and false if the message is to be
    // handled now. The set moves into the hook, since the hook outlives the constructor.
    platform.keep = [this, deferred = std::move(deferred)](const PackPtr& pack) {
        const PlatNetwork& entry = PlatNetwork::Instance();
        // Before the entry, the platform sends an account that already includes this change. After
        // it, the change comes on top of the account. The mark is stored with each message,
        // because by the time it is handled plat_entered may have changed.
        const bool isOlder = !entry.plat_entered;
        const bool isNewDay = pack->MessageID == OnNewDayComeID || pack->MessageID == NewDayComeID;
        // Both must hold: the message concerns the account, and the account is still awaited.
        // After that, everything passes straight through.
        if (!deferred.contains(pack->MessageID) || !entry.isAccountPending()) return false;
        if (isOlder && isNewDay) return false;  // the account that will arrive is already that of the new day
        m_deferredMessages.push_back({pack, isOlder});
        return true;
    };
}

// The hook would otherwise go on using this object after its end.
PlatMsgHandler::~PlatMsgHandler() {
    Links::Instance().platHandler.keep = nullptr;
}

void PlatMsgHandler::OnAccountFilled() {
    // The member is emptied before the first message is handled. Whatever is held back meanwhile
    // goes into the new list and doesn't disturb this loop.
    for (const DeferredMessage& message : std::exchange(m_deferredMessages, {})) {
        // Set for one message at a time, as the list can mix both kinds: some from before the
        // entry, some from after it.
        m_isOlder = message.isOlder;
        Links::Instance().platHandler.HandleMsg(message.pack);
        // Messages that arrive directly must count as new, or goods that the account already holds
        // would not be added.
        m_isOlder = false;
    }
}

void PlatMsgHandler::OnLogout() {
    // These belong to the account that is leaving. If they stayed, OnAccountFilled() would apply
    // them to the next one.
    m_deferredMessages.clear();
    m_invitations->Forget();
}

bool PlatMsgHandler::InvitePoolNotEmpty() const {
    return !m_invitations->empty();
}

}  // namespace hc
