/*
 * Turns the remaining match time into the label's text. Each finite time reaches the listeners as
 * elapsed time, but the label is rewritten only when a new second begins, when hundredths are
 * shown, or when nothing has been drawn yet.
 */
#include "client/hud/boards/TimerBoard.h"

#include <cmath>

#include "base/Format.h"
#include "client/common/Geometry.h"
#include "client/common/Hierarchy.h"
#include "client/hud/HudParts.h"
#include "stage/widgets/Label.h"

namespace hc {

void TimerBoard::OnCreated() {
    timeLab = GameUtils::GetComponentInChild<Label>(&object(), "Time");
    // SetTimeLabColor() replaces the effect in the red phase and needs this one to restore it.
    if (timeLab) m_usualEffect = timeLab->effect();
}

void TimerBoard::UpdateTime(float time) {
    time = std::max(time, 0.0f);
    if (std::isinf(time)) return;
    const bool isNewSecond = std::floor(std::exchange(_preTime, time)) != std::floor(time);
    // The first finite time becomes the start, so a clock first set to 180 reports 30 at 150.
    if (beginTime < 0) beginTime = time;
    OnPassTimeCallBack(beginTime - time);

    const bool showsHundredths = isChronograph && time < CHANGE_COLOR_TIME;
    if (!timeLab || !(isNewSecond || showsHundredths || invalidate)) return;
    // Above ten seconds the time is rounded up: 65.2 becomes 66 and reads 01:06. From ten down it
    // is cut off, so 9.5 reads 00:09, or 09:50 with hundredths.
    const auto whole = static_cast<uint32_t>(time > CHANGE_COLOR_TIME ? std::ceil(time) : time);
    const uint32_t left = showsHundredths ? whole : whole / 60 % 100;
    const uint32_t right = showsHundredths ? static_cast<uint32_t>(time * 100) % 100 : whole % 60;
    timeLab->set_text(Format("{0:D2}:{1:D2}", left, right));
    SetTimeLabColor(time);
    invalidate = false;
}

void TimerBoard::SetTimeLabColor(float time) {
    if (!timeLab) return;
    const bool isUrgent = time <= CHANGE_COLOR_TIME;
    timeLab->set_colour(isUrgent ? GameUtils::red : Colour());
    // Red digits get an outline, because they are hard to read on the dark board.
    timeLab->set_effect(isUrgent ? TextEffect::Outline : m_usualEffect);
}

void TimerBoard::SetVisible(bool visible) {
    for (const std::string_view digit :
         {"MinutesTens", "MinutesUnits", "Colon", "SecondsTens", "SecondsUnits", "Time"}) {
        ShowPart(object(), digit, visible);
    }
    ShowPart(object(), "Infinity", !visible);
}

void TimerBoard::set_backgroundVisible(bool visible) {
    ShowPart(object(), "BG", visible);
}

}  // namespace hc
