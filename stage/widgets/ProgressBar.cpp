/*
 * Shows a value from 0 to 1 as the visible part of a fill and the place of a thumb, and turns
 * touches back into such a value. set_value() updates the picture before it notifies listeners.
 * ScrollBar has its own Show(), in which the fill keeps its length and the value moves it along
 * the bar.
 */
#include "stage/widgets/ProgressBar.h"

#include <cmath>
#include <utility>

#include "stage/objects/SceneObject.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Widget.h"

namespace hc {

void ProgressBar::set_value(float value) {
    value = Clamp01(value);
    // With 5 steps, 0.3 becomes round(1.2) / 4 = 0.25. With 0 or 1 steps the value isn't rounded.
    if (steps > 1) value = std::round(value * static_cast<float>(steps - 1)) / static_cast<float>(steps - 1);
    if (value == m_value) return;
    m_value = value;
    Show();
    // Restored below, so a listener that sets another bar doesn't lose the current one.
    ProgressBar* const before = std::exchange(s_current, this);
    onChange(value);
    changeCalls();
    s_current = before;
}

void ProgressBar::Show() {
    ShowPart(0, m_value);
}

void ProgressBar::ShowPart(float from, float to) {
    // Mirrors the part: 0 to 0.3 becomes 0.7 to 1. exchange() returns the old `to` while storing
    // the new one.
    if (isReversed()) from = 1 - std::exchange(to, 1 - from);
    if (fill) fill->set_drawRegion(isVertical() ? Vector4{0, from, 1, to} : Vector4{from, 0, to, 1});
    const Widget* const bar = thumb ? (fill ? fill.get() : object().GetComponent<Widget>()) : nullptr;
    if (!bar) return;
    // The thumb's local position is relative to its parent, so the bar is mapped there.
    const Rect room = MapRect(bar->rect(), bar->transform(), thumb->parent() ? &thumb->parent()->transform : nullptr);
    const float end = isReversed() ? from : to;
    Vector3 place = thumb->transform.localPosition();
    (isVertical() ? place.y : place.x) =
        isVertical() ? room.bottom + room.height() * end : room.left + room.width() * end;
    thumb->transform.set_localPosition(place);
}

// Moves the thumb if the bar's length has changed, as when the screen is resized.
void ProgressBar::OnLayout() {
    if (!thumb || !fill) return;
    const auto length = static_cast<float>(isVertical() ? fill->height() : fill->width());
    if (length == m_length) return;
    m_length = length;
    Show();
}

float Slider::TouchedPart() const {
    const UICamera* const camera = UICamera::Current();
    const Widget* const bar = fill ? fill.get() : object().GetComponent<Widget>();
    if (!camera || !bar) return value();
    const Vector3 point =
        bar->transform().ToLocal(camera->PointOnPlane(camera->lastTouchPosition(), bar->transform().position()));
    const Rect room = bar->rect();
    const float part = isVertical() ? (point.y - room.bottom) / std::max(room.height(), 1.0f)
                                    : (point.x - room.left) / std::max(room.width(), 1.0f);
    // May lie outside 0 to 1 if the finger leaves the bar; set_value() clamps the result.
    return isReversed() ? 1 - part : part;
}

void Slider::OnPress(bool isDown) {
    if (isDown) FollowTouch();
}

void ScrollBar::set_barSize(float size) {
    size = std::clamp(size, 0.05f, 1.0f);
    if (m_barSize == size) return;
    m_barSize = size;
    Show();
}

void ScrollBar::Show() {
    const float from = value() * (1 - m_barSize);
    ShowPart(from, from + m_barSize);
}

// If the finger presses the bar beside the fill, the fill jumps, so that its centre is under the finger.
void ScrollBar::OnPress(bool isDown) {
    if (!isDown) return;
    // Distance from the fill's start to the finger. With value 0.5 and size 0.2 the fill starts at
    // 0.4; a finger at 0.45 gives 0.05, and FollowTouch() gets 0.4 / 0.8 = 0.5 again, so nothing
    // jumps.
    m_dragOffset = TouchedPart() - value() * (1 - m_barSize);
    if (m_dragOffset < 0 || m_dragOffset > m_barSize) m_dragOffset = m_barSize / 2;
    FollowTouch();
}

void ScrollBar::FollowTouch() {
    // A fill of size 1 has no room to move, and the division would be by zero.
    if (m_barSize < 1) set_value((TouchedPart() - m_dragOffset) / (1 - m_barSize));
}

}  // namespace hc
