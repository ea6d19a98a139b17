// The breaks in play and the end of a match.
#pragma once

#include <memory>
#include <vector>

#include "base/Event.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/engine/MatchTasks.h"
#include "matchcore/terms/MatchTypes.h"

namespace hc {

struct GShowAnimData;

// The base class of the two states after a goal. It adds the points, and records whether the goal decided the match.
class MatchStateScored : public MatchState {
public:
    using MatchState::MatchState;

    Player* m_goalOwner = nullptr;  // the scorer

protected:
    void CountGoal();
    // Gives control of the players back to persons and the computer. The other team attacks next, unless the mode's
    // EnableSwitchRole() returns false.
    void LeaveGoal();
};

class MatchStateGoal : public MatchStateScored {
public:
    explicit MatchStateGoal(MatchStateMachine& owner) : MatchStateScored(owner, State::eGoal) {}

    void OnEnter(MatchState* lastState) override;
    void GameUpdate(IM::Number fDeltaTime) override;
    void OnExit() override;
    bool IsCommandValid(Command command) override { return false; }

    bool readyForPlay = false;  // whether the scorer has landed and may celebrate

private:
    IM::Number m_fCurTime;
};

// The state after a goal that the scorer celebrates with a goal show, which is an animation. After a dunk from a lob,
// the scorer can end the show with a touch of the screen. After other goals, inputs are ignored during the show.
class MatchStateGoalSpecial : public MatchStateScored {
public:
    explicit MatchStateGoalSpecial(MatchStateMachine& owner) : MatchStateScored(owner, State::eGoalSpecial) {}

    void OnEnter(MatchState* lastState) override;
    void OnExit() override;
    void MatchBegin();

    IM::Number waitTime = IM::Number::Parts(1, 500);
    IM::Number duration = IM::Number::FromInt(5);
    bool waitUntil = false;  // whether the goal show has begun; it begins waitTime seconds after the goal
    const GShowAnimData* animationData = nullptr;
    std::vector<Player*> m_teamMates;          // team-mates of the scorer
    std::vector<Player*> m_defenderTeamMates;  // team-mates of the scorer's defender

private:
    void ChooseShow();

    std::vector<Subscription> m_inputs;
};

// The shot clock ran out, or a bull fight's free throw took too long: the ball goes to the other side.
class MatchStateFoul : public MatchState {
public:
    explicit MatchStateFoul(MatchStateMachine& owner) : MatchState(owner, State::eFoul) {}

    void OnEnter(MatchState* lastState) override;
    void GameUpdate(IM::Number fDeltaTime) override;
    bool IsCommandValid(Command command) override { return false; }

private:
    // Seconds waited. If a foul ends early, this isn't reset, so the next foul is shorter.
    IM::Number m_timeCounter;
    MatchRole m_homeTeamMatchRole = MatchRole::eNone;
};

// In a bull fight, the free throw that decides who attacks first.
class MatchStateFreeThrowStart : public MatchState {
public:
    explicit MatchStateFreeThrowStart(MatchStateMachine& owner) : MatchState(owner, State::eFreeThrowStart) {}

    void OnEnter(MatchState* lastState) override;
    void OnExit() override;
    bool IsCommandValid(Command command) override { return command == Command::Shoot; }

private:
    Player* m_thrower = nullptr;
    bool roleForbiddenPickup = false;  // the thrower's m_alwaysForbiddenPickup before the throw
};

class MatchStateOverTime : public MatchState {
public:
    explicit MatchStateOverTime(MatchStateMachine& owner) : MatchState(owner, State::eOverTime) {}

    void OnEnter(MatchState* lastState) override;
    void GameUpdate(IM::Number fDeltaTime) override;
    void OnExit() override;

private:
    std::unique_ptr<MatchTimer> m_timer;
};

class MatchStateOver : public MatchState {
public:
    static constexpr IM::Number DELAY_TIME = IM::Number::FromInt(2);

    explicit MatchStateOver(MatchStateMachine& owner) : MatchState(owner, State::eOver) {}

    void OnEnter(MatchState* lastState) override;
    bool IsCommandValid(Command command) override { return false; }

    // Takes balls and players out of play. Called automatically after DELAY_TIME, which is match time. If no more
    // turns arrive before that, match time stands still, so call this function directly.
    void Over();

    bool endingPlaying = false;  // whether the result may be shown; set by Over()
};

}  // namespace hc
