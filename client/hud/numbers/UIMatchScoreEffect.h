// Shows bursts of sparks at the scoreboard of the side that has scored. They come from the object pools, and return
// there when they have ended.
#pragma once

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class GameMatch;
class UBasketball;
class UIMatch;

class UIMatchScoreEffect : public Component {
public:
    // Shows `count` bursts for the side whose player shot or passed the ball last.
    void Play(GameMatch& match, UIMatch& hud, const UBasketball& ball, int count);
    // Shows one burst at a position in the HUD's local space.
    void Burst(const Vector3& place);

private:
    SceneObject* ShowSparks(const std::string& path, const Vector3& place);
};

}  // namespace hc
