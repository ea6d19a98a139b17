// The login screen, which follows the version check. It logs the player in and connects him to the platform:
//
//     account (LoginManager) -> server list -> server state and notice -> login server -> platform (the session)
//
// Normally these steps run automatically, with the last account or, at the first start, with a guest's account.
// Otherwise the screen shows one of two groups of widgets: the ways to log in, or the chosen server with the start
// button. UILoginReads.cpp has the requests to the web server.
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

    std::string bgTexName;  // name of the background texture in "Texture/bg/"

    // --- data from the last server state
    bool IsAutoShow = false;
    bool m_ServerIsOpen = true;
    std::string ServerCloseTips;
    std::string AnnounceNotice;
    std::string versionNoticeTitle, versionNoticeInfo;  // always empty; scripts read them

    // If `bLogin` is set, shows the chosen server and the start button; otherwise the ways to log in.
    void SetLoginState(bool bLogin);
    void HideLoginState();
    // Shows the area, remembers it, and makes the next login use its server.
    void UpdateServerInfo(const AreaInfo* area);

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnLateUpdate(const StageTime& time) override;
    void OnDestroyed() override;

private:
    // The reason for reading the server state.
    enum class Purpose { Login, Notice, Refresh };

    void LayOutLoginButtons();
    void WireButtons();
    void ListenToLogin();
    void ListenToServers();

    // --- logging in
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

    // --- other buttons
    void OnLogoutClick();
    void OnAnnounceClick();
    bool ShowNotice();
    void OnChooseServer();
    void ShowAccount();

    Ref<SceneObject> fbRoot;
    Ref<SceneObject> midRoot;
    Ref<UIServerList> uiServer;
    bool IsFristGet = true;  // whether the notice may still open automatically
    bool m_hasStarted = false;
    bool m_isListOld = false;  // a login server was closed or unreachable, so the server list may have changed
    RoutineHandle m_request;   // the running request; a new request cancels it
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
