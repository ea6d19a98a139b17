// The HUD of all modes except the two storm modes: scores and clocks at the top, the pause button, and the messages in
// the middle of the screen. The match's views drive it through IMatchUI. Two parts are classes of their own:
// QuickMessages, and StatisticsBoard with the player's own numbers.
#pragma once

#include <functional>
#include <memory>

#include "base/Event.h"
#include "client/hud/IMatchUI.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class GameMatch;
class LuaComponent;
class QuickMessages;
class StatisticsBoard;
class UTimeCounter24;

class UIMatch : public Component, public IMatchUI {
public:
    UIMatch();
    ~UIMatch() override;

    // --- IMatchUI
    void set_matchView(MatchView* matchView) override;
    SceneObject& gameObject() const override { return object(); }
    Transform& transform() const override { return Component::transform(); }
    TimerBoard* timerBoard() const override;
    SceneObject* leftBall() const override;
    SceneObject* rightBall() const override;
    SceneObject* goExit() const override;
    ScoreBoard_new* leftScoreBoard() const override;
    ScoreBoard_new* rightScoreBoard() const override;
    UIMatchMessageBlob* m_msgHomeBlobs() const override;
    UIMatchMessageBlob* m_msgAwayBlobs() const override;
    void set_leftScore(int32_t score) override;
    void set_rightScore(int32_t score) override;
    void set_winScore(int32_t score) override;
    void set_enableBack(bool enable) override;
    void set_spritePrefix(const std::string& prefix) override;
    void set_digitCount(int32_t count) override;
    void UpdateGameTime(float seconds) override;
    void ShowGameCounterUI(bool show) override;
    void ShowMvpAnimate(PlayerView* playerView) override;
    void ShowMsg(MSGType msg, bool show) override;
    void Show24CounterUI(bool show) override;
    void Update24CountTime(float time, bool stop, bool invalidate) override;
    void ShowScoreGoal(UBasketball* ball) override {}
    void HightlightTime(bool highlight, const SceneObject* effectTemplate) override;
    void VisibleScoreBoardUI(bool visible) override;
    void UpdateStatistics(uint32_t score, uint32_t rebound, uint32_t assist, uint32_t block, bool init) override;
    void UpdateStatisticsAchieveMent(AchieveMent achievement) override {}
    void EnableStatisticsVisible(bool enable) override;
    void Destroy() override;

    // Opens the pause dialog. Returns `nullptr` if its XML template or its script is missing or faulty.
    static LuaComponent* PopPauseDlg(SceneObject* parent, std::function<void()> onConfirm,
                                     std::function<void()> onContinue);

    // Asks the player whether he wants to leave, and calls `leave` if he confirms. Meanwhile the match is paused,
    // unless other people play. Every pause button calls this function.
    static void AskToLeave(std::function<void()> leave);

    SceneObject* count24UI() const;
    Ref<SceneObject> mCenterAnchor;
    Ref<SceneObject> voiceBar;  // optional; the match clock calls FreshPassTime(seconds) on its components

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;
    void OnDisabled() override;

private:
    SceneObject& TakeFromPool(const std::string& path, SceneObject* parent);
    void FitToLeague();
    bool isAttacking() const;
    void MakeCountDownEffect();
    void UpdateCountDownEffect();
    void UpdateCheckBall();
    void ShowFoul(bool show);
    void OnPauseClick();

    MatchView* _matchView = nullptr;
    GameMatch* m_match = nullptr;
    std::unique_ptr<QuickMessages> m_quickMessages;
    std::unique_ptr<StatisticsBoard> m_statistics;

    Ref<TimerBoard> m_timerBoard;
    Ref<ScoreBoard_new> m_leftScoreBoard, m_rightScoreBoard;
    Ref<UTimeCounter24> mCounter24;
    Ref<UIMatchMessageBlob> m_homeBlobs, m_awayBlobs;
    Ref<SceneObject> m_leftBall, m_rightBall, m_goExit;
    Ref<SceneObject> m_goFoulMsg, m_goCheckBallMsg, m_goCountDownFullScreen;
    bool m_isCheckBallDue = false;
    bool m_showCheckballTip = false;
    bool m_showFou24Tip = false;
    Subscription m_pauseClick, m_timePassed;
};

}  // namespace hc
