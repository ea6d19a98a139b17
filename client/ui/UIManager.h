// The manager of screens. It owns the UI root, the wait spinner and the reconnect overlay, which all outlive scenes;
// it keeps the two stacks of native forms. Every other screen is a script's, and is opened by name. The client owns the
// one manager; all others find it with UIManager::Current().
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

// The screens that native code drives. The hall has none.
enum class UILayers { Login, LoginLoading, Hall };
HC_ENUM_NAMES(UILayers, Login, LoginLoading, Hall)

class UIManager : public CurrentOne<UIManager> {
public:
    struct ActiveFormChangedEvent {
        UIForm* old = nullptr;
        UIForm* active = nullptr;
    };
    // Must live until the next RemoveAll, which comes with each scene and each match's end.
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
    Ref<SceneObject> m_uiRootBasePanel;  // where screens and popups stand unless they are told otherwise
    Ref<UIWait> m_uiWait;
    Ref<NetLoadingBase> m_uiNetLoading;
    bool showTeamUpgrade = false;  // the account has a new level, and the hall has yet to say so
    bool showTeamUpgrade2 = true;  // the scripts' own

    Event<const std::exception&> onScriptException;  // for whoever reports crashes

    // --- life
    void Initialize() {}
    // Finds or builds the root, the spinner and the overlay. With `forceRecreate` it doesn't look for another's root.
    void CreateUIRoot(bool forceRecreate);
    // The base panel, with the root made if need be. Throws MissingError when that fails.
    SceneObject& BasePanel();
    void Destroy();
    void RemoveAll();
    void AfterSceneLoad(int level);
    void OnUpdate(float time);
    float AvgFPS() const { return m_avgFPS; }

    // --- fitting the screen
    void AdaptiveUI();
    static void AdaptiveUI(UIRoot* uiRoot);
    void SetDesignContentScale(int designWidth, int designHeight);

    // --- screens
    void ShowUI(std::string_view strUIName, uint32_t param = 0, const LuaTable* table = nullptr);
    SceneObject* ShowUI(UILayers layer);
    // A bare name is looked for in "Prefab/GUI/". None when there is no such template.
    SceneObject* CreateUI(std::string_view strResPath, SceneObject* parent, ResourceTag tag);
    SceneObject* CreateUI(std::string_view strResPath, SceneObject* parent = nullptr);
    // Leaves a match behind a loading screen, and anything else at once.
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
    // While a form is active, and for a moment after: the tap that closed it isn't meant for what lay below.
    bool IsBlockingClick() const { return fEllapsSinceNoForm < 0.1f; }

    // --- depths
    static void BringPanelForward(SceneObject* go);
    static void BringWidgetForward(SceneObject& go);
    static void AdjustDepth(SceneObject& go, int adjustment);
    static void NormalizeWidgetDepths(const Panel& panel);
    static void GetWidgetsUnderSamePanel(const SceneObject& parent, std::vector<Widget*>& widgets);
    static int GetMinDepth(const SceneObject& go);

private:
    using FormStack = std::vector<Ref<UIForm>>;  // the last is the top

    void BuildRoot();
    void MakeOverlays();
    void FitOverlays();
    void TellIfActiveFormChanged(UIForm* last);

    FormStack lstModalForms;
    FormStack lstForms;
    std::vector<FormChangeListener*> lstListeners;
    float fEllapsSinceNoForm = 0;
    Ref<SceneObject> m_layer;  // the native layer that is shown

    float m_framerateAcc = 0;
    int m_framerateCnt = 0;
    float m_timeThreshold = 0;
    float m_avgFPS = 0;

    int m_scaleWidth = 0;
    int m_scaleHeight = 0;
};

}  // namespace hc
