// Two ways past a defender with the ball. A crossover reads him: while its window is open he is beaten if he moves the
// wrong way, and when it has closed a contest decides. A drive decides everything when it begins.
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

    bool crossed = false;      // won the contest after the window
    bool crossSucess = false;  // the defender was beaten, either way

    // Of this match, for reports.
    int32_t count = 0;
    int32_t defendedCount = 0;          // defenders beaten
    int32_t minFrameCount = INT32_MAX;  // of the clip, in the shortest one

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
    IM::Vector3 targetPos;       // where the clip leads
    bool m_bDefenderOp = false;  // the defender has got his answer
    bool m_bChecked = false;
    IM::Number frameRate;
    IM::Number eventRightHandTime;
    IM::Number eventLeftHandTime;
};

class PlayerState_CutIn : public PlayerState_Skill {
public:
    PlayerState_CutIn(PlayerStateMachine& owner, GameMatch& match) : PlayerState_Skill(owner, match, State::eCutIn) {}
    void OnEnter(PlayerState* lastState) override;

    // The sides are the other way round than in a crossover.
    static IM::Number CalcCrossRate(const Player& crosser, const Player& defender);

private:
    PseudoRandom random;
};

}  // namespace hc
