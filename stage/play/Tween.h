// Changes a property of its object, such as position, size or colour, from one value to another. Tweens.h has a class
// for each property. A tween plays while it is enabled, immediately shows its first value, and disables itself at the
// end.
//
// In code, one call is enough. If the object already has a tween of that class, it is restarted:
//
//     TweenScale::Begin(button, 0.2f, Vector3::one * 1.2f).ease = Ease::BackOut;
#pragma once

#include "base/EnumNames.h"
#include "base/Event.h"
#include "stage/objects/BoundCalls.h"
#include "stage/objects/Component.h"

namespace hc {

enum class Ease { Linear, In, Out, InOut, BackOut, BounceOut };
HC_ENUM_NAMES(Ease, Linear, In, Out, InOut, BackOut, BounceOut)
// Turns linear progress into eased progress. Both run from 0 to 1, but BackOut goes beyond 1 before it returns there.
float Eased(Ease ease, float progress);

enum class TweenStyle { Once, Loop, PingPong };
HC_ENUM_NAMES(TweenStyle, Once, Loop, PingPong)

class Tween : public Component {
public:
    float duration = 1;  // seconds
    float delay = 0;     // seconds before it moves, each time it is enabled
    Ease ease = Ease::Linear;
    TweenStyle style = TweenStyle::Once;
    int group = 0;  // any number, by which code can choose the tweens that it plays
    bool ignoresTimeScale = false;

    Event<> onFinished;
    BoundCalls finishCalls;  // called after onFinished; set in XML templates
    // Returns the tween whose onFinished or finishCalls are being called, otherwise nullptr.
    static Tween* current() { return s_current; }

    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    // Enables the tween, which goes on from its current progress.
    void Play(bool forward);
    bool isForward() const { return m_isForward; }
    // Sets the progress back to the start: to `from`, or to `to` if the tween plays in reverse. A tween that is playing
    // continues from there.
    void ResetToBeginning();

    // Progress before easing: 0 at `from`, 1 at `to`.
    float progress() const { return m_progress; }
    void set_progress(float progress);

protected:
    void OnEnabled() override;
    void OnUpdate(const StageTime& time) override;

    // Called to show the value at `part` of the way between `from` and `to`; does nothing by default.
    virtual void Show(float part) {}

private:
    void Move(float step);
    void Finish();

    float m_progress = 0;
    float m_wait = 0;
    bool m_isForward = true;
    static inline Tween* s_current = nullptr;
};

}  // namespace hc
