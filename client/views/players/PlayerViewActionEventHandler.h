// Stands on a player's model, where the events of his clips call it by name: some of them are heard.
#pragma once

#include "client/ui/audio/MatchSoundPlayer.h"
#include "stage/objects/Component.h"

namespace hc {

class PlayerViewActionEventHandler : public Component {
public:
    void OnBallGrounded() { MatchSoundPlayer::Instance().PlaySound(MatchSoundEvent::BallOnGround); }
    void OnLeaveGround() { MatchSoundPlayer::Instance().PlaySound(MatchSoundEvent::LeaveGround); }
    void OnBlock() { MatchSoundPlayer::Instance().PlaySound(MatchSoundEvent::Block); }
};

}  // namespace hc
