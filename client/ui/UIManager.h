// Manages the screens. It owns the UI root, the wait spinner and the reconnect overlay, which all outlive scenes, and
// keeps the two stacks of native forms. Most other screens are scripts, and are opened by name. The client owns the
// only instance; other code gets it from UIManager::Current().
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "base/Singleton.h"
#include "client/ui/UIForm.h"
#include "stage/objects/Ref.h"

namespace hc {

class LuaTable;
class Panel;
class NetLoadingBase;
class SceneObject;
class UICamera;
class UIRoot;
class UIWait;
class Widget;
enum class ResourceTag : int16_t;

// Arguments of ShowUI(). Login and LoginLoading open native screens. Hall does nothing, since its screens are scripts.
enum class UILayers { Login, LoginLoading, Hall };
HC_ENUM_NAMES(UILayers, Login, LoginLoading, Hall)

class UIManager : public CurrentOne<UIManager> {
public:
    struct ActiveFormChangedEvent {
        UIForm* old = nullptr;
        UIForm* active = nullptr;
    };
    // A listener must exist until the next RemoveAll(). RemoveAll() is called at the end of each match, and each time a
    // scene other than "Startup" has loaded.
    class FormChangeListener {
    public:
        virtual ~FormChangeListener() = default;
        virtual void OnActiveFormChanged(const ActiveFormChangedEvent& event) = 0;
    };

    static constexpr int topPanelDepth = 100000;
    static constexpr float m_ratioScale = 1;

    Ref<SceneObject> goUIRoot;
    Ref<UIRoot> m_uiRoot;
    Ref<UICamera> m_uiCamera;
    Ref<SceneObject> m_uiRootBasePanel;  // the default parent of screens and popups
    Ref<UIWait> m_uiWait;
    Ref<NetLoadingBase> m_uiNetLoading;
    bool showTeamUpgrade = false;  // the account has a new level, which the hall hasn't announced yet
    bool showTeamUpgrade2 = true;  // only scripts use it

    // --- creation, end and updates
    void Initialize() {}
    // Finds or creates the UI root, the wait spinner and the reconnect overlay. With `forceRecreate`, it doesn't search
    // the scene for an existing root.
    void CreateUIRoot(bool forceRecreate);
    // Returns the base panel, and creates the UI root first if necessary. Throws MissingError if that fails.
    SceneObject& BasePanel();

    void Destroy();
    void RemoveAll();
    void AfterSceneLoad(int level);
    void OnUpdate(float time);
    float AvgFPS() const { return m_avgFPS; }

    // --- adapting to the display
    void AdaptiveUI();
    static void AdaptiveUI(UIRoot* uiRoot);
    void SetDesignContentScale(int designWidth, int designHeight);

    // --- screens
    void ShowUI(std::string_view strUIName, uint32_t param = 0, const LuaTable* table = nullptr);
    SceneObject* ShowUI(UILayers layer);
    // Creates a screen from a template. A path without "Prefab/GUI/" is looked up in that folder or, if it begins with
    // "Items", in "Prefab/". Returns nullptr if there is no such template.
    SceneObject* CreateUI(std::string_view strResPath, SceneObject* parent, ResourceTag tag);
    SceneObject* CreateUI(std::string_view strResPath, SceneObject* parent = nullptr);
    // Changes to another scene. If that leaves a match, a loading screen covers the change.
    void JumpToUI(std::string_view sceneName);

    void DestroyBasePanelObjects();
    void DestroyRootOthers();
    void ClearPopups();
    void ShowMask(bool isDelayHideMask) {}
    void ForceShowMask(bool showMask) {}
    bool IsReconnecting() const;
    void DisplayError(std::string_view errStr);  // on the developers' console

    // --- forms
    void ShowUIForm(UIForm& fr, ShowHideDirection dir = ShowHideDirection::none);
    void ShowUIFormModal(UIForm& fr, ShowHideDirection dir = ShowHideDirection::none);
    void HideUIForm(UIForm& fr, ShowHideDirection dir = ShowHideDirection::none);
    void HideAllNonModal();
    UIForm* GetActiveForm() const;
    UIForm* GetActiveNonModalForm() const;
    bool IsActiveForm(const UIForm* fm) const { return fm && fm == GetActiveForm(); }
    bool IsActiveNonModalForm(const UIForm* fm) const { return fm && fm == GetActiveNonModalForm(); }
    bool IsUIActived() const { return GetActiveForm() != nullptr; }
    void AddFormChangeListener(FormChangeListener& lsn) { lstListeners.push_back(&lsn); }
    // Returns true while a form is active, and for 0.1 seconds afterwards, because the tap that closed the form isn't
    // meant for what was below the form.
    bool IsBlockingClick() const { return fEllapsSinceNoForm < 0.1f; }

    // --- depths
    static void BringPanelForward(SceneObject* go);
    static void BringWidgetForward(SceneObject& go);
    static void AdjustDepth(SceneObject& go, int adjustment);
    static void NormalizeWidgetDepths(const Panel& panel);
    static void GetWidgetsUnderSamePanel(const SceneObject& parent, std::vector<Widget*>& widgets);
    static int GetMinDepth(const SceneObject& go);

private:
    using FormStack = std::vector<Ref<UIForm>>;  // the last form is the top of the stack

    void BuildRoot();
    void MakeOverlays();
    void FitOverlays();
    void TellIfActiveFormChanged(UIForm* last);

    FormStack lstModalForms;
    FormStack lstForms;
    std::vector<FormChangeListener*> lstListeners;
    float fEllapsSinceNoForm = 0;
    Ref<SceneObject> m_nativeScreen;  // the native screen that is shown (login or loading)

    float m_framerateAcc = 0;
    int m_framerateCnt = 0;
    float m_timeThreshold = 0;
    float m_avgFPS = 0;

    int m_scaleWidth = 0;
    int m_scaleHeight = 0;
};

}  // namespace hc
