// The tween classes. Each changes one property of its object between `from` and `to`.
#pragma once

#include "stage/maths/Colour.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/Tween.h"

namespace hc {

template <class Kind, class V>
class TweenOf : public Tween {
public:
    V from = {};
    V to = {};

    // Returns the object's current value.
    V value() const { return Kind::Get(object()); }

    // Plays from the object's current value to `target`.
    static Kind& Begin(SceneObject& object, float seconds, V target) {
        const V now = Kind::Get(object);
        Kind& tween = object.GetOrAdd<Kind>();
        tween.from = now;
        tween.to = target;
        tween.duration = seconds;
        tween.style = TweenStyle::Once;
        tween.PlayForward();
        tween.ResetToBeginning();
        return tween;
    }

protected:
    void Show(float part) override { Kind::Set(object(), Mix(from, to, part)); }

private:
    // Unlike Lerp(), these functions don't clamp `part`, because it goes beyond 1 with Ease::BackOut.
    static float Mix(float a, float b, float part) { return a + (b - a) * part; }
    static Vector3 Mix(const Vector3& a, const Vector3& b, float part) { return a + (b - a) * part; }
    static Colour Mix(const Colour& a, const Colour& b, float part) {
        return {Mix(a.r, b.r, part), Mix(a.g, b.g, part), Mix(a.b, b.b, part), Mix(a.a, b.a, part)};
    }
};

class TweenPosition : public TweenOf<TweenPosition, Vector3> {
public:
    static Vector3 Get(const SceneObject& object) { return object.transform.localPosition(); }
    static void Set(SceneObject& object, const Vector3& value) { object.transform.set_localPosition(value); }
};

class TweenScale : public TweenOf<TweenScale, Vector3> {
public:
    TweenScale() { from = to = Vector3::one; }
    static Vector3 Get(const SceneObject& object) { return object.transform.localScale(); }
    static void Set(SceneObject& object, const Vector3& value) { object.transform.set_localScale(value); }
};

// Changes the Euler angles, so that the object can turn round more than once.
class TweenRotation : public TweenOf<TweenRotation, Vector3> {
public:
    static Vector3 Get(const SceneObject& object) { return object.transform.localEulerAngles(); }
    static void Set(SceneObject& object, const Vector3& value) { object.transform.set_localEulerAngles(value); }
};

// Changes the alpha of the object's panel, widget or renderer.
class TweenAlpha : public TweenOf<TweenAlpha, float> {
public:
    TweenAlpha() { from = to = 1; }
    static float Get(const SceneObject& object);
    static void Set(SceneObject& object, float value);
};

// Changes the colour of the object's widget or renderer.
class TweenColour : public TweenOf<TweenColour, Colour> {
public:
    static Colour Get(const SceneObject& object);
    static void Set(SceneObject& object, const Colour& value);
};

// Changes the width of the object's widget.
class TweenWidth : public TweenOf<TweenWidth, float> {
public:
    TweenWidth() { from = to = 100; }
    static float Get(const SceneObject& object);
    static void Set(SceneObject& object, float value);
};

}  // namespace hc
