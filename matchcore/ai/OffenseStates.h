// AI states of an attacker. AI_Positioning moves him, and decides whether he shoots, passes, crosses over or goes on
// dribbling when he has the ball. AI_PickAndRoll sets a screen for a team-mate.
#pragma once

#include "base/Name.h"
#include "matchcore/ai/AIState.h"

namespace hc {

struct RoadPathSector;

// The state in which an attacker spends most of his time. Without the ball he wanders between the sectors that suit his
// position. With it he dribbles towards the basket in short steps. He decides what to do after each step, and when he
// has run into a rival.
class AI_Positioning : public AIState {
public:
    explicit AI_Positioning(AISystem& system);
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnTick() override;
    void OnPlayerCollided(Player* colPlayer) override;

    bool makePolicyImmediately = false;  // whether to decide on entry, and not only on arrival
    bool unreasonable = false;           // whether to drive straight to the rim

private:
    // ---- choosing a target
    IM::Vector3 ChooseTarget();
    IM::Vector3 GetPositionWithBall(bool moveHori);
    IM::Vector3 GetPositionForPickAndRoll(const Player& ballOwner) const;
    IM::Vector3 GetPositionWithOutBall();
    const RoadPathSector* FindSectorNear(const RoadPathSector& base);
    void GoToNextSector();
    void WatchStandingStill(IM::Number fDeltaTime);

    // ---- choosing an action
    void CheckBall();
    void Offense();
    void CrossOver();
    void HelpBallOwner();
    void ConsiderCutIn();
    Player* FindCallingPerson() const;
    bool IsDefended() const;

    bool arriveFirstTarget = false;  // he has reached a target, or may decide without one
    bool iscollided = false;         // he has run into a rival
    bool positionForPR = false;      // the next target is a position for a screen
    bool lastWithBall = false;
    IM::Vector3 lastPosition;
    IM::Number stillTime;      // seconds for which he has stood still; reset when he moves or enters this state
    const Name m_sectorLabel;  // name of his target sector, for the debug view
};

// Sets a screen for the holder of the ball.
class AI_PickAndRoll : public AIState {
public:
    explicit AI_PickAndRoll(AISystem& system);
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

private:
    void CastSkill();
    void OnTimer();
    void Exit();

    MatchTimer timer;  // checks every 0.3 seconds whether the screen is still useful
};

}  // namespace hc
