// Covers a cut in the match, such as the one after a goal. The last image before the cut lies over the court, but
// behind the HUD. It shrinks to a photo with a cream border and spins away. Then its object is destroyed.
#pragma once

#include <memory>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class Camera;
class Texture;

class FlyingScreenshot : public Component {
public:
    // Takes a screenshot with the camera, and displays it as a child of `screen`. Returns `nullptr` if the program
    // renders nothing.
    static FlyingScreenshot* Take(Camera& camera, SceneObject& screen);

    // Flies past `corner`, an object in a corner of the screen. The flight ends to the right of it if `side` is 1, and
    // to the left of it if `side` is -1.
    void FlyPast(const SceneObject& corner, float side);
    void Vanish();

protected:
    void OnDestroyed() override;

private:
    void Spin(float degrees, float delay);

    std::shared_ptr<Texture> m_texture;
    Subscription m_spun;
};

}  // namespace hc
