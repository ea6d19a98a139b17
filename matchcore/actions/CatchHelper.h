// Makes a player catch what is thrown to him: picks the pose when the ball leaves the passer, and starts the clip in
// the update from which it will meet the ball.
#pragma once

#include "base/Name.h"
#include "matchcore/fixmath/Vector3.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

class Player;
class UBasketball;

class CatchHelper {
public:
    explicit CatchHelper(Player& player);

    // The ball leaves the passer.
    void OnPass(const UBasketball& ball);
    void Update(IM::Number deltaTime);
    // Where the ball would be caught, and after what time, if the clip began now. False when the clip doesn't say.
    bool GetCatchAnimBeginPos(Name anim, IM::Vector3& pos, IM::Number& eventTime) const;
    bool isJumpCatch() const { return _isJumpCatch; }

    bool enabled = true;
    core::AnimType catchAnimType{};  // the pose, by the clips of the catch state

private:
    core::AnimType _DetermineCatchPose(const UBasketball& ball) const;
    IM::Number _CalcAnimBeginTime(Name anim, const UBasketball& ball, IM::Number& eventTime) const;

    Player& _player;
    const IM::Number missCatchProb;  // of a far throw that isn't caught clean
    bool _bDetermineAnimType = false;
    bool _isJumpCatch = false;  // for a far throw
};

}  // namespace hc
