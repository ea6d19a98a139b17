// Carries an account from the login server's answer into the platform, and from there into the game. The answer is
// kept as the session: while that is valid, a lost line is made good with it and without the login server.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/Clock.h"
#include "base/Event.h"
#include "base/Singleton.h"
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
    // It serves only the open id that is signed in now, and the server that is chosen.
    void SaveCDKeyRespResult(const msg::VerifyCDKeyResp& resp);
    // From now on its time runs.
    void RegisterSessionLoseEfficy();
    // Also closes the platform connection.
    void ClearSession();
    bool isValidSession() const;
    bool VerifyCDKeyIsNull() const { return !m_session; }

    // What it says; 0 or empty without one.
    uint32_t getSecretKey() const;
    std::string getAccountID() const;
    std::string getAccID() const;  // the account with its area in the upper bits: what platform and game servers know
    uint32_t getServerID() const;
    static uint64_t converToUlong(std::string_view text);

    // ---- entering
    void SavePlatServerInfo(std::string address, uint32_t port);
    void ConnectToPS();
    void EnterPlatReq();
    bool IsEnterPlatTimeout() const;
    void EnterPlatRespHandle(const PackPtr& pack);
    void EnterGame();
    // From asking for an entry until the account is filled from it, which waits for the tables. What the platform says
    // of the account meanwhile is newer than the entry, whichever comes first.
    bool isAccountDue() const { return m_isAccountDue || (enter_plat_requested && !plat_entered); }
    // The last entry that was granted, with the activities as they are by now; none before the first.
    const msg::EnterPlatResp* respInfo() const;

    void GMCommondExcuReq(const msg::GMCommondExcu& command);

    std::string reconnectPlatId;  // an address
    uint32_t reconnectPort = 0;
    bool plat_entered = false;  // the last request has its answer, whatever that says
    bool enter_plat_requested = false;
    std::string cachedEnterGameReq;  // the body with which the scripts last asked for a match
    LuaValue curAreaInfo;            // the scripts' own

    Event<> onEnterPlatHandlerInUiLogin;  // first thing for every answer to an entry
    Event<> onEnteringGame;               // the tables are read, and the game is entered next
    Event<> onEnteringHall;               // from the login screen, just before the scene changes
    Event<> onLoginPlatSrvSuccess;        // after every entry that was granted,
    Event<> onReconnected;                // and last this
    Event<> onDisconnected;

private:
    struct Session;

    void OnEntryRefused(const msg::EnterPlatResp& resp);
    void OnEntryGranted(msg::EnterPlatResp resp);
    void OnTablesRead();
    void GoWhereThePlayerBelongs();

    std::unique_ptr<Session> m_session;
    std::unique_ptr<msg::EnterPlatResp> m_respInfo;
    Clock::Duration m_enterPlatReqTime{};
    bool m_isWelcome = false;
    bool m_isAccountDue = false;
};

}  // namespace hc
