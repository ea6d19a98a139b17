// Turns the end of play into the end of the match. One routine leads through it, and ends when the phase is left:
//
//     two seconds -> the result goes to the server -> banner, poses and camera -> the answer -> the result screen
//
// A practice and a replay have no result, and go straight back to the hall. When no answer comes, though the session has
// asked again and again, it offers the way to the login.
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

    // For the tutorial's match while its guide is on: that waits for `m_done`, says its last words, and then lets the
    // player go by `m_canMoveNext`.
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
