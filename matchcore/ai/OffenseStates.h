// AI states of an attacker: how he moves when there is nothing better to do, and how he sets a screen for a team-mate.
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

    bool makePolicyImmediately = false;  // decide on entry, and not only on arrival
    bool unreasonable = false;           // drive straight at the rim

private:
    // ---- where to go
    IM::Vector3 ChooseTarget();
    IM::Vector3 GetPositionWithBall(bool moveHori);
    IM::Vector3 GetPositionForPickAndRoll(const Player& ballOwner) const;
    IM::Vector3 GetPositionWithOutBall();
    const RoadPathSector* FindSectorNear(const RoadPathSector& base);
    void GoToNextSector();
    void WatchStandingStill(IM::Number fDeltaTime);

    // ---- what to do
    void CheckBall();
    void Offense();
    void CrossOver();
    void HelpBallOwner();
    void ConsiderCutIn();
    Player* FindCallingPerson() const;
    bool IsDefended() const;

    bool arriveFirstTarget = false;  // he has reached a target, or may decide without one
    bool iscollided = false;         // he has run into a rival
    bool positionForPR = false;      // the next target is a place for a screen
    bool lastWithBall = false;
    IM::Vector3 lastPosition;
    IM::Number stillTime;   // seconds since he last got anywhere; kept for the choice of the next target
    const Name m_toSector;  // name under which a view finds the sector that he goes to
};

// Stands in the way of the man who guards the ball.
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
