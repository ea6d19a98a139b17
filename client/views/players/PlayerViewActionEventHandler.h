// Receives the events of a player's clips, which call these functions by name, and plays sounds for some of them. It is
// a component of his model.
#pragma once

#include "client/ui/audio/MatchSoundPlayer.h"
#include "stage/objects/SceneObject.h"

namespace hc {

class PlayerViewActionEventHandler : public Component {
public:
    void OnBallGrounded() {
        if (IsBallDown()) PlaySound(MatchSoundEvent::BallOnGround);
    }
    void OnLeaveGround() {}  // the engine raises an event of its own for this
    void OnBlock() { PlaySound(MatchSoundEvent::Block); }

private:
    // Returns whether the ball is near the floor. Only then is a reported bounce real: while the player catches or
    // passes, the dribbling clip moves only his legs, but still reports bounces.
    bool IsBallDown() const {
        constexpr float kNearFloor = 0.3f;
        const SceneObject* const ball = object().Find("root/ball");
        return ball && ball->transform.position().y < kNearFloor;
    }
    // Plays a sound, unless there is a match that hasn't begun: its models already move behind the loading screen,
    // while it loads and while it waits for the other players.
    static void PlaySound(MatchSoundEvent sound);
};

}  // namespace hc
