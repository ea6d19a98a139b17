// Views of two breaks in play: after an ordinary goal, and at the start of overtime. After a special goal,
// MatchStateViewGoalSpecial plays a cutscene instead.
#pragma once

#include <optional>

#include "client/hud/states/MatchStateView.h"
#include "client/views/cameras/TrackPlayer.h"

namespace hc {

// Shows the scorer after an ordinary goal: when he has landed, the camera comes close, and he plays his two poses.
class MatchStateViewGoal : public MatchStateView {
public:
    MatchStateViewGoal() : MatchStateView(MatchStateType::eGoal) {}

    void Enter() override;
    void Update(float deltaTime) override;
    void Exit() override;

private:
    void PlayFirstPose();
    void PlaySecondPoseWhenDue();

    Ref<PlayerView> m_goalOwnerViewer;
    int m_posesBegun = 0;
};

// Shows the beginning of overtime: the word "draw" during a camera flight, and then the rule of overtime. The rule is
// shown only once in a match.
class MatchStateViewOverTime : public MatchStateView {
public:
    MatchStateViewOverTime() : MatchStateView(MatchStateType::eOverTime) {}

    void Enter() override;
    void Update(float deltaTime) override;
    void Exit() override;

private:
    void ShowDrawMessage();
    void FlyCamera();
    void _ShowRule();
    void RemoveDrawMessage();

    Ref<SceneObject> m_goDrawGameMsg;
    Ref<SceneObject> m_uiOverTime;
    std::optional<TrackPlayer> m_trackPlayer;
    bool m_bPlayOverTime = false;
};

}  // namespace hc
