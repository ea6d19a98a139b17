// Makes the number in its label count up to a target, in fixed time steps. Counting starts from the number that the
// label shows. If the target is lower, the label shows it without counting.
#pragma once

#include <string>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class Label;

// How a TweenNumber approaches its target.
enum class CountingMode { EaseIn, Linear, Instantly };
HC_ENUM_NAMES(CountingMode, EaseIn, Linear, Instantly)

class TweenNumber : public Component {
public:
    using Mode = CountingMode;

    int32_t targetValue() const { return _targetValue; }
    void set_targetValue(int32_t target);
    float value() const { return curValue; }  // the number that the label shows, with its fraction

    Mode mode = Mode::EaseIn;
    std::string prefix, suffix;
    // EaseIn: the share of the remaining distance that the number covers in each time step. Linear: the number grows by
    // five times this value in each time step.
    float updatePerc = 0.1f;
    Event<> onFinish;

protected:
    void OnStarted() override;
    void OnFixedStep(const StageTime& time) override;

private:
    float Step() const;
    void Show() const;

    Ref<Label> label;
    float curValue = 0;
    int32_t _targetValue = 0;
    bool _playing = false;
};

}  // namespace hc
