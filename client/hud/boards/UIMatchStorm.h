// Base class of the two storm modes' HUDs, which have only a match clock and a pause button in common. Showing most
// other parts, such as the shot clock, throws Error; hiding the shot clock or a message does nothing.
#pragma once

#include <string_view>

#include "base/Event.h"
#include "client/hud/IMatchUI.h"
#include "stage/objects/Component.h"

namespace hc {

class UIMatchStorm : public Component, public IMatchUI {
public:
    void set_matchView(MatchView* matchView) override {}
    SceneObject& gameObject() const override { return object(); }
    Transform& transform() const override { return Component::transform(); }
    TimerBoard* timerBoard() const override;
    SceneObject* goExit() const override;
    void set_winScore(int32_t score) override {}
    void set_enableBack(bool enable) override;
    void set_spritePrefix(const std::string& prefix) override { _spritePrefix = prefix; }
    void UpdateGameTime(float seconds) override;
    void ShowGameCounterUI(bool show) override;
    void ShowMvpAnimate(PlayerView* playerView) override { Unsupported("ShowMvpAnimate"); }
    void ShowMsg(MSGType msg, bool show) override;
    void Show24CounterUI(bool show) override;
    void Update24CountTime(float time, bool stop, bool invalidate) override { Unsupported("Update24CountTime"); }
    void ShowScoreGoal(UBasketball* ball) override { Unsupported("ShowScoreGoal"); }
    void HightlightTime(bool highlight, const SceneObject* effectTemplate) override;
    void VisibleScoreBoardUI(bool visible) override { Unsupported("VisibleScoreBoardUI"); }
    void UpdateStatistics(uint32_t score, uint32_t rebound, uint32_t assist, uint32_t block, bool init) override {}
    void UpdateStatisticsAchieveMent(AchieveMent achievement) override {}
    void EnableStatisticsVisible(bool enable) override {}
    void Destroy() override {}

protected:
    void OnCreated() override;
    [[noreturn]] void Unsupported(std::string_view what) const;

    std::string _spritePrefix;

private:
    Ref<TimerBoard> m_timerBoard;
    Ref<SceneObject> m_goExit;
    Subscription m_pauseClick;
};

}  // namespace hc
