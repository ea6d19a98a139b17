/*
 * Registers the client, the game manager, the network classes and the loading component under the
 * names that scripts use for them. DescribeSession() is the single entry point, and the two
 * helpers only split its long list. A lambda stands where a script's call differs from the C++
 * one, because it drops an argument, converts one, or goes on to an object behind the registered
 * one. The lambdas capture nothing, so they work on the object that they are given or look up at
 * the time of the call.
 */
#include "client/session/DescribeSession.h"

#include "client/net/NetworkConn.h"
#include "client/session/Client.h"
#include "client/session/GameManager.h"
#include "client/session/NetLoading.h"
#include "client/session/NetworkManager.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/OfflineMatchData.h"
#include "client/ui/UIManager.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/Login.h"
#include "schema/msg/Operations.h"
#include "stage/objects/Describe.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

void DescribeTheClient() {
    // timeScale is registered as a plain field, so a script's new value reaches the World only at
    // the next ApplyTimeScale(), which Update() calls. pause is a property, because its setter
    // also records the pause and pauses or resumes the in-process server.
    ClassInfo::Describe<Client>("Client")
        .ForScripts()
        .HC_MEMBERS(Client, timeScale, bStartGuide, OnRestComplete, mPauseTimestampList, mPauseTimeIntervalList)
        .HC_GETTERS(Client, mUIManager, mPauseTimes)
        // For scripts that check whether there is a match.
        .Property("mCurMatch", [](const Client& client) { return client.mCurMatch(); })
        .HC_PROPERTIES(Client, curClientState, pause)
        .HC_FUNCTIONS(Client, Update, LateUpdate, OnLevelWasLoaded, Exit, Reset, CreateLocalGame, CreatePractiseGame)
        .Function("CreateNewMatch",
                  [](Client& client, const msg::MatchDetailData& data, std::optional<msg::MatchDiffDetailData> diff) {
                      // An empty optional becomes the null pointer that stands for no extra data.
                      // Otherwise, the pointer leads to this lambda's own parameter, so
                      // CreateNewMatch() may use it during the call but must not keep it.
                      return client.CreateNewMatch(data, diff ? &*diff : nullptr);
                  })
        .Function("CreatePractiseMatchData",
                  [](Client& client, msg::MatchType type, msg::LeagueType league, uint32_t id, uint32_t proficiency) {
                      // Only creates the data, while CreatePractiseGame() also starts a match with
                      // it. The result is empty if no data could be created.
                      return client.offline().CreatePractiseMatchData(type, league, id, proficiency);
                  })
        .Function<&OfflineMatchData::CreateMyRole>("CreateMyRole")
        .Function("RandomSceneId", [](Client& client) { return client.offline().RandomSceneId(); })
        .Function("RandomRoleInBase",
                  [](Client& client, uint32_t count) { return client.offline().RandomRoleInBase(count); })
        .Function("IsConnected", [](Client&) { return true; })
        .Function("UpdateAssets", [](Client&) {});

    // A script that writes secretKey changes only the field. setSecretKey() also hands the key to
    // the current NetworkManager.
    ClassInfo::Describe<GameManager>("GameManager")
        .ForScripts()
        .HC_MEMBERS(GameManager, matchType, secretKey)
        .HC_PROPERTIES(GameManager, gameServerId, gameServerIp, gameServerPort)
        .HC_FUNCTIONS(GameManager, Init, setSecretKey, PushEvent, Update);
}

void DescribeTheLines() {
    // Scripts find this enum under the name of the class, although in C++ it is declared outside
    // it.
    ClassInfo::DescribeEnum<NetworkGameState>("NetworkManager.GameState");
    ClassInfo::Describe<NetworkManager>("NetworkManager")
        .ForScripts()
        .HC_MEMBERS(NetworkManager, CurrentGameState, connLogin, connPlat, connGS, m_platConnType, m_gameConnType)
        .HC_MEMBERS(NetworkManager, onServerConnected, onServerConnectFailed, onServerDisconnect)
        .HC_GETTERS(NetworkManager, m_loginConn, m_platConn, m_gameConn)
        .HC_FUNCTIONS(NetworkManager, Update, ConnectToLS, ConnectToPS, ConnectToGS, ConnectToVGS, SetSecretKey)
        .HC_FUNCTIONS(NetworkManager, CloseLoginConn, ClosePlatConn, CloseGameServerConn, Exit, CanReconn,
                      ReconnectToPS)
        .HC_FUNCTIONS(NetworkManager, ReconnectPrompt, DisconnectPrompt, AccreditPrompt, PlayerGoOutEvent)
        // Scripts also use these as handlers of buttons, which pass the clicked object.
        .Function("ReturnToLogin", [](NetworkManager& network, SceneObject*) { network.ReturnToLogin(); })
        .Function("ReturnToRegister", [](NetworkManager& network, SceneObject*) { network.ReturnToRegister(); });

    ClassInfo::Describe<PlatNetwork>("PlatNetwork")
        .ForScripts()
        .HC_MEMBERS(PlatNetwork, reconnectPlatId, reconnectPort, plat_entered, enter_plat_requested, cachedEnterGameReq,
                    curAreaInfo)
        .HC_MEMBERS(PlatNetwork, onEnterPlatHandlerInUiLogin, onLoginPlatSrvSuccess, onReconnected, onDisconnected)
        .HC_GETTERS(PlatNetwork, respInfo)
        .HC_FUNCTIONS(PlatNetwork, SaveCDKeyRespResult, RegisterSessionLoseEfficy, ClearSession, isValidSession)
        .HC_FUNCTIONS(PlatNetwork, VerifyCDKeyIsNull, getSecretKey, getAccountID, getAccID, getServerID, converToUlong)
        .HC_FUNCTIONS(PlatNetwork, SavePlatServerInfo, ConnectToPS, EnterPlatReq, IsEnterPlatTimeout, EnterGame,
                      GMCommondExcuReq);
}

}  // namespace

void DescribeSession() {
    DescribeTheClient();
    DescribeTheLines();
    DescribeComponent<NetLoading>("NetLoading").HC_GETTERS(NetLoading, play).Function("ReconnectToPS", [](NetLoading&) {
        // The NetLoading object plays no part in this call. It goes to the current NetworkManager,
        // so one must exist by then.
        NetworkManager::Current()->ReconnectToPS();
    });
}

}  // namespace hc
