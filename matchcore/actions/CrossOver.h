// The crossover and the drive: two ways for a player with the ball to get past his defender. During a crossover's time
// window, the defender is beaten if he moves the wrong way; after the window, a contest decides. A drive is decided
// when it begins.
#pragma once

#include "matchcore/players/PlayerState.h"
#include "matchcore/terms/PseudoRandom.h"

namespace hc {

class PlayerState_CrossOver : public PlayerState_Skill {
public:
    enum class CrossDir : int32_t { None, Left, Right };

    PlayerState_CrossOver(PlayerStateMachine& owner, GameMatch& match)
        : PlayerState_Skill(owner, match, State::eCrossOver) {}
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    static IM::Number CalcCrossRate(const Player& crosser, const Player& defender);

    bool crossed = false;      // result of the last ContestDefender(); a new crossover doesn't reset this
    bool crossSucess = false;  // this crossover has beaten the defender

    // Statistics of this match, for reports.
    int32_t count = 0;
    int32_t defendedCount = 0;          // defenders beaten
    int32_t minFrameCount = INT32_MAX;  // length of the shortest crossover, in frames of its clip

protected:
    void _OnActionDone() override;
    Name _OnIntepretAction(Name lHandActionId, Name rHandActionId) const override;

private:
    bool _ValidDefender(const Player* defender) const;
    void ReadDefender(Player& defender);
    void ContestDefender(Player& defender);
    void BeatDefender(Player& defender, bool isDown);
    void _DoDefenseCross(Player& defender);

    CrossDir m_crossDir = CrossDir::None;
    IM::Vector3 targetPos;       // where the player will be when the clip ends
    bool m_bDefenderOp = false;  // the outcome against this defender is decided
    bool m_bChecked = false;
    IM::Number frameRate;
    IM::Number eventRightHandTime;
    IM::Number eventLeftHandTime;
};

class PlayerState_CutIn : public PlayerState_Skill {
public:
    PlayerState_CutIn(PlayerStateMachine& owner, GameMatch& match) : PlayerState_Skill(owner, match, State::eCutIn) {}
    void OnEnter(PlayerState* lastState) override;

    // Returns the success rate of a drive. Strangely, it rises with the defender's steal attribute, and falls with the
    // crosser's control. The success rate of a crossover does the opposite.
    static IM::Number CalcCrossRate(const Player& crosser, const Player& defender);

private:
    PseudoRandom random;
};

}  // namespace hc
