// How a popped number moves. Its owner moves it on in each frame, and hears when it is done: again and again, until he
// stops.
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

// Grows and shrinks in its place.
class UINumberBeatEffector : public UINumberEffector {
public:
    UINumberBeatEffector(SceneObject* target, EffectDoneListener listener, Curve scale);

    void Update(float deltaTime) override;

    float m_sizeMultiplier = 1;

private:
    Curve m_Curve;
};

// All over seconds. The offsets are speeds: metres in a thirtieth of a second.
struct SpringCurves {
    Curve offsetX{{{1, 1}, {3, 0}}}, offsetY = offsetX;
    Curve scale{{{0, 0}, {3, 40}}};
    Curve red{{{0, 0}, {3, 1}}}, green = red, blue = red;
    Curve alpha{{{1, 1}, {3, 0}}};
};

// Drifts through the court's space, as the match's camera sees it, for as long as its longest curve.
class UINumberSpringEffector : public UINumberEffector {
public:
    // It begins up to `randomRange` right of and above `spawnOffset`; `direction` is 1 to the right, or -1.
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
