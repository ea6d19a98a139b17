// Leads something of its object from one value to another: position, size, colour (Tweens.h has the kinds). It plays
// while it is on, shows its first value at once, and switches itself off when it has arrived.
//
// In code, one call is enough; a tween of that kind that the object has already is used again and starts anew:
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
// How far it is by then; both from 0 to 1, but BackOut swings over its end.
float Eased(Ease ease, float progress);

enum class TweenStyle { Once, Loop, PingPong };
HC_ENUM_NAMES(TweenStyle, Once, Loop, PingPong)

class Tween : public Component {
public:
    float duration = 1;  // seconds
    float delay = 0;     // before it moves, each time when it is switched on
    Ease ease = Ease::Linear;
    TweenStyle style = TweenStyle::Once;
    int group = 0;  // for whoever plays several together
    bool ignoresTimeScale = false;

    Event<> onFinished;
    BoundCalls finishCalls;  // after it, as its template says
    // The one whose end is being told; none at other times.
    static Tween* current() { return s_current; }

    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    // Goes on from where it is, and switches it on.
    void Play(bool forward);
    bool isForward() const { return m_isForward; }
    // Back to where it starts in its direction. It goes on playing if it does.
    void ResetToBeginning();

    // From 0 at `from` to 1 at `to`, before easing.
    float progress() const { return m_progress; }
    void set_progress(float progress);

protected:
    void OnEnabled() override;
    void OnUpdate(const StageTime& time) override;

    // Shows the value that lies so far between the two.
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
