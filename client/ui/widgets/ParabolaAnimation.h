// Throws a drink can from a point on the screen to the child "Cola". When the can lands, this object wobbles.
#pragma once

#include <optional>

#include "base/Event.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class ParabolaAnimation : public Component {
public:
    // Throws a can from a position in world space. A can that is still flying is destroyed.
    void StartAtPosition(const Vector3& position);

    void Excecute();
    void ExcecuteScale();

    // --- the can's flight. Times are in seconds. A rotation or scale of 0 stands for the value in the can's template.
    float translateStart = 0, translateDuration = 0.5f;
    float factor = 30;  // strength of gravity
    bool doRotation = true;
    float rotateStart = 0, rotateDuration = 0.65f;
    Vector3 startRotation, endRotation;
    bool doScale = true;
    float scaleStart = 0, scaleDuration = 0.2f;
    Vector3 startScale, endScale;
    bool AutoReleaseOnEnd = true;  // whether the drink can is destroyed when it lands, and this object wobbles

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
