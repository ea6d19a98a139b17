// Shows the end of a match. A coroutine takes these steps, and is stopped when the phase is left:
//
//     wait two seconds -> send the result -> banner, poses and camera -> wait for the response -> result screen
//
// Practices and replays have no result screen: the player returns to the hall, the game's main menu. If the platform
// server doesn't respond to the result, although it was sent again, the player is offered a return to the login.
#pragma once

#include <memory>
#include <optional>

#include "base/Routine.h"
#include "client/common/Timer4View.h"
#include "client/hud/states/MatchStateView.h"
#include "stage/objects/Ref.h"

namespace hc {

class MatchResultCameraControl;
class SceneObject;
class Team;
struct SceneEnding;

class MatchStateViewOver : public MatchStateView {
public:
    MatchStateViewOver();
    ~MatchStateViewOver() override;

    void Enter() override;
    void Update(float deltaTime) override;
    void Exit() override;

    // For the guided one-on-one with `enableGuide`: this view sets `m_done` when the ending has been shown, and returns
    // to the hall (the main menu) only after the guide has set `m_canMoveNext`.
    bool enableGuide = false;
    bool m_done = false;
    bool m_canMoveNext = false;

private:
    Routine DelayOver();
    void LoadResultPreResource() const;
    void TrySendMatchResult() const;
    void TraceStatistics() const;
    void ShowEnding();
    void TeamEnding(const Team* team, bool isWinner, const SceneEnding& ending) const;
    Routine TryEnd();
    void OnTimeOut();
    bool isGuidedMatch() const;

    bool m_hasBegun = false;
    RoutineHandle m_ending;
    std::unique_ptr<MatchResultCameraControl> m_matchResultCamCtrl;
    Ref<SceneObject> m_GameOverTip;
    GameUtils::Timer4View _timerTimeOut;
    Team* m_winTeam = nullptr;
    Team* m_loseTeam = nullptr;
    bool isWin = false;
};

}  // namespace hc
