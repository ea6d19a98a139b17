// The view of the mode in which two sides race for markers on the floor. It shows the current marker, and three lamps
// under each score. Each marker that a side takes lights one of its lamps. The third marker brings a ball, and the
// side's lamps go out when it shoots or loses this ball.
#pragma once

#include "client/views/modes/MatchView_MiniGame.h"
#include "matchcore/engine/modes/GameMatch_GrabPoint.h"

namespace hc {

class MatchView_GrabPoint : public MatchView_MiniGame, public Onlooker<IGrabPointListener> {
public:
    explicit MatchView_GrabPoint(GameMatch_GrabPoint& match) : MatchView_MiniGame(match), m_race(match) {}

    void OnCreatePoint(const IM::Vector3& position) override;
    void OnGrabPoint(GrabPointRole role) override;
    void OnResetPoint(GrabPointRole role) override;
    void OnEnterState(MatchState* lastState, MatchState* state) override;

protected:
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void CreateCustomGUI() override;
    void OnDestroy() override;

private:
    static void UpdateSignal(const SceneObject* signal, uint32_t pointNum);
    void RemovePoint();

    GameMatch_GrabPoint& m_race;
    Ref<SceneObject> homePointSignal;  // lamps of the local player's side
    Ref<SceneObject> clientPointSignal;
    Ref<SceneObject> curPoint;
};

}  // namespace hc
