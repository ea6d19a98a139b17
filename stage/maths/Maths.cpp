#include "stage/maths/Maths.h"

namespace hc {

bool IsNearlyEqual(float a, float b) {
    return std::abs(a - b) <= std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 1e-7f);
}

float MoveTowards(float from, float to, float maxStep) {
    if (std::abs(to - from) <= maxStep) return to;
    return from + std::copysign(maxStep, to - from);
}

float DeltaAngle(float from, float to) {
    const float delta = std::remainder(to - from, 360.0f);
    return delta == -180 ? 180 : delta;
}

// The exact solution of a critically damped spring over one step, so that the frame rate makes no difference.
float SmoothDamp(float from, float to, float& velocity, float smoothTime, float deltaTime) {
    if (deltaTime <= 0) return from;
    const float stiffness = 2 / std::max(smoothTime, 0.0001f);
    const float distance = from - to;
    const float decay = std::exp(-stiffness * deltaTime);
    const float push = (velocity + stiffness * distance) * deltaTime;
    velocity = (velocity - stiffness * push) * decay;
    const float result = to + (distance + push) * decay;
    if (distance != 0 && (result - to) * distance < 0) {  // an old velocity would carry it past the target
        velocity = 0;
        return to;
    }
    return result;
}

float SmoothDampAngle(float from, float to, float& velocity, float smoothTime, float deltaTime) {
    return SmoothDamp(from, from + DeltaAngle(from, to), velocity, smoothTime, deltaTime);
}

}  // namespace hc
