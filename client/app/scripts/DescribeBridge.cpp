/*
 * Registers native functions with ClassInfo under the script names LuaHelper, LuaUIManager and
 * InterfaceForLua. DescribeBridge runs once through the groups below, and each group adds to a
 * class or namespace by name, so several groups can extend LuaHelper. The registered lambdas look
 * up their singletons only when a script calls them, so registration itself needs no screen, login
 * or match. Absent objects are handled in three ways: some wrappers return nil or an empty value,
 * some do nothing, and those that go through Screens() throw a MissingError.
 */
#include "base/ClassInfo.h"
#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/app/EngineFramework.h"
#include "client/app/GameSystem.h"
#include "client/app/scripts/DescribeForScripts.h"
#include "client/app/scripts/LuaHelper.h"
#include "client/common/ClientStatus.h"
#include "client/common/GameSystemSateManager.h"
#include "client/common/Hierarchy.h"
#include "client/hallui/login/UILogin.h"
#include "client/script/InterfaceForLua.h"
#include "client/session/handlers/AppointMsgHandle.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/ids/MsgID.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/Camera.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Depths.h"

namespace hc {

namespace {

using Text = std::string_view;

// DescribeQueries opens the same namespace, so a name used here must not be used there as well.
auto Helper() {
    return ClassInfo::DescribeNamespace("LuaHelper");
}

// --- messages

// Returns the ids of the messages for which each screen has a handler.
std::optional<std::map<std::string, std::vector<msg::MsgID>>> RegisteredMessages(NetworkConnType type) {
    // GetMsgHandlers knows only the platform and the game server. For any other type it logs an
    // error and returns null, which reaches the script as nil rather than as an empty table.
    const LuaHelper::MsgHandlers* const handlers = LuaHelper::GetMsgHandlers(type);
    if (!handlers) return std::nullopt;
    std::map<std::string, std::vector<msg::MsgID>> ids;
    for (const auto& [screen, registered] : *handlers) {
        // `ids[screen]` is evaluated only for an existing message, so a screen whose handlers were
        // all unregistered is left out, although its empty entry stays in the native map. An id is
        // listed once, even if the screen registered two handlers for it.
        for (const auto& [id, handler] : registered) ids[screen].push_back(id);
    }
    return ids;
}

// GetMsgHandlers is registered through RegisteredMessages, so that scripts get plain ids and not
// the native registrations, whose removal would end them.
void DescribeMessages() {
    Helper()
        .HC_FUNCTIONS(LuaHelper, RegisterPlatMsgHandler, RegisterGameMsgHandler, UnRegisterPlatMsgHandler,
                      UnRegisterGameMsgHandler, RegisterMsgHandler, UnRegisterMsgHandler, SendPlatMsgFromLua,
                      SendGameMsgFromLua, GetProtoText, GetProtoResource, RemoveSyntaxIdentifier, ReleaseBundle)
        .Function<&RegisteredMessages>("GetMsgHandlers");
}

// --- callbacks. A script function can be passed as any callback, so most wrappers only check that it isn't nil.

LuaFunction Checked(const LuaFunction& function, Text complaint) {
    // A nil function is only reported, not stopped: it is still returned, and the caller has to
    // cope with it.
    if (!function) Debug::LogError(complaint);
    return function;
}

// Turns a script function into a native callback with fixed argument types. For nil it returns an
// empty std::function, so that native code can test for a listener instead of calling one that
// does nothing. The lambda holds its own copy of the LuaFunction, because the callback can outlive
// this call.
template <class... Args>
std::function<void(Args...)> Listener(const LuaFunction& function, Text complaint) {
    if (!Checked(function, complaint)) return {};
    return [function](Args... arguments) { function.TryCall(arguments...); };
}

// The logged length counts bytes, so a text with characters beyond ASCII shows a larger number
// than it has characters.
void OnJsonCallFunc(Text text, const LuaFunction& function) {
    Debug::LogWarningFormat("OnJsonCallback data:>>{0} lenght:>>{1}", text, text.size());
    function.TryCall(text);
}

// The log gets the word "bytes" and the length in place of the body, which is binary and would not
// be readable there.
void OnCallLuaFunc(const LuaStringBuffer& body, const LuaFunction& function) {
    Debug::LogWarningFormat("OnCallLuaFunc buffer:>>{0} lenght:>>{1}", "bytes", body.Length);
    function.Call(body);
}

// The client's own types of callbacks. Scripts may wrap a function in its type, as in `UICloseOnClick.OnClosed(f)`,
// before they pass it to native code.
void DescribeCallbackTypes() {
    // An owner may occur more than once, such as MainPlayer with two types. Each pair opens the
    // owner again and adds one function to it.
    constexpr std::pair<const char*, const char*> kTypes[] = {
        {"Loader.CAsyncLoadRequest", "HandleOnAsyncResLoad"},
        {"AnimationResp", "RespDel"},
        {"MainPlayer", "DataChangedDelegate"},
        {"MainPlayer", "OnNewDayComeNotify"},
        {"NetworkManager", "OnServerConnected"},
        {"NetworkManager", "OnServerConnectFailed"},
        {"NetworkManager", "OnServerConnectTimeOutFailed"},
        {"NetworkManager", "OnServerDisconnect"},
        {"PlatNetwork", "OnEnterPlatHandlerInUiLogin"},
        {"PlatNetwork", "OnLoginPlatSrvSuccess"},
        {"SDKManager.PaymentManager", "PayCallBack"},
        {"UICloseOnClick", "OnClosed"},
    };
    // Most of these owners are classes, which the lower modules have already registered.
    for (const auto& [owner, type] : kTypes) {
        // The wrapper hands back the function it was given, so `UICloseOnClick.OnClosed(f)` is the
        // same as `f`. Unlike the wrappers in DescribeCallbacks, it doesn't report nil.
        ClassInfo::DescribeNamespace(owner).Function(type, [](const LuaFunction& function) { return function; });
    }
}

// The first five wrappers return the script function itself. VoidDelegate and BoolDelegate go
// through Listener instead, which fixes the arguments: an object, or an object and a bool.
void DescribeCallbacks() {
    using F = const LuaFunction&;
    Helper()
        .Function("Action", [](F f) { return Checked(f, "LuaHelper.Action got null func!"); })
        .Function("Callback", [](F f) { return Checked(f, "LuaHelper.Callback got a null func!"); })
        .Function("dwCallback", [](F f) { return Checked(f, "LuaHelper.Callback got a null func!"); })
        .Function("VectorDelegate", [](F f) { return Checked(f, "LuaHelper.VectorDelegate got null func!"); })
        .Function("BetterListCB", [](F f) { return Checked(f, "LuaHelper.BetterListCB got null func!"); })
        .Function("VoidDelegate",
                  [](F f) { return Listener<SceneObject*>(f, "LuaHelper.VoidDelegate got null func!"); })
        .Function("BoolDelegate",
                  [](F f) { return Listener<SceneObject*, bool>(f, "LuaHelper.BoolDelegate got null func!"); })
        .Function<&OnJsonCallFunc>("OnJsonCallFunc")
        .Function<&OnCallLuaFunc>("OnCallLuaFunc");
}

// --- scene objects

// Returns the script table of a registered class, or nil.
LuaValue GetType(std::optional<Text> className) {
    // Only names that ClassInfo knows get past this check, so scripts can't use GetType to read
    // arbitrary globals, and the walk below doesn't index a nil for an unknown name.
    if (!className || !ClassInfo::Find(*className)) return {};
    LuaValue table = LuaValue::Global("_G");
    // Nested names are followed one table at a time: "Loader.CAsyncLoadRequest" becomes
    // _G["Loader"]["CAsyncLoadRequest"].
    for (const Text part : Split(*className, '.')) table = table[part];
    return table;
}

// Scripts can tell two cases apart: nil means that there is no object or no such class, while an
// empty list means that the search found nothing.
std::optional<std::vector<Component*>> GetComponentsInChildren(const SceneObject* object, Text className) {
    if (!object || !ClassInfo::Find(className)) return std::nullopt;
    return GameUtils::ComponentsBelow(*object, className, false);
}

// Builds the whole list and takes its first element, so it costs as much as
// GetComponentsInChildren and follows the same order. Nil covers a missing object, an unknown
// class and an empty result alike.
Component* GetComponentInChildren(const SceneObject* object, Text className) {
    const auto all = GetComponentsInChildren(object, className);
    return all && !all->empty() ? all->front() : nullptr;
}

// Goes one level down only: grandchildren aren't included. The pointers refer to members of the
// children, so they are valid only as long as those objects exist.
std::vector<Transform*> GetAllChild(const SceneObject& object) {
    std::vector<Transform*> transforms;
    for (SceneObject* child : object.children()) transforms.push_back(&child->transform);
    return transforms;
}

void DescribeObjectLookUps() {
    Helper()
        .Function<&GetType>("GetType")
        .Function("GetComponent", [](SceneObject* object,
                                     Text className) { return object ? object->GetComponent(className) : nullptr; })
        .Function<&GetComponentInChildren>("GetComponentInChildren")
        .Function<&GetComponentsInChildren>("GetComponentsInChildren")
        .Function<&GetAllChild>("GetAllChild");
}

// --- the application

void TriggerObjectTranslatorClear() {
    // The Ref is held in a local variable during the call. Without a frame the request is dropped.
    if (const Ref<EngineFramework> frame = GameSystem::Instance().mEngineFramework)
        frame->TriggerObjectTranslatorClear();
}

void AppointMatchOverTips() {
    auto& waiting = AppointMsgHandle::Instance().overMatchMsgQueue;
    if (waiting.empty()) return;
    // The users must be moved out before pop_front, which destroys the queue's element. The entry
    // is also gone before the tips are shown, so each call handles exactly one finished match, the
    // oldest.
    const std::vector<msg::UserInfo> users = std::move(waiting.front());
    waiting.pop_front();
    AppointMsgHandle::AppointorOverMatchTips(users, msg::AppointmentOperationType::AOT_OVER_APPOINTMENT);
}

// Makes one getter for each text of the login screen from a pointer to the member, so that all of
// them share the check for a missing screen. Without a login screen the result is an empty text,
// not nil.
template <std::string UILogin::*text>
std::string OfLoginScreen() {
    return UILogin::Instance ? (*UILogin::Instance).*text : std::string();
}

void DescribeApplication() {
    Helper()
        .Property(
            "GameState", [] { return GameSystemSateManager::Instance().GameState(); },
            [](GameSystemSate state) { GameSystemSateManager::Instance().set_GameState(state); })
        .Property("IsSanBoxPay", [] { return ClientStatus::Instance().IsSanBoxPay; })
        .HC_FUNCTIONS(LuaHelper, RegistOnGameSystemSateChange, UnRegistOnGameSystemSateChange, ClearAllDelegationProxy)
        .Function<&TriggerObjectTranslatorClear>("TriggerObjectTranslatorClear")
        .Function<&OfLoginScreen<&UILogin::AnnounceNotice>>("ServerCloseTips")
        .Function<&AppointMatchOverTips>("AppointMatchOverTips")
        .Function("ResetSilent", [](uint32_t time) { MainPlayer::Instance().SilentStart = time; })
        .Function("Init", [](const LuaValue& openId, const LuaValue& logs) {})
        .Function("RegistOnSyncCloudVoiceStateData", [](const LuaFunction&) {})
        .Function("GetCloudVoiceStates", [] { return LuaValue(); });
    // Uses Extend rather than a new description, since the class is already described by its own
    // module.
    ClassInfo::Extend<InterfaceForLua>()
        .Function<&OfLoginScreen<&UILogin::versionNoticeInfo>>("GetServerNotice")
        .Function<&OfLoginScreen<&UILogin::versionNoticeTitle>>("GetServerTitle")
        .Function("GetAttrNameDataByType",
                  [](uint32_t type) { return ConfigManager::GetConfig<AttrNameConfig>()->GetDataByType(type); });
}

// --- UIManager

UIManager& Screens() {
    // For functions that can't give a sensible answer without a manager. Use IfThereAreScreens
    // where doing nothing is acceptable, as when clearing up.
    if (!UIManager::Current()) throw MissingError("There is no manager of screens.");
    return *UIManager::Current();
}

// The method is a template argument, so each instance is a plain function that can be registered
// directly. It makes clearing up harmless when there is no manager.
template <void (UIManager::*order)()>
void IfThereAreScreens() {
    if (UIManager* const screens = UIManager::Current()) (screens->*order)();
}

// Throws without a manager, but returns nil if the manager has no touch camera.
Camera* CameraOfScreens() {
    const Ref<UICamera> touches = Screens().m_uiCamera;
    return touches ? touches->object().GetComponent<Camera>() : nullptr;
}

void DescribeLuaUIManager() {
    ClassInfo::DescribeNamespace("LuaUIManager")
        .Property("RootBasePanel", [] { return Screens().m_uiRootBasePanel; })
        .Property<&CameraOfScreens>("Camera")
        .Property("AvgFPS", [] { return Screens().AvgFPS(); })
        .Property(
            "ShowTeamUpgrade2", [] { return Screens().showTeamUpgrade2; },
            [](bool shows) { Screens().showTeamUpgrade2 = shows; })
        .Function("BringPanelForward", [](SceneObject* object) { Screens().BringPanelForward(object); })
        .Function("CreateUIRoot", [](bool forceRecreate) { Screens().CreateUIRoot(forceRecreate); })
        .Function("JumpToUI", [](Text sceneName) { Screens().JumpToUI(sceneName); })
        .Function<&NormalizePanelDepths>("NormalizePanelDepths")
        .Function<&IfThereAreScreens<&UIManager::DestroyBasePanelObjects>>("DestroyBasePanelObjects")
        .Function<&IfThereAreScreens<&UIManager::ClearPopups>>("ClearPopups");
}

}  // namespace

// DescribeCallbackTypes relies on the lower modules having registered their classes, so call this
// after them.
void DescribeBridge() {
    DescribeMessages();
    DescribeCallbacks();
    DescribeCallbackTypes();
    DescribeObjectLookUps();
    DescribeApplication();
    DescribeLuaUIManager();
}

}  // namespace hc
