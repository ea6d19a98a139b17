// Views of the two phases that play a cutscene with its own camera: the opening, and after some goals the scorer's
// celebration. After the cutscene's first second, a tap on the screen is sent to the game server, unless other people
// may be watching, too. The tap skips the opening. It skips a celebration only after a dunk from a lob.
#pragma once

#include <optional>

#include "base/Routine.h"
#include "client/hud/input/InputManager.h"
#include "client/hud/states/MatchStateView.h"
#include "client/views/cameras/TrackPlayer.h"

namespace hc {

class CutsceneView : public MatchStateView, public InputManager::IListener {
public:
    void Update(float deltaTime) override;
    void Exit() override;

    void OnClick(int touchId, Vector2 position, bool& pass) override;

protected:
    using MatchStateView::MatchStateView;

    // Loads the cutscene from the XML template "Prefab/Camera/" + id. If it is missing, the returned object has nothing
    // to play.
    TrackPlayer2& LoadCutscene(const std::string& id);
    void ListenForTapSoon();

private:
    Routine RegisterListenerLater(float seconds);
    Routine UnregisterListenerNextFrame();

    std::optional<TrackPlayer2> m_trackPlayer;
    Ref<SceneObject> m_cutscene;
    RoutineHandle m_registering;
};

class MatchStateViewOpening : public CutsceneView {
public:
    MatchStateViewOpening() : CutsceneView(MatchStateType::eOpening) {}

    void Enter() override;
};

class MatchStateViewGoalSpecial : public CutsceneView {
public:
    MatchStateViewGoalSpecial() : CutsceneView(MatchStateType::eGoalSpecial) {}

    void Enter() override;
    void Exit() override;

private:
    Routine LaterPlay();
    void SetPlayerInfoActive(bool isActive) const;
    void ShowBall(bool show) const;

    RoutineHandle showRoutine;
};

}  // namespace hc
