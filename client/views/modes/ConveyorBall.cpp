/*
 * Moves the balls by setting the time of their clips by hand, and manages them as a queue. Each
 * ball refers to the one in front and stays at least ballInterval behind it. When DestroyFront()
 * removes the oldest ball, the next one may run to the end of its clip, and the others move up.
 */
#include "client/views/modes/ConveyorBall.h"

#include "base/Format.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/ClipPlayer.h"
#include "stage/widgets/Sprite.h"

namespace hc {

void ConveyorBall::Roll(float seconds) {
    ClipPlayer* const player = object().GetComponent<ClipPlayer>();
    ClipState* const clip = player ? player->Find("Conveyor") : nullptr;
    if (!clip) return;

    // If the ball in front is at 2 seconds, this one may reach 2 - 0.43 = 1.57.
    const float limit = prev ? prev->m_time - ballInterval : clip->clip->length;
    // The outer maximum keeps a ball from moving backwards. If the ball in front is only at 0.2,
    // the limit is -0.23, and a new ball waits at 0.
    m_time = std::max(m_time, std::min(m_time + seconds, limit));
    // The clip must play to have an effect, but m_time alone decides its position, so its own
    // speed is 0.
    clip->speed = 0;
    if (!clip->isPlaying()) player->Play(clip->name);
    clip->time = m_time;
}

ConveyorBelt::ConveyorBelt(ConveyorBall& model) : firstBall(model) {
    model.object().SetActive(false);
}

ConveyorBelt::~ConveyorBelt() {
    while (!ballQ.empty()) DestroyFront();
}

void ConveyorBelt::AddNewBall(bool special) {
    if (!firstBall) return;
    SceneObject& copy =
        InstantiateAs(Format("Ball{0}", currIndex++), firstBall->object(), firstBall->object().parent());
    ConveyorBall& ball = *copy.GetComponent<ConveyorBall>();
    if (!ballQ.empty()) ball.prev = ballQ.back();
    if (auto* const sprite = copy.GetComponentBelow<Sprite>(Inactive::Include)) {
        sprite->set_spriteName(special ? ball.specialBallSprite : ball.normalBallSprite);
    }
    ballQ.emplace_back(ball);
    // Shown only now, when its sprite and its link to the ball in front are set.
    copy.SetActive(true);
}

void ConveyorBelt::DestroyFront() {
    if (ballQ.empty()) return;
    if (ballQ.front()) ballQ.front()->object().Destroy();
    ballQ.pop_front();
}

}  // namespace hc
