/*
 * Counts down in fixed steps and redraws every digit after each step, even while stopped, so a
 * time set from outside appears without a further call. To start a countdown, set a positive time
 * and clear the stop flag.
 */
#include "client/ui/widgets/UTimeCounter.h"

#include <array>

#include "base/Format.h"
#include "client/common/Geometry.h"
#include "client/common/Hierarchy.h"
#include "stage/widgets/Sprite.h"

namespace hc {

void UTimeCounter::OnFixedStep(const StageTime& step) {
    if (!stop && time > 0) {
        time -= step.seconds();
        // Set before the event, so a handler can set a new time and clear stop to begin the next
        // countdown.
        stop = time <= 0;
        if (stop) OnTimeUp();
    }
    Draw();
}

void UTimeCounter::Draw() const {
    // The last step can take the time below zero, which would give negative digits.
    const float left = std::max(time, 0.0f);
    const int whole = static_cast<int>(left);
    const bool isNearEnd = whole < 10;
    const int front = isNearEnd ? whole : whole / 60;
    // 75 seconds give 1 and 15, drawn as 01:15. Near the end, 9.25 seconds give 9 and 25, drawn as
    // 09.25.
    const int back = isNearEnd ? static_cast<int>((left - static_cast<float>(whole)) * 100) : whole % 60;
    const auto part = [&](std::string_view name) {
        auto* const sprite = GameUtils::FindComponent<Sprite>(&object(), name);
        if (sprite) sprite->set_colour(isNearEnd ? GameUtils::red : Colour());
        return sprite;
    };
    const std::array<std::pair<std::string_view, int>, 4> digits = {
        {{"M1", front / 10}, {"M2", front % 10}, {"S1", back / 10}, {"S2", back % 10}}};
    for (const auto& [name, digit] : digits) {
        Sprite* const sprite = part(name);
        if (!sprite) continue;
        sprite->set_spriteName(Format("gameInterface_figure_white{0}", digit));
        sprite->MakePixelPerfect();
        if (name.starts_with('S')) sprite->transform().set_localScale(Vector3::one * (isNearEnd ? 0.7f : 1));
    }
    for (const std::string_view name : {"dot", "colon"}) {
        Sprite* const sign = part(name);
        if (!sign) continue;
        sign->MakePixelPerfect();
        // Exactly one sign is active: the dot near the end, the colon before.
        sign->object().SetActive(isNearEnd == (name == "dot"));
    }
}

}  // namespace hc
