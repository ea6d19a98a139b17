// The shade that blocks touches while a screen's opening animation runs. Each LuaComponent switches the shade off when
// the component is enabled.
#pragma once

namespace hc::CommonFunction {

void SetAnimatorShade(bool isOn);

}  // namespace hc::CommonFunction
