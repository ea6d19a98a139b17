// Covers the cut from a show back to the match. The show's last picture lies over the court, but behind the HUD. It
// shrinks to a photo with a cream border and spins away; then its object is destroyed.
#pragma once

#include <memory>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class Camera;
class Texture;

class FlyingScreenshot : public Component {
public:
    // Takes a picture with the camera and puts it on the screen. Returns `nullptr` if the program draws nothing.
    static FlyingScreenshot* Take(Camera& camera, SceneObject& screen);

    // Flies to a corner of the screen, and ends right of it if `side` is 1, left of it if `side` is -1.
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
