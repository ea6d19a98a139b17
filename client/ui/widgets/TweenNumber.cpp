/*
 * Reads a starting number from the label once, then moves it towards the target in fixed steps.
 * set_targetValue() only starts the count; the text and the event follow from OnFixedStep().
 */
#include "client/ui/widgets/TweenNumber.h"

#include <cmath>

#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/PlainNumber.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Label.h"

namespace hc {

void TweenNumber::set_targetValue(int32_t target) {
    _targetValue = target;
    _playing = true;
}

void TweenNumber::OnStarted() {
    label = object().GetComponentBelow<Label>();
    if (!label) return;
    std::string_view number = label->text();
    if (number.starts_with(prefix)) number.remove_prefix(prefix.size());
    if (number.ends_with(suffix)) number.remove_suffix(suffix.size());
    curValue = ParseOr<float>(PlainNumber(number));
}

void TweenNumber::OnFixedStep(const StageTime& time) {
    if (!_playing) return;
    const auto target = static_cast<float>(_targetValue);
    // The step that reaches the target still counts as playing. The next one finds nothing left,
    // and raises onFinish.
    _playing = curValue < target;
    curValue = _playing ? std::min(curValue + Step(), target) : target;
    Show();
    // Called last, because a handler may set the next target.
    if (!_playing) onFinish();
}

float TweenNumber::Step() const {
    const float rest = static_cast<float>(_targetValue) - curValue;
    // The added 1 keeps EaseIn moving when the share rounds down to 0. From 0 to 100 with 0.1, the
    // first steps are 11 and 9.
    return mode == Mode::Instantly ? rest : mode == Mode::Linear ? updatePerc * 5 : std::trunc(rest * updatePerc) + 1;
}

void TweenNumber::Show() const {
    if (label) label->set_text(Format("{0}{1}{2}", prefix, static_cast<int64_t>(curValue), suffix));
}

}  // namespace hc
