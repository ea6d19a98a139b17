/*
 * Rounds the remaining time up to whole seconds and writes it to both faces of the clock, the
 * hidden one too, so RightOrLeft() can swap them without a redraw.
 */
#include "client/hud/boards/UTimeCounter24.h"

#include <cmath>

#include "client/common/Geometry.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "stage/widgets/Label.h"

namespace hc {

void UTimeCounter24::UpdateTime(float time, bool invalidate) {
    // Going from 23.4 to 23.1 leaves the rounded value at 24 and redraws nothing; the number
    // becomes 23 when the time reaches 23.0. _preTime is stored in either case.
    const bool isNewSecond = std::ceil(std::exchange(_preTime, time)) != std::ceil(time);
    if (!isNewSecond && !invalidate) return;
    // The modulo limits the number to 59, and max() turns a negative time into 0.
    const int seconds = std::max(static_cast<int>(std::ceil(time)) % 60, 0);
    SetTimeLabel(GameUtils::GetComponentInChild<Label>(object().FindDeep("S1"), "S1_E"), seconds);
    SetTimeLabel(GameUtils::GetComponentInChild<Label>(object().FindDeep("S2"), "S2_E"), seconds);
}

void UTimeCounter24::SetTimeLabel(Label* label, int seconds) {
    if (!label) return;
    const bool isUrgent = seconds <= 3;
    label->set_colour(isUrgent ? GameUtils::red : Colour());
    label->set_effect(isUrgent ? TextEffect::Outline : TextEffect::None);
    label->set_effectColour(Colour());
    label->set_text(std::to_string(seconds));
}

void UTimeCounter24::RightOrLeft(bool isRight) {
    if (GlobalConst::GIS_RECORD_VEDIO_HIDE_PART()) return;
    if (SceneObject* const face = object().FindDeep("S1")) face->SetActive(isRight);
    if (SceneObject* const face = object().FindDeep("S2")) face->SetActive(!isRight);
}

}  // namespace hc
