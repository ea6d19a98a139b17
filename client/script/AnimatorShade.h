// The shade that blocks touches while a screen's opening animation runs. Each scripted object switches it off when it
// is enabled.
#pragma once

namespace hc::CommonFunction {

void SetAnimatorShade(bool isOn);

}  // namespace hc::CommonFunction
