// The shade that keeps fingers off the screens while one of them flies in. Each scripted object lifts it.
#pragma once

namespace hc::CommonFunction {

void SetAnimatorShade(bool isOn);

}  // namespace hc::CommonFunction
