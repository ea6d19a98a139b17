/*
 * Runs the loading screen as a sequence of phases, of which each update executes one.
 * FollowTables() waits for the tables and raises onTablesRead, whose listeners register their
 * steps; RunSteps() then works through these, and OnLoadFinish() ends the loading. `configLoaded`
 * and `PorcessOver` select the phase and are never reset, so a screen object serves for one
 * loading only.
 */
#include "client/hallui/login/UILoading.h"

#include "client/resources/ResourceLoadManager.h"
#include "client/ui/SceneManager.h"
#include "client/ui/Screens.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/TextureWidget.h"

namespace hc {

namespace {

constexpr float kShareOfTables = 0.75f;

void Release(ResourceTag tag) {
    ResourceLoadManager::Instance().UnLoadResource(tag, false, false);
}

}  // namespace

void UILoading::OnCreated() {
    m_widgets.Initialize(object());
    Release(ResourceTag::etUILoginControl);
    Release(ResourceTag::etUILoadingControl);
    m_widgets.ShowProgress(0);
    const std::string setting = ConfigManager::GetConfig<CommonConfig>()->GetString("gLoadingBg");
    ShowBackgroundPicture(PartOf<TextureWidget>(object(), "center/Bg"),
                          staticBgTexture.empty() ? ChooseLoadingBackground(setting) : staticBgTexture);
    if (!staticTip.empty()) m_widgets._tip1->set_text(staticTip);
    // At least 1, because FollowTables() divides by it. If no file is pending, the first update
    // shows the full three quarters.
    pendingFileCount = std::max(ConfigManager::Instance().pendingFileCount(), 1);
}

void UILoading::OnStarted() {
    SceneManager::Instance().set_areTablesLoading(true);
}

void UILoading::RegisterEvent(Routine routine, ProcState check, int frames) {
    ProcessEvents.push_back({std::move(routine), std::move(check)});
    totalFrame += frames;
}

void UILoading::OnUpdate(const StageTime& time) {
    if (PorcessOver) {
        OnLoadFinish();
    } else if (configLoaded) {
        RunSteps();
    } else {
        FollowTables();
    }
}

void UILoading::FollowTables() {
    // The limit keeps the progress from becoming negative if more files are pending than at the
    // start. With 40 files at the start and 10 left, the bar shows 0.75 * 30 / 40 = 0.5625.
    const int left = std::min(ConfigManager::Instance().pendingFileCount(), pendingFileCount);
    m_widgets.ShowProgress(kShareOfTables * static_cast<float>(pendingFileCount - left) /
                           static_cast<float>(pendingFileCount));
    if (left > 0) return;
    configLoaded = true;
    Events::Instance().onTablesRead(*this);
}

// Starts one step per update and then polls its check until it returns true. The bar stays at
// three quarters meanwhile.
void UILoading::RunSteps() {
    if (curState) {
        if (curState()) curState = {};
        // Counts only updates that poll a check, not those that start a step. With steps of 20 and
        // 30 frames, the 50th poll ends the loading, even if steps are left. A total of 0 means no
        // limit.
        PorcessOver = totalFrame > 0 && ++curFrame >= totalFrame;
    } else if (ProcessEvents.empty()) {
        Debug::Log(" process over.");
        PorcessOver = true;
    } else {
        curState = std::move(ProcessEvents.back().check);
        StartRoutine(std::move(ProcessEvents.back().routine));
        ProcessEvents.pop_back();
    }
    if (PorcessOver) m_widgets.ShowProgress(1);
}

void UILoading::OnLoadFinish() {
    // PorcessOver stays true, so further updates would end the loading again.
    set_enabled(false);
    Release(ResourceTag::etConfigRes);
    SceneManager::Instance().set_areTablesLoading(false);
    TellLoadEnded();
}

void UILoading::OnDestroyed() {
    Debug::Log("LoadingOnDestroy");
    // Also resets the flag if the screen is destroyed before the loading has ended. The manager
    // may already be gone at that time.
    if (SceneManager* const scenes = SceneManager::Existing()) scenes->set_areTablesLoading(false);
}

}  // namespace hc
