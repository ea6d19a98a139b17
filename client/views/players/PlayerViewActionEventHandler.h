// Stands on a player's model, where the events of his clips call it by name: some of them are heard.
#pragma once

#include "client/common/ClientStatus.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "stage/objects/SceneObject.h"

namespace hc {

class PlayerViewActionEventHandler : public Component {
public:
    void OnBallGrounded() {
        if (IsBallDown()) Hear(MatchSoundEvent::BallOnGround);
    }
    void OnLeaveGround() {}  // the match tells of that by itself
    void OnBlock() { Hear(MatchSoundEvent::Block); }

private:
    // While he catches or passes, only his legs follow the clip that tells of the bounce.
    bool IsBallDown() const {
        constexpr float kNearFloor = 0.3f;
        const SceneObject* const ball = object().Find("root/ball");
        return ball && ball->transform.position().y < kNearFloor;
    }
    // Behind the loading screen the models move already.
    static void Hear(MatchSoundEvent sound) {
        if (ClientStatus::Instance().curClientState != ClientState::gameLoading)
            MatchSoundPlayer::Instance().PlaySound(sound);
    }
};

}  // namespace hc
