// Switches the shade on or off: the object "Mask/AnimatorShader" below the UI's base panel, meant to block touches.
// Only scripts switch the shade on. Enabling any LuaComponent switches it off again. Does nothing if there is no such
// object, as in our own UI.
#pragma once

namespace hc::CommonFunction {

void SetAnimatorShade(bool isOn);

}  // namespace hc::CommonFunction
