// Makes a player catch a pass: chooses his pose by the direction of the ball, and starts the clip just in time.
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

    // Called when the ball leaves the passer.
    void OnPass(const UBasketball& ball);
    void Update(IM::Number deltaTime);
    // Finds where the ball would be caught, and after how many seconds, if the clip began now. False if the clip has no
    // key frame for the catch, or no position for the hands.
    bool GetCatchAnimBeginPos(Name anim, IM::Vector3& pos, IM::Number& eventTime) const;
    bool isJumpCatch() const { return _isJumpCatch; }

    bool enabled = true;
    core::AnimType catchAnimType{};  // the pose: a key of m_mapAnimType in the catch state

private:
    core::AnimType _DetermineCatchPose(const UBasketball& ball) const;
    IM::Number _CalcAnimBeginTime(Name anim, const UBasketball& ball, IM::Number& eventTime) const;

    Player& _player;
    const IM::Number missCatchProb;  // probability of dropping a far throw that isn't caught cleanly
    bool _bDetermineAnimType = false;
    bool _isJumpCatch = false;  // he jumps to catch the ball, because it is a far throw
};

}  // namespace hc
