// Teaches one skill: the tomahawk dunk, which can only begin within a band of distances from the basket. The player is
// alone, and every shot goes in. After his first failure, he can shoot only within the band, and time stops there until
// he does. Each stage is reported to the platform server; there is no result.
#pragma once

#include <span>

#include "client/practice/match/MatchPause.h"
#include "client/practice/match/PractiseBehaviour.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

class SkillInstance;

class PractiseBehaviourSkillGuide : public PractiseBehaviour, public IPlayerStateListener {
public:
    enum class Step { Intro, Tutor, Play, Retutor, Praise, Ending, FreePlay };

    Step step() const { return m_step; }
    bool isGuide() const override { return true; }
    void GameUpdate(IM::Number deltaTime) override;
    bool ResetPlayerPos() override;
    IM::PrecNumber AdjustShootRate(Player& shooter, IM::PrecNumber rate) const override { return IM::PrecNumber::one; }
    bool IsCommandValid(Command command) const override;
    void OnExitState(PlayerState* state) override;
    void OnLateUpdate(const StageTime& time) override;

protected:
    void OnFirstStart() override;
    void OnStart() override;

private:
    // Returns the tip with this name. The practice's table row lists its tips as "name:key". Throws MissingError if
    // there is no such tip.
    std::string TipNamed(std::string_view name) const;
    void EnsureTomahawkDunk();
    void ShowIndicators();
    bool IsInBand() const;
    // Returns whether the player has failed, and is now trying again. Always false if the skill has no band.
    bool IsHelped() const { return m_step == Step::Play && m_hasBeenCorrected && outerDist > IM::Number::zero; }

    void Step_Tutor();
    void Step_Play();
    void Step_Retutor();
    void Step_Praise();
    void FillPraise(SceneObject& popup);
    void Step_Ending();
    SceneObject* ShowTipAsExitHint();
    // Shows the template of another screen. Returns nullptr if it lacks one of these parts.
    SceneObject* ShowInstead(std::string_view path, std::span<const char* const> parts, SceneObject& parent);
    void Step_FreePlay();
    void StartOver();
    void Say(std::string_view name) const;
    void SetAreaSpeed(float speed) const;
    void OnTipClick();
    void OnClickButtonBack();
    static void ReturnToHall();

    Step m_step = Step::Intro;
    SkillInstance* m_taught = nullptr;
    IM::Number innerDist, outerDist;
    bool jumped = false;
    bool jumpedInRightArea = false;  // the jump was the tomahawk dunk, which can only begin in the right area
    bool completed = false;
    bool m_hasMissed = false;
    bool m_hasBeenCorrected = false;
    bool m_wasTimeToShoot = false;  // whether he was within the band with the ball in the previous turn
    MatchPause m_pause;
    Ref<SceneObject> circle2, joystickIndicator, tmBackButton, areaIndicator, guideDunk, m_exitHint;
};

}  // namespace hc
