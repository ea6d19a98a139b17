#include "stage/play/Tween.h"

#include "stage/maths/Maths.h"
#include "stage/objects/StageTime.h"

namespace hc {

namespace {

float Bounce(float t) {
    // The curve consists of four parabolas, like a ball that bounces three times, each time less high.
    constexpr float kHeight = 7.5625f;
    constexpr float kWidth = 2.75f;
    for (const auto& [end, middle, ground] : {std::array{1.0f, 0.0f, 0.0f}, std::array{2.0f, 1.5f, 0.75f},
                                              std::array{2.5f, 2.25f, 0.9375f}, std::array{2.75f, 2.625f, 0.984375f}}) {
        if (t * kWidth <= end) return kHeight * (t - middle / kWidth) * (t - middle / kWidth) + ground;
    }
    return 1;
}

}  // namespace

float Eased(Ease ease, float t) {
    const float left = 1 - t;
    switch (ease) {
        case Ease::Linear:
            return t;
        case Ease::In:
            return t * t;
        case Ease::Out:
            return 1 - left * left;
        case Ease::InOut:
            return t * t * (3 - 2 * t);
        case Ease::BackOut:
            return 1 - left * left * (2.7f * left - 1.7f);
        case Ease::BounceOut:
            return Bounce(t);
    }
    return t;
}

void Tween::Play(bool forward) {
    m_isForward = forward;
    set_enabled(true);
}

void Tween::ResetToBeginning() {
    m_wait = delay;
    set_progress(m_isForward ? 0 : 1);
}

void Tween::set_progress(float progress) {
    m_progress = Clamp01(progress);
    Show(Eased(ease, m_progress));
}

void Tween::OnEnabled() {
    m_wait = delay;
    set_progress(m_progress);
}

void Tween::OnUpdate(const StageTime& time) {
    auto seconds = static_cast<float>(ignoresTimeScale ? time.realDelta : time.delta);
    if (m_wait > 0) {
        m_wait -= seconds;
        if (m_wait > 0) return;
        seconds = -m_wait;
    }
    Move(duration > 0 ? seconds / duration : 1);
}

void Tween::Move(float step) {
    const float next = m_progress + (m_isForward ? step : -step);
    if (style == TweenStyle::Loop) {
        set_progress(next - std::floor(next));
    } else if (style == TweenStyle::PingPong) {
        // `way` runs from 0 to 2: forward up to 1, then back. fmod() is for a long frame, which may cover several
        // repetitions.
        const float way = std::fmod((m_isForward ? m_progress : 2 - m_progress) + step, 2.0f);
        m_isForward = way < 1;
        set_progress(m_isForward ? way : 2 - way);
    } else {
        set_progress(next);
        if (m_isForward ? next >= 1 : next <= 0) Finish();
    }
}

void Tween::Finish() {
    // Disables the tween before the handlers run, because a handler may play it again.
    set_enabled(false);
    Tween* const outer = std::exchange(s_current, this);
    try {
        onFinished();
        finishCalls();
    } catch (...) {
        s_current = outer;
        throw;
    }
    s_current = outer;
}

}  // namespace hc
