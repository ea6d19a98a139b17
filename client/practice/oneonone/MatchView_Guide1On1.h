// The view of the guided one-on-one. It shows the match like any other, and explains each step with a line of dialogue,
// a tip, or a ring on a button. It pauses the match while the player reads, and in two steps it controls the opponent.
#pragma once

#include "base/Event.h"
#include "client/practice/match/MatchPause.h"
#include "client/views/MatchView.h"
#include "matchcore/terms/Command.h"

namespace hc {

class GameMatch_Guide1ON1;
class GuideTip;
class UIPlayPlot;
enum class GuideStep1ON1 : uint32_t;

class MatchView_Guide1On1 : public MatchView {
public:
    explicit MatchView_Guide1On1(GameMatch_Guide1ON1& match);

    bool EnableCheckBallTip() const override;
    bool EnableMatchTips() const override { return true; }
    bool EnableAssistTips() const override;
    bool EnableHoldShootTip() const override { return EnableAssistTips(); }

    void OnBegin() override;
    void OnEnterState(MatchState* lastState, MatchState* state) override;
    void OnGrabBall(UBasketball* ball, bool bCatch) override;

protected:
    void OnDestroy() override;
    void CreateCustomGUI() override;

private:
    void OnStepForward(GuideStep1ON1 step);
    void ExplainTipOff();
    void AskForJump();
    Routine ExplainShotClock();
    Routine AskForShot(std::string tip, GuideStep1ON1 step);
    void ExplainDefence();
    void AskForDefence();
    Routine LeadToLooseBall();
    Routine EndGuideWhenDone();

    // Pauses the match, hides the count-down, shows a line of dialogue, and calls `then` when the player has read it.
    // Doesn't end the pause.
    void Say(int side, const Player& speaker, const std::string& name, std::function<void()> then);
    // Shows a tip, and hides the previous one. `isLarge` selects the large design, for exclamations.
    void ShowTip(const std::string& name, bool isLarge = false);
    void HideTips();
    // Highlights a button, and pauses the match until it is pressed.
    void WaitForButton(Command command, std::function<void()> then);
    void HighlightTime(bool on);
    void DestroyIndicator();

    GameMatch_Guide1ON1& m_guide;
    Ref<GuideTip> _guideTipLarge, _guideTipSmall;
    Ref<UIPlayPlot> _dialog;
    Ref<SceneObject> _goBallIndicator, _goArrowLineEffect;
    Subscription m_shot;
    MatchPause m_pause;
};

}  // namespace hc
