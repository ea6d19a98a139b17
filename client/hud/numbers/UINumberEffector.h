// Animates a number that pops up. The owner calls Update() in each frame. When the animation has ended, Update() calls
// the listener, which should destroy the number.
#pragma once

#include <array>
#include <functional>

#include "stage/maths/Vector.h"
#include "stage/objects/Ref.h"
#include "stage/play/Curve.h"

namespace hc {

class SceneObject;

class UINumberEffector {
public:
    using EffectDoneListener = std::function<void(UINumberEffector& effect)>;

    UINumberEffector(SceneObject* target, EffectDoneListener listener);
    virtual ~UINumberEffector() = default;

    virtual void Update(float deltaTime) = 0;
    SceneObject* GetEffectNumber() const;

protected:
    EffectDoneListener m_listener;
    Ref<SceneObject> m_effectNumber;
    float m_time = 0;
};

// Lets the number grow and shrink without moving it.
class UINumberBeatEffector : public UINumberEffector {
public:
    UINumberBeatEffector(SceneObject* target, EffectDoneListener listener, Curve scale);

    void Update(float deltaTime) override;

    float m_sizeMultiplier = 1;

private:
    Curve m_Curve;
};

// The curves of the animation, over time in seconds. The offset curves are speeds, in metres per thirtieth of a second.
struct SpringCurves {
    Curve offsetX{{{1, 1}, {3, 0}}}, offsetY = offsetX;
    Curve scale{{{0, 0}, {3, 40}}};
    Curve red{{{0, 0}, {3, 1}}}, green = red, blue = red;
    Curve alpha{{{1, 1}, {3, 0}}};
};

// Moves the number through the 3D space of the court, and shows it where the camera sees its position. Ends when the
// longest curve has ended.
class UINumberSpringEffector : public UINumberEffector {
public:
    // The number starts at m_numberWorldPos plus `spawnOffset`, plus a random distance of up to `randomRange` to the
    // right and upwards. From there it moves in `direction`: 1 to the right, -1 to the left.
    UINumberSpringEffector(SceneObject* target, EffectDoneListener listener, Vector2 spawnOffset, float randomRange,
                           int direction);

    void Update(float deltaTime) override;

    Vector3 m_numberWorldPos;
    float m_globalNumberSizeAdjust = 1;
    SpringCurves curves;

private:
    float lifeTime() const;

    Vector3 m_spawnOffset;
    int m_iDirection;
};

}  // namespace hc
