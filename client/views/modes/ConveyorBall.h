// The queue of balls on a storm mode's HUD. The animation clip "Conveyor" moves each ball until it reaches the exit or
// the ball in front. The conveyor's XML template has one ball. ConveyorBelt hides it, and shows copies of it.
#pragma once

#include <deque>
#include <string>

#include "stage/objects/Component.h"

namespace hc {

class ConveyorBall : public Component {
public:
    std::string normalBallSprite;
    std::string specialBallSprite;
    float animSpeed = 1;
    // Distance between waiting balls, as a time difference in the clip "Conveyor", in seconds.
    float ballInterval = 0.43f;

    float time() const { return m_time; }
    Ref<ConveyorBall> prev;  // the ball in front

protected:
    void OnEnabled() override { Roll(0); }
    void OnUpdate(const StageTime& time) override { Roll(time.seconds() * animSpeed); }

private:
    void Roll(float seconds);

    float m_time = 0;
};

class ConveyorBelt {
public:
    explicit ConveyorBelt(ConveyorBall& model);
    ~ConveyorBelt();

    void AddNewBall(bool special);
    void DestroyFront();

private:
    Ref<ConveyorBall> firstBall;
    std::deque<Ref<ConveyorBall>> ballQ;  // oldest first
    uint32_t currIndex = 0;
};

}  // namespace hc
