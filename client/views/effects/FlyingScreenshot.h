// The cut from a show back to the match: the show's last picture covers the court, but not the HUD, shrinks to a print
// with a cream edge, and spins away. Its object ends with the spin.
#pragma once

#include <memory>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class Camera;
class Texture;

class FlyingScreenshot : public Component {
public:
    // None where nothing is drawn.
    static FlyingScreenshot* Take(Camera& camera, SceneObject& screen);

    // `side` is 1 to end right of the corner, -1 for left of it.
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
