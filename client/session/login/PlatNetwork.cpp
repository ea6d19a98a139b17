/*
 * Keeps the session granted by the login server, and uses it to enter first the platform and then
 * the game. EnterPlatReq() sends the session, and EnterPlatRespHandle() passes the answer on as
 * refused or granted. A granted entry is stored, and the configuration tables are queued for
 * reading; OnTablesRead() then leads to EnterGame(), which fills MainPlayer and chooses the scene.
 * From the grant until the account is filled, m_isAccountPending marks the stored response as
 * newer than the account.
 */
#include "client/session/login/PlatNetwork.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "client/account/LoginPushPopConfig.h"
#include "client/account/MainPlayer.h"
#include "client/account/ServerManager.h"
#include "client/common/GlobalConst.h"
#include "client/common/Scheduler.h"
#include "client/common/Texts.h"
#include "client/net/Links.h"
#include "client/platform/LoginManager.h"
#include "client/platform/PushConfig.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/LuaTool.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/session/Prompts.h"
#include "client/session/handlers/PlatMsgHandler.h"
#include "client/session/login/LimitLogin.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/LoadingScreen.h"
#include "client/ui/SceneManager.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIWait.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/CoreConst.h"
#include "schema/msg/Login.h"
#include "schema/msg/Operations.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/Scenes.h"

namespace hc {

namespace {

using CommonFunction::GetConstString;
using msg::ErrorID;
using SDKManager::LoginManager;

// The bits of an account's number that hold the server area.
constexpr uint64_t kAreaMask = 0x1FFFF;
// The mask has 17 bits, so the area occupies bits 39 to 55, above the number from the login
// server.
constexpr int kAreaShift = 39;

// Returns the time-out of an entry in seconds, which is 0 if the table has none.
float EntryTimeout() {
    constexpr float kMostPatience = 30;  // a table may have any number, but every wait must end
    return std::min(ConfigManager::GetConfig<CommonConfig>()->GetFloat("gConnTimeout"), kMostPatience);
}

void StopSpinner() {
    if (UIWait* const wait = UIWait::Current()) wait->StopWait();
}

void TellOfFrozenAccount(const msg::EnterPlatResp& resp) {
    const LuaTable ban = LuaTool::CreateLuaTable();
    ban.Set("startTime", resp.silent_start);
    ban.Set("duration", resp.silent_time);
    // The reason is a fixed text of the client; only the times come from the response.
    ban.Set("reason", GetConstString("ACCOUNT_FROZEN"));
    CallScript("OpsqManager.AccountFrozen", ban);
}

uint64_t ChosenArea() {
    const auto& area = ServerManager::Instance().CurrentChooseArea;
    // 0 stands for no chosen area. A session saved in that state stays valid only while none is
    // chosen.
    return area ? area->AreaID : 0;
}

}  // namespace

struct PlatNetwork::Session {
    msg::VerifyCDKeyResp answer;
    std::string openID;                    // the open id for which the session is valid
    uint64_t area = 0;                     // the server area for which the session is valid
    std::optional<Clock::Duration> end{};  // when the session expires; nullopt until its countdown starts
};

// The constructor and destructor are defined here because Session is complete only in this place,
// and a smart pointer such as std::unique_ptr needs the complete type to delete it.
PlatNetwork::PlatNetwork() = default;
PlatNetwork::~PlatNetwork() = default;

// ---- the session

void PlatNetwork::SaveCDKeyRespResult(const msg::VerifyCDKeyResp& resp) {
    // Replaces any earlier session. The open id and the area are recorded so that isValidSession()
    // notices when the player switches either of them.
    m_session = std::make_unique<Session>(
        Session{.answer = resp, .openID = LoginManager::Instance().open_id, .area = ChosenArea()});
    CoreConst::IsAppraisalServer = resp.review_state == 1;
}

void PlatNetwork::RegisterSessionLoseEfficy() {
    // The server sends a duration in seconds, so the end counts from this call: 600 means ten
    // minutes from now.
    if (m_session) m_session->end = Clock::Now() + std::chrono::seconds(m_session->answer.session_expire);
}

void PlatNetwork::ClearSession() {
    m_session.reset();
    // No account will be filled from the stored response now, so respInfo() may update it from the
    // account again.
    m_isAccountPending = false;
    NetworkManager* const network = NetworkManager::Current();
    if (network && network->m_platConn()) network->ClosePlatConn();
}

bool PlatNetwork::isValidSession() const {
    if (!m_session || m_session->openID != LoginManager::Instance().open_id || m_session->area != ChosenArea()) {
        return false;
    }
    // A duration of 0 makes the session invalid from the start. Before the countdown has begun,
    // any other duration counts as valid.
    return m_session->answer.session_expire != 0 && (!m_session->end || Clock::Now() < *m_session->end);
}

uint32_t PlatNetwork::getSecretKey() const {
    return m_session ? m_session->answer.secret_key : 0;
}

std::string PlatNetwork::getAccountID() const {
    return m_session ? m_session->answer.account_id : std::string();
}

std::string PlatNetwork::getAccID() const {
    // Puts the area above the account's own number. Account 5 in area 2 gives 2 * 2^39 + 5 =
    // 1099511627781. The area is masked first, so larger numbers can't reach beyond their 17 bits.
    return std::to_string(converToUlong(getAccountID()) | (ChosenArea() & kAreaMask) << kAreaShift);
}

uint32_t PlatNetwork::getServerID() const {
    return m_session ? m_session->answer.plat_id : 0;
}

uint64_t PlatNetwork::converToUlong(std::string_view text) {
    return ParseOr<uint64_t>(text);
}

// ---- entering the platform

void PlatNetwork::SavePlatServerInfo(std::string address, uint32_t port) {
    // Kept apart from the session, so ClearSession() doesn't erase the address for reconnecting.
    reconnectPlatId = std::move(address);
    reconnectPort = port;
}

void PlatNetwork::ConnectToPS() {
    if (!m_session) return;
    const msg::VerifyCDKeyResp& answer = m_session->answer;
    NetworkManager::Current()->ConnectToPS(answer.plat_ip, answer.plat_port);
    Debug::LogFormat("--- Connet to PlatServer: {0} -- {1}", answer.plat_ip, answer.plat_port);
}

void PlatNetwork::EnterPlatReq() {
    Debug::Log("---------------------EnterPlatReq");
    if (!m_session) return;
    const msg::VerifyCDKeyResp& answer = m_session->answer;
    const std::string account = getAccID();
    // A provisional number, worked out by the client. EnterGame() replaces it with the id from the
    // platform's response.
    MainPlayer::Instance().set_AccountID(account);
    LoginManager::Instance().loginPlatSvrId = answer.plat_id;
    // Told before the request goes out, so that this always precedes the answer.
    NetworkManager::Current()->m_platMsgHandler().OnEntryAsked();
    Links::Instance().SendToPlatform(
        msg::MsgID::EnterPlatID,
        msg::EnterPlat{.player_id = account, .session = answer.session, .ip_addr = answer.plat_ip});
    // On the login screen, the player waits behind the spinner. The table's time-out may lengthen this wait, but not
    // shorten it. If the gateway has refused the handshake, the wait isn't lengthened, because the platform then rarely
    // answers.
    const NetworkConn* const conn = NetworkManager::Current()->m_platConn();
    const bool isRefused = conn && conn->handshakeResult != 0;
    if (UIWait* const wait = UIWait::Current()) wait->Renew(isRefused ? 0 : EntryTimeout());
    // These three restart the measurement of IsEnterPlatTimeout(), which would otherwise judge
    // this request by the previous one.
    plat_entered = false;
    enter_plat_requested = true;
    m_enterPlatReqTime = Clock::Now();
}

bool PlatNetwork::IsEnterPlatTimeout() const {
    if (plat_entered || !enter_plat_requested) return false;
    // The time-out is capped, so a table value of 45 still ends the wait after 30 seconds.
    return secondsWaited() > EntryTimeout();
}

double PlatNetwork::secondsWaited() const {
    return std::chrono::duration<double>(Clock::Now() - m_enterPlatReqTime).count();
}

void PlatNetwork::EnterPlatRespHandle(const PackPtr& pack) {
    Debug::Log("---------------------EnterPlatRespHandle");
    auto resp = pack->Deserialize<msg::EnterPlatResp>();
    // Raised for a refusal as well as for a grant, before either is handled.
    onEnterPlatHandlerInUiLogin();
    // Means that an answer has arrived, whatever it says. A refused request therefore no longer
    // times out.
    plat_entered = true;
    const auto result = static_cast<ErrorID>(resp.result);
    LimitLogin::Instance().OnLoginFail(result);
    Debug::LogFormat("result:{0}", result);
    // Only a granted entry takes over the response. The result was read before, because the
    // response is empty after the move.
    result == ErrorID::SUCCESS ? OnEntryGranted(std::move(resp)) : OnEntryRefused(resp);
}

void PlatNetwork::OnEntryRefused(const msg::EnterPlatResp& resp) {
    StopSpinner();
    const auto result = static_cast<ErrorID>(resp.result);
    Debug::LogFormat("Error -- EnterPlatResp returns error: {0}", result);
    NetworkManager& network = *NetworkManager::Current();
    // If the line isn't closed, it deals with the refusal itself. The connection must then be left
    // to it, so this returns before ClosePlatConn().
    if (network.line().state() != LineState::closed) return network.line().OnRefused(result);

    // The player is still on the login screen, and can simply try again. He keeps his session, except in the default
    // case below, where ToLogin() clears it.
    network.ClosePlatConn();
    const std::string words = DisconnectReason::Of(result).words;
    switch (result) {
        case ErrorID::ACCOUNT_FROZEN:
            return TellOfFrozenAccount(resp);
        case ErrorID::LOGIN_SERVER_BUSY:
        case ErrorID::ACCOUNT_ALREADY_LOGIN:
        case ErrorID::REGISTER_MAX:
            CommonFunction::ShowTip(words);
            return;
        default:
            CommonFunction::ShowPopupMsg(words, nullptr, Prompts::ToLogin());
    }
}

void PlatNetwork::OnEntryGranted(msg::EnterPlatResp resp) {
    LimitLogin::Instance().OnLoginSuccess();
    // The code below, respInfo() and EnterGame() use `info` without a check, so a response that
    // lacks it gets an empty one.
    if (!resp.info) resp.info.emplace();
    m_respInfo = std::make_shared<msg::EnterPlatResp>(std::move(resp));
    Client::Current()->set_pause(false);
    NetworkManager::Current()->line().OnEntered();

    ConfigManager& tables = ConfigManager::Instance();
    using enum EnumConfigGroup;
    // Must be queued before IsParsing() is asked below, which decides whether a loading screen is
    // needed.
    for (const EnumConfigGroup group : {Common, Hall, Match, Tavik}) tables.QueueParseGroupAsync(group);

    // Set before anything can ask for respInfo(), which would otherwise overwrite the new response
    // with the activities of the old account.
    m_isAccountPending = true;
    MainPlayer& account = MainPlayer::Instance();
    // Gives the account its first data now, because the tables may still be read for a while.
    // EnterGame() passes in the same info again through SetBaseInfo().
    account.SetPreBaseInfo(*m_respInfo->info);
    account.SilentStart = m_respInfo->silent_start;
    account.SilentTime = m_respInfo->silent_time;
    if (auto* const pictures = tables.TryGetConfig<LoginPushPopConfig>()) pictures->RegisterRecPushPopConfig();
    StopSpinner();

    if (tables.IsParsing()) {
        const SceneObject* const layer = UIManager::Current()->ShowUI(UILayers::LoginLoading);
        if (LoadingScreen* const screen = layer ? layer->GetComponent<LoadingScreen>() : nullptr) {
            // The screen calls back later, so OnTablesRead() may run only after this method has
            // returned.
            screen->RegisterOnLoadEnded([this] { OnTablesRead(); });
        }
    } else {
        // There is no loading screen, because all tables have been read. So this does what the loading screen does at
        // its end.
        Scheduler::Instance().StartRoutine(ConfigManager::GetConfig<PushConfig>()->SetConfigForPhoneSys());
        OnTablesRead();
        ResourceLoadManager::Instance().UnLoadResource(ResourceTag::etConfigRes, false, false);
    }
    // This and the two events don't wait for the tables. If a loading screen is shown, they may
    // run before EnterGame() has filled the account.
    if (NetworkConn* const conn = NetworkManager::Current()->m_platConn()) conn->FlushResent();
    onLoginPlatSrvSuccess();
    onReconnected();
}

// ---- entering the game

// Copies the account's activities into the stored response first, because they have changed since it arrived.
SharedRecord<msg::EnterPlatResp> PlatNetwork::respInfo() const {
    const MainPlayer& account = MainPlayer::Instance();
    // While the account is pending, the response is returned as it arrived.
    if (m_respInfo && !m_isAccountPending) {
        msg::PlayerInfo& info = *m_respInfo->info;
        // Activities are updated only if the response had some, whereas the record for recharges
        // is created when needed.
        if (info.op_activity) info.op_activity->info = account.activeList;
        if (account.rechargeList) {
            if (!info.recharge_ret_info) info.recharge_ret_info.emplace();
            info.recharge_ret_info->ret_goods = *account.rechargeList;
        }
    }
    return m_respInfo;
}

void PlatNetwork::OnTablesRead() {
    // Remembered in a member, because GoWhereThePlayerBelongs() uses it up. Calling EnterGame()
    // again then doesn't start the first match a second time.
    m_isFirstMatchDue = m_respInfo->create_step == 1;
    onEnteringGame();
    EnterGame();
}

void PlatNetwork::EnterGame() {
    // Besides checking for a response, the call refreshes its activities. If the account was
    // already filled, SetBaseInfo() below thus gets the current lists and not those from the time
    // of entry.
    if (!respInfo()) return Debug::LogError("Enter game failed with empty info");
    Client& client = *Client::Current();
    // During a match the state stays as it is, so entering again doesn't pull the client into the
    // hall.
    if (!ClientStatus::Instance().isInMatch()) client.set_curClientState(ClientState::hall);

    Debug::Log("EnterGame server Set BaseInfo");
    const msg::EnterPlatResp& entry = *m_respInfo;
    MainPlayer& account = MainPlayer::Instance();
    account.set_AccountID(entry.player_id);
    account.CreateStep = entry.create_step;
    account.SetBaseInfo(*entry.info);
    account.set_Icon(entry.info->icon);
    // Cleared only after the account has taken over the response. From here on the account is the
    // newer of the two, and respInfo() copies from it.
    m_isAccountPending = false;
    NetworkManager::Current()->m_platMsgHandler().OnAccountFilled();
    Debug::LogFormat("EnterGame, create_step:{0}", entry.create_step);
    Debug::LogFormat("EnterGame, loadedLevel:{0}", Scenes::Instance().active());

    // If choosing the scene fails, that is logged, and the steps below still put the client into
    // the state InGame.
    CatchAndLog([this] { GoWhereThePlayerBelongs(); });
    const uint32_t lastStep = ConfigManager::GetConfig<CommonConfig>()->GetUInt("gMaxCreateStep");
    account.AddCreateNewRoleLog(entry.create_step >= lastStep);
    NetworkManager::Current()->CurrentGameState = NetworkGameState::InGame;
    CommonFunction::EnterGame();
}

void PlatNetwork::GoWhereThePlayerBelongs() {
    Client& client = *Client::Current();
    // Cleared even if the method returns early below, so a first match that was due isn't started
    // on a later entry.
    const bool isFirstMatchDue = std::exchange(m_isFirstMatchDue, false);
    // The player stays in his match, even if it is still loading. Client::Reset() would end it.
    if (client.mCurMatch() || client.curClientState() == ClientState::gameLoading) return;

    // In the phase `joining`, a match waits until the player is in the hall. Client::Reset() must not be called then,
    // because it would stop the match's server.
    if (MatchMsgCenter::Instance().phase() != MatchPhase::joining) client.Reset();
    if (isFirstMatchDue) {
        CallScript("jumpToFristMatch");
    } else if (Scenes::Instance().active() == GlobalConst::SCENE_STARTUP) {
        const bool hasMainRole = MainPlayer::Instance().MasterID() != 0;
        // Raised before the change of scene, and only if the player has a main role. Without one
        // (id 0), he goes to the welcome scene.
        if (hasMainRole) onEnteringHall();
        SceneManager::Instance().GoTo(hasMainRole ? GlobalConst::SCENE_HALL : GlobalConst::SCENE_WELCOME);
    }
}

void PlatNetwork::GMCommondExcuReq(const msg::GMCommondExcu& command) {
    Links::Instance().SendToPlatform(msg::MsgID::GMCommondExcuID, command);
}

}  // namespace hc
