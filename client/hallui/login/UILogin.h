// The first screen. It takes a player from no account to a line to the platform:
//
//     account (LoginManager) -> server list -> server state and notice -> login server -> platform (the session)
//
// One who has played before goes the whole way by himself. Otherwise the screen shows one of two groups: the ways of
// logging in, or the chosen server with the start button. The two reads from the web are in UILoginReads.cpp.
#pragma once

#include <string>
#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace zarn::proto::msg {
enum class ErrorID : int32_t;
}

namespace hc {

class UIServerList;
struct AreaInfo;

class UILogin : public Component {
public:
    static inline Ref<UILogin> Instance;

    std::string bgTexName;  // below "Texture/bg/"

    // --- what the server state said last
    bool IsAutoShow = false;
    bool m_ServerIsOpen = true;
    std::string ServerCloseTips;
    std::string AnnounceNotice;
    std::string versionNoticeTitle, versionNoticeInfo;  // only scripts read them

    // True: the server and the start button. False: the ways of logging in.
    void SetLoginState(bool bLogin);
    void HideLoginState();
    // Shows the area, remembers it, and aims the next login at it.
    void UpdateServerInfo(const AreaInfo* area);

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnLateUpdate(const StageTime& time) override;
    void OnDestroyed() override;

private:
    // Why the server state is read.
    enum class Purpose { Login, Notice, Refresh };

    void LayOutLoginButtons();
    void WireButtons();
    void ListenToLogin();
    void ListenToServers();

    // --- the way in
    void Read(Routine read);
    static void ShowSpinner(float delay, float timeout);
    void OnLoginSuccess(const std::string& info);
    void OnLoginFailed();
    Routine GetServerListInfo(bool needToLogin);
    bool TakeServerList(const std::string& document);
    void OfferToReadListAgain(std::string_view key);
    void OnStartGameClick();
    Routine GetServerState(Purpose purpose);
    Routine ReadNotice(std::string address);
    void OnServerState(Purpose purpose);
    void Connect();
    void OnLoginServerConnected();
    void OnLoginRefused(zarn::proto::msg::ErrorID result);

    // --- beside it
    void OnLogoutClick();
    void OnAnnounceClick();
    bool ShowNotice();
    void OnChooseServer();
    void ShowAccount();

    Ref<SceneObject> fbRoot;
    Ref<SceneObject> midRoot;
    Ref<UIServerList> uiServer;
    bool IsNeedRestServerList = false;
    bool IsFristGet = true;  // the notice may still open by itself
    bool m_hasStarted = false;
    RoutineHandle m_read;  // one at a time
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
