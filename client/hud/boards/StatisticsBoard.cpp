/*
 * Opens and closes a sliding board around one countdown. New values, a tap or a hard press lead to
 * Show(), which restarts the countdown, and its end leads to Hide(). The owner has to call
 * Update() regularly, or an open board doesn't close by itself. SetValues() ignores its input
 * until Enable(true) has been called.
 */
#include "client/hud/boards/StatisticsBoard.h"

#include "client/common/Geometry.h"
#include "client/hud/HudParts.h"
#include "client/ui/Screens.h"
#include "client/ui/widgets/LabelFlashAnimation.h"
#include "client/views/preview/UI3DTouchTool.h"
#include "stage/play/Tweens.h"
#include "stage/widgets/Label.h"

namespace hc {

namespace {

constexpr std::array<std::string_view, 4> kNumbers = {"Info/Score/Num", "Info/Rebound/Num", "Info/Assist/Num",
                                                      "Info/Block/Num"};
constexpr float kSecondsShown = 5;
constexpr float kSecondsAfterHardPress = 2;
constexpr float kSlideSeconds = 0.3f;

}  // namespace

StatisticsBoard::StatisticsBoard(SceneObject& hud)
    : m_hud(hud)
    , m_tab(PartOf(hud, "TL_Board/Board/Title"))
    , m_sliding(PartOf(hud, "TL_Board/Board/Board"))
    , m_statisticsTimer(
          kSecondsShown, [this] { Hide(); }, 1) {
    m_statisticsTimer.stop = true;
    const auto toggle = [this](SceneObject&) { isShowStatisticsInfo ? Hide() : Show(); };
    AddClick(*m_tab, toggle);
    AddClick(PartOf(*m_sliding, "BG"), toggle);
    if (SceneObject* const area = hud.Find("3DTouch")) {
        auto& hardPress = area->AddComponent<UI3DTouchTool>();
        hardPress.On3DTouch = [this] { OnHardPress(); };
        hardPress.OnPressExit = [this] { OnPressExit(); };
    }
}

void StatisticsBoard::Enable(bool enable) {
    m_statisticsInfoEnable = enable;
    m_statisticsTimer.stop = true;
    ShowPart(m_hud, "TL_Board", enable);
    ShowPart(m_hud, "3DTouch", enable);
}

void StatisticsBoard::SetValues(const Values& values, bool init) {
    if (!m_statisticsInfoEnable) return;
    for (size_t i = 0; i < values.size(); ++i) {
        PartOf<Label>(*m_sliding, kNumbers[i]).set_text(std::to_string(values[i]));
        // Flash() plays the animation of all four numbers, so the changed ones are marked before
        // Show() can start it.
        if (values[i] != m_values[i]) PartOf<LabelFlashAnimation>(*m_sliding, kNumbers[i]).SetChanged(true);
    }
    // The values are stored even with `init`, so that the next call compares with them. A return
    // to all zeros doesn't open the board.
    if (std::exchange(m_values, values) != values && !init && values != Values()) Show();
}

void StatisticsBoard::Show(float secondsGone) {
    m_tab->SetActive(false);
    m_statisticsTimer.Reset();
    m_statisticsTimer.set_m_Counter(secondsGone);
    m_statisticsTimer.stop = false;
    // A board that is already out has no slide to wait for, so it flashes at once.
    if (std::exchange(isShowStatisticsInfo, true)) return Flash();
    m_arrived = TweenPosition::Begin(*m_sliding, kSlideSeconds, {0, 6, 0}).onFinished.Add([this] { Flash(); });
}

void StatisticsBoard::Hide() {
    m_tab->SetActive(true);
    // Gives up the flash that a slide-in interrupted by this call would still have started.
    m_arrived = {};
    if (std::exchange(isShowStatisticsInfo, false)) TweenPosition::Begin(*m_sliding, kSlideSeconds, {-500, 6, 0});
}

void StatisticsBoard::Flash() const {
    for (const std::string_view number : kNumbers) PartOf<LabelFlashAnimation>(*m_sliding, number).Play(GameUtils::red);
}

void StatisticsBoard::OnHardPress() {
    is3DTouching = true;
    // The countdown starts with 5 - 2 = 3 seconds gone, which leaves 2. A board that is already
    // open keeps its own countdown.
    if (!isShowStatisticsInfo) Show(kSecondsShown - kSecondsAfterHardPress);
}

void StatisticsBoard::OnPressExit() {
    if (std::exchange(is3DTouching, false)) Hide();
}

}  // namespace hc
