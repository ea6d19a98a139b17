// Activates or deactivates the shade: the object "Mask/AnimatorShader" below the UI's base panel, which is meant to
// block touches. Only scripts activate it. Enabling any LuaComponent deactivates it again. The UI in this repository
// has no such object, so the function does nothing there.
#pragma once

namespace hc::CommonFunction {

void SetAnimatorShade(bool isOn);

}  // namespace hc::CommonFunction
