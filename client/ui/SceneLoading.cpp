/*
 * Shows the progress of a scene change and closes itself afterwards. Show() creates the screen and
 * adds this component; OnCreated() raises the screen and fills in a tip and a background.
 * OnLateUpdate() then polls SceneManager in each frame until no scene is loading. When the screen
 * is destroyed, it raises SceneManager's onSwitchLoadingClosed.
 */
#include "client/ui/SceneLoading.h"

#include <utility>

#include "base/Debug.h"
#include "client/common/CosmeticRandom.h"
#include "client/common/TagDef.h"
#include "client/common/Texts.h"
#include "client/resources/ResourceTag.h"
#include "client/ui/SceneManager.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/TextureWidget.h"

namespace hc {

namespace {

constexpr int kFewestTips = 26;  // number of tips in every table of texts; some tables have more
constexpr float kShareOfClearing = 0.3f;
constexpr double kLingerSeconds = 0.2;

std::string RandomTip() {
    const auto keyOf = [](int tip) { return Format("STR_LOADING_TIPS_{0}", tip); };
    // A missing text is returned as its own key, which ends the count. With 28 tips, the loop
    // stops at the missing key 29, and Range() gets 1 and 29.
    int tips = kFewestTips;
    while (CommonFunction::GetConstString(keyOf(tips + 1)) != keyOf(tips + 1)) ++tips;
    return CommonFunction::GetConstString(keyOf(CosmeticRandom::Instance().Range(1, tips + 1)));
}

}  // namespace

void SceneLoading::Show() {
    SceneObject* const screen = UIManager::Current()->CreateUI(UI_NAME, nullptr, ResourceTag::etUILoadingControl);
    if (screen) screen->GetOrAdd<SceneLoading>();
}

void SceneLoading::CoverPopups(SceneObject& loadingScreen) {
    constexpr int kAbovePopups = 15'000;  // messages about a lost connection have 20,000
    // Its picture may be on a panel further below, which has to rise, too.
    AdjustDepth(loadingScreen, kAbovePopups - loadingScreen.GetOrAdd<Panel>().depth);
}

void SceneLoading::OnCreated() {
    object().staysAcrossScenes = true;
    object().tag = Tag(TagDef::CrossScene);
    CoverPopups(object());
    m_widgets.Initialize(object());
    m_widgets.ShowProgress(0);
    if (m_widgets._tip1) m_widgets._tip1->set_text(RandomTip());
    ShowBackground();
}

void SceneLoading::ShowBackground() {
    std::string name = ChooseLoadingBackground(ConfigManager::GetConfig<CommonConfig>()->GetString("sceneLoadingBg"));
    // Keeps only the part before the first slash: "a/b" becomes "a". Without a slash, find()
    // returns npos and the whole name remains.
    name = name.substr(0, name.find('/'));
    if (!ShowBackgroundPicture(PartOf<TextureWidget>(object(), "center/Bg"), name)) {
        Debug::LogWarningFormat("Cant find Obj at path :Texture/bg/{0} use defalut texture", name);
    }
}

void SceneLoading::OnLateUpdate(const StageTime& time) {
    // Without m_isNew, a screen opened just before the request would find no load and close. Once
    // m_isLoading is false it stays so, and the destruction is scheduled only once.
    if (std::exchange(m_isNew, false) || !m_isLoading) return;
    const SceneManager& scenes = SceneManager::Instance();
    m_isLoading = scenes.isSceneLoading();
    // While old assets are cleared, progress() is 0 and the bar stands at 0.3. A load that is half
    // done gives 0.3 + 0.7 * 0.5 = 0.65.
    m_widgets.ShowProgress(m_isLoading ? std::lerp(kShareOfClearing, 1.0f, scenes.progress()) : 1);
    if (!m_isLoading) object().DestroyAfter(kLingerSeconds);
}

void SceneLoading::OnDestroyed() {
    if (SceneManager* const scenes = SceneManager::Existing()) scenes->onSwitchLoadingClosed();
}

}  // namespace hc
