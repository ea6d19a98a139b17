// Lets the number in its label count up to a target, in fixed steps. It starts from what the label says; a target below
// that is shown at once.
#pragma once

#include <string>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class Label;

// TweenNumber::Mode
enum class CountingMode { EaseIn, Linear, Instantly };
HC_ENUM_NAMES(CountingMode, EaseIn, Linear, Instantly)

class TweenNumber : public Component {
public:
    using Mode = CountingMode;

    int32_t targetValue() const { return _targetValue; }
    void set_targetValue(int32_t target);

    Mode mode = Mode::EaseIn;
    std::string prefix, suffix;
    float updatePerc = 0.1f;  // the share of the rest that a step takes; a linear step is five times this number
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
