// Bursts of sparks at the score board of the side that has scored. They come from the pools, and go back there when
// they have died out.
#pragma once

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class GameMatch;
class UBasketball;
class UIMatch;

class UIMatchScoreEffect : public Component {
public:
    // For the side whose player touched the ball last.
    void Play(GameMatch& match, UIMatch& hud, const UBasketball& ball, int count);
    // At a place of the HUD that it stands on.
    void Burst(const Vector3& place);

private:
    SceneObject* ShowSparks(const std::string& path, const Vector3& place);
};

}  // namespace hc
