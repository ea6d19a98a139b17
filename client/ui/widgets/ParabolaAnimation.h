// Throws a can from some place of the screen onto its child "Cola", and wobbles when that lands.
#pragma once

#include <optional>

#include "base/Event.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class ParabolaAnimation : public Component {
public:
    // From a point of the world. A can that still flies is gone.
    void StartAtPosition(const Vector3& position);
    void Excecute();
    void ExcecuteScale();

    // --- the flight. Times are seconds; for turn and size, 0 leaves what the can's template says.
    float translateStart = 0, translateDuration = 0.5f;
    float factor = 30;  // how hard it falls
    bool doRotation = true;
    float rotateStart = 0, rotateDuration = 0.65f;
    Vector3 startRotation, endRotation;
    bool doScale = true;
    float scaleStart = 0, scaleDuration = 0.2f;
    Vector3 startScale, endScale;
    bool AutoReleaseOnEnd = true;  // the can goes when it lands, and this wobbles

    // --- the wobble
    Vector3 TweenMax = Vector3::one, TweenMin = Vector3::one;
    float NormalScaleToMaxDuration = 0, MaxScaleToMinDuration = 0, MinScaleToNormalDuration = 0;

protected:
    void OnUpdate(const StageTime& time) override;
    void OnDestroyed() override;

private:
    struct Flight {
        double begin;
        Vector3 velocity;
        float gravity;
    };

    void Wobble(int stage);

    Ref<SceneObject> target;
    Vector3 startPosition;
    std::optional<Flight> m_flight;
    Subscription m_wobbled;
};

}  // namespace hc
