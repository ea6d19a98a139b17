// UIManager: the UI root and its screens. The stacks of forms are in UIManagerForms.cpp, the depths in
// UIManagerDepths.cpp.
#include "client/ui/UIManager.h"

#include <algorithm>
#include <cmath>

#include "base/Debug.h"
#include "client/common/ClientStatus.h"
#include "client/common/GameSystemSateManager.h"
#include "client/common/GlobalConst.h"
#include "client/common/TagDef.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/pools/ObjectPoolManager.h"
#include "client/script/LuaComponent.h"
#include "client/script/LuaScriptMgr.h"
#include "client/ui/NetLoadingBase.h"
#include "client/ui/SceneLoading.h"
#include "client/ui/SceneManager.h"
#include "client/ui/UIWait.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/UIRoot.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

constexpr float kDesignWidth = 1920;
constexpr float kDesignHeight = 1080;
constexpr float kAverageSeconds = 1;

SceneObject* LoadTemplate(std::string_view path) {
    SceneObject* const original = ResourceLoadManager::Instance().LoadPrefab(path, true, ResourceTag::etDefault);
    if (!original) Debug::LogErrorFormat("load {0} error!!!", path);
    return original;
}

// Creates an overlay beside the UI root, so that clearing the root doesn't destroy it.
template <class T>
T* MakeOverlay(std::string_view path) {
    const SceneObject* const original = LoadTemplate(path);
    if (!original) return nullptr;
    SceneObject& overlay = InstantiateAs(original->name, *original);
    overlay.staysAcrossScenes = true;
    overlay.SetActive(false);
    return overlay.GetComponent<T>();
}

std::string FullPath(std::string_view path) {
    if (path.find("Prefab/GUI/") != path.npos) return std::string(path);
    return (path.starts_with("Items") ? "Prefab/" : "Prefab/GUI/") + std::string(path);
}

// Destroys all children, except those whose name is in `spared` and those with the tag "CrossScene". Returns false if
// there were none to destroy.
bool DestroyChildren(const SceneObject& parent, std::initializer_list<std::string_view> spared) {
    std::vector<Ref<SceneObject>> doomed;
    for (SceneObject* child : parent.children()) {
        if (child->tag.name() != TagDef::CrossScene && std::ranges::count(spared, child->name) == 0)
            doomed.push_back(child);
    }
    // Destroying one screen may also destroy another.
    for (const Ref<SceneObject>& child : doomed) {
        if (child) child->DestroyNow();
    }
    return !doomed.empty();
}

void CheckSceneScript(const std::string& scene) {
    const SceneObject* const object = World::Instance().Find("SceneLua");
    const LuaComponent* const script = object ? object->GetComponent<LuaComponent>() : nullptr;
    if (!script || script->scriptFile != "Scene/Scene.lua") Debug::LogErrorFormat("场景：{0}无SceneLua", scene);
}

}  // namespace

// --- creation, end and updates

void UIManager::CreateUIRoot(bool forceRecreate) {
    if (!forceRecreate) goUIRoot = World::Instance().FindByTag(TagDef::GUIRoot);
    if (!goUIRoot || !goUIRoot->GetComponent<UIRoot>()) BuildRoot();
    if (!goUIRoot) return;

    goUIRoot->staysAcrossScenes = true;
    m_uiRoot = goUIRoot->GetOrAdd<UIRoot>();
    m_uiCamera = goUIRoot->GetComponentBelow<UICamera>();
    m_uiRootBasePanel = goUIRoot->FindDeep("BasePanel");
    UIRoots::Instance().uiRoot = goUIRoot;
    UIRoots::Instance().basePanel = m_uiRootBasePanel;
    MakeOverlays();
}

void UIManager::BuildRoot() {
    const SceneObject* const original = LoadTemplate("Prefab/GUI/UIRoot");
    if (!original) return;
    goUIRoot = Instantiate(*original);
    AdaptiveUI(goUIRoot->GetComponent<UIRoot>());
}

void UIManager::MakeOverlays() {
    if (!m_uiWait) m_uiWait = MakeOverlay<UIWait>("Prefab/GUI/UIWait");
    if (!m_uiNetLoading) m_uiNetLoading = MakeOverlay<NetLoadingBase>("Prefab/GUI/NetLoading");
    FitOverlays();
}

SceneObject& UIManager::BasePanel() {
    if (!m_uiRootBasePanel) CreateUIRoot(false);
    return *m_uiRootBasePanel;
}

void UIManager::Destroy() {
    if (goUIRoot) goUIRoot->DestroyNow();
    if (m_uiWait) m_uiWait->object().DestroyNow();
    if (m_uiNetLoading) m_uiNetLoading->object().DestroyNow();
}

void UIManager::AfterSceneLoad(int level) {
    const std::string& scene = Scenes::Instance().active();
    if (scene == GlobalConst::SCENE_STARTUP) return;
    if (scene.starts_with("Scene")) CheckSceneScript(scene);
    if (m_nativeScreen)
        m_nativeScreen->Destroy();  // the UI root outlives scenes, so the login screen must be destroyed here
    RemoveAll();
}

void UIManager::OnUpdate(float time) {
    fEllapsSinceNoForm = GetActiveForm() ? 0 : fEllapsSinceNoForm + time;

    if (time <= 0) return;  // a frame that takes no time has no frame rate
    m_timeThreshold -= time;
    m_framerateAcc += static_cast<float>(World::Instance().timeScale) / time;
    ++m_framerateCnt;
    if (m_timeThreshold >= 0) return;
    m_avgFPS = std::exchange(m_framerateAcc, 0) / static_cast<float>(std::exchange(m_framerateCnt, 0));
    m_timeThreshold = kAverageSeconds;
}

// --- adapting to the display

void UIManager::AdaptiveUI() {
    AdaptiveUI(m_uiRoot.get());
    FitOverlays();
}

// Sets the design height to the mean of two values: 1080, and the height at which the design keeps its width of 1920.
void UIManager::AdaptiveUI(UIRoot* uiRoot) {
    if (!uiRoot) uiRoot = World::Instance().FindComponent<UIRoot>();
    const Vector2 screen = World::Instance().screenSize;
    if (!uiRoot || screen.x <= 0 || screen.y <= 0) return;
    const float fittedHeight = kDesignWidth * std::min(screen.x, screen.y) / std::max(screen.x, screen.y);
    uiRoot->set_designHeight(static_cast<int>((fittedHeight + kDesignHeight) / 2));
}

void UIManager::FitOverlays() {
    if (!goUIRoot) return;
    if (m_uiWait) m_uiWait->transform().set_localScale(goUIRoot->transform.localScale());
    if (m_uiNetLoading) m_uiNetLoading->transform().set_localScale(goUIRoot->transform.localScale());
}

void UIManager::SetDesignContentScale(int designWidth, int designHeight) {
    const Vector2 screen = World::Instance().screenSize;
    const int width = static_cast<int>(screen.x), height = static_cast<int>(screen.y);
    if (width < 1 || height < 1) return;
    if (designWidth * height < width * designHeight) {
        designWidth = width * designHeight / height;
    } else {
        designHeight = designWidth * height / width;
    }
    if (designWidth < width) {
        m_scaleWidth = designWidth;
        m_scaleHeight = designHeight;
    }
    if (m_scaleWidth < 1 || m_scaleHeight < 1) return;
    m_scaleWidth ^= 1;  // one pixel more or less, because a device may ignore a resolution that it already has
    World::Instance().resolution = {static_cast<float>(m_scaleWidth), static_cast<float>(m_scaleHeight)};
}

// --- screens

void UIManager::ShowUI(std::string_view strUIName, uint32_t param, const LuaTable* table) {
    m_nativeScreen = nullptr;
    if (strUIName == "UILogin" || strUIName == "UILoading") {
        ShowUI(strUIName == "UILogin" ? UILayers::Login : UILayers::LoginLoading);
        return;
    }
    try {
        const LuaTable panels = ScriptTable("TopPanelManager");
        panels["ShowPanel"].function().Call(panels, strUIName, param, table ? *table : LuaTable());
    } catch (const std::exception& exception) {
        Debug::LogException(exception);
    }
}

SceneObject* UIManager::ShowUI(UILayers layer) {
    if (layer == UILayers::Hall) return nullptr;
    const bool isLogin = layer == UILayers::Login;
    SceneObject* const screen = isLogin ? CreateUI("Prefab/GUI/UILogin", nullptr, ResourceTag::etUILoginControl)
                                        : CreateUI("Prefab/GUI/UILoading", nullptr, ResourceTag::etUILoadingControl);
    if (m_nativeScreen) m_nativeScreen->Destroy();
    m_nativeScreen = screen;
    ClientStatus::Instance().set_curClientState(isLogin ? ClientState::login : ClientState::loginLoading);
    GameSystemSateManager::Instance().set_GameState(isLogin ? GameSystemSate::GAME_STATE_LOGIN
                                                            : GameSystemSate::GAME_STATE_LOAD_CONFIG);
    return screen;
}

SceneObject* UIManager::CreateUI(std::string_view strResPath, SceneObject* parent, ResourceTag tag) {
    try {
        Debug::LogFormat("CreateUI {0}", strResPath);
        SceneObject& basePanel = BasePanel();
        const SceneObject* const original =
            ResourceLoadManager::Instance().LoadPrefab(FullPath(strResPath), false, tag);
        if (!original) return nullptr;
        SceneObject& screen = Instantiate(*original, parent ? parent : &basePanel);
        screen.transform.set_localScale(Vector3::one);
        const Widget* const ground = screen.parent()->GetComponentAbove<Widget>();
        if (ground && !screen.GetComponent<Panel>()) hc::AdjustDepth(screen, ground->depth() + 1);
        return &screen;
    } catch (const std::exception& exception) {
        Debug::LogException(exception);
        return nullptr;
    }
}

SceneObject* UIManager::CreateUI(std::string_view strResPath, SceneObject* parent) {
    SceneObject* const screen = CreateUI(strResPath, parent, ResourceTag::etDefault);
    if (!screen) Debug::LogErrorFormat("create ui 【{0}】 faild!", strResPath);
    return screen;
}

// Requests the scene here, not in the loading screen, which starts later. In between, other code may request another
// scene, for example to send the player back to the login. A request by the loading screen would replace that one.
void UIManager::JumpToUI(std::string_view sceneName) {
    SceneManager& scenes = SceneManager::Instance();
    const bool leavesMatch = scenes.FromMatchToUI(sceneName);
    scenes.GoTo(sceneName);
    if (leavesMatch) SceneLoading::Show();
}

void UIManager::DestroyBasePanelObjects() {
    if (!m_uiRootBasePanel) return;
    const bool hasDestroyed = DestroyChildren(*m_uiRootBasePanel, {});
    DestroyRootOthers();
    if (hasDestroyed) ResourceLoadManager::Instance().UnloadUnusedAssets();
}

void UIManager::DestroyRootOthers() {
    if (goUIRoot) DestroyChildren(*goUIRoot, {"Camera", "BasePanel"});
}

void UIManager::ClearPopups() {
    if (ClientStatus::Instance().IsApplicationExit) return;
    for (SceneObject* popup : World::Instance().FindAllByTag("Popups")) {
        // Inactive until it is destroyed, so that the next message doesn't reuse it.
        popup->SetActive(false);
        popup->Destroy();
    }
    if (m_uiWait) m_uiWait->StopWait();
}

bool UIManager::IsReconnecting() const {
    return (m_uiWait && m_uiWait->m_bWaiting) || (m_uiNetLoading && m_uiNetLoading->play());
}

// Only logs the error, because the developers' console shows the whole log.
void UIManager::DisplayError(std::string_view errStr) {
    Debug::Log(errStr);
}

}  // namespace hc
