// Takes the player from the login into the game. Stores the login server's response as the session, and enters the
// platform with it. While the session is valid, a lost connection can be restored without the login server.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/Clock.h"
#include "base/Event.h"
#include "base/Singleton.h"
#include "client/account/AccountRecords.h"
#include "client/net/IClientSocket.h"
#include "client/script/LuaValue.h"
#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct EnterPlatResp;
struct GMCommondExcu;
struct VerifyCDKeyResp;
}  // namespace zarn::proto::msg

namespace hc {

class PlatNetwork : public Singleton<PlatNetwork> {
public:
    PlatNetwork();
    ~PlatNetwork();

    // ---- the session
    // Stores the session. It is only valid for the current open id and the chosen server area.
    void SaveCDKeyRespResult(const msg::VerifyCDKeyResp& resp);
    // Starts the countdown after which the session expires.
    void RegisterSessionLoseEfficy();
    // Removes the session, and closes the connection to the platform.
    void ClearSession();
    bool isValidSession() const;
    bool VerifyCDKeyIsNull() const { return !m_session; }

    // Values of the session. Without a session, they are 0 or empty, but getAccID() still contains the server area.
    uint32_t getSecretKey() const;
    std::string getAccountID() const;
    std::string getAccID() const;  // account id with the server area in its upper bits
    uint32_t getServerID() const;
    static uint64_t converToUlong(std::string_view text);

    // ---- entering the platform and the game
    void SavePlatServerInfo(std::string address, uint32_t port);
    void ConnectToPS();
    void EnterPlatReq();
    bool IsEnterPlatTimeout() const;
    // Returns how long the client has waited for the response to EnterPlatReq(). RestartTimeout() restarts this time.
    double secondsWaited() const;
    void RestartTimeout() { m_enterPlatReqTime = Clock::Now(); }
    void EnterPlatRespHandle(const PackPtr& pack);
    // Call this also if the platform's gateway has refused the player, and then hung up.
    void OnEntryRefused(const msg::EnterPlatResp& resp);
    void EnterGame();
    // Returns whether the account still has to be filled from the platform's response to EnterPlatReq(). EnterGame()
    // fills it when all tables have been read. Messages about the account must wait until then. Otherwise, the response
    // would overwrite their changes.
    bool isAccountPending() const { return m_isAccountPending || (enter_plat_requested && !plat_entered); }
    // Returns the platform's last response that let the player in, with the activities updated from the account;
    // nullptr before the first. Scripts keep what only they use in this record, such as the data of the player's corps.
    SharedRecord<msg::EnterPlatResp> respInfo() const;

    void GMCommondExcuReq(const msg::GMCommondExcu& command);

    std::string reconnectPlatId;  // the platform's address
    uint32_t reconnectPort = 0;
    bool plat_entered = false;  // whether the platform has answered the last EnterPlatReq(), even with a refusal
    bool enter_plat_requested = false;
    // The body of the scripts' last request for a match. After a reconnection, they may send it again.
    std::optional<std::string> cachedEnterGameReq;
    LuaValue curAreaInfo;  // used by scripts only

    Event<> onEnterPlatHandlerInUiLogin;  // the platform has answered EnterPlatReq(); raised first
    Event<> onEnteringGame;               // the tables have been read; the player enters the game next
    Event<> onEnteringHall;               // the scene is about to change from the login to the hall
    Event<> onLoginPlatSrvSuccess;        // the platform has let the player in
    Event<> onReconnected;                // raised right after onLoginPlatSrvSuccess, even at the first login
    Event<> onDisconnected;

private:
    struct Session;

    void OnEntryGranted(msg::EnterPlatResp resp);
    void OnTablesRead();
    void GoWhereThePlayerBelongs();

    std::unique_ptr<Session> m_session;
    SharedRecord<msg::EnterPlatResp> m_respInfo;
    Clock::Duration m_enterPlatReqTime{};
    bool m_isFirstMatchDue = false;
    bool m_isAccountPending = false;
};

}  // namespace hc
