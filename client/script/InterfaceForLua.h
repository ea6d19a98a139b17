// The chunk through which native code asks the scripts to open a screen: QXChunkDefine::interfaceForLua(). What it
// answers the scripts about higher rooms is added to its description in `app`.
#pragma once

#include <string_view>

#include "client/script/qx/QXContainer.h"

namespace hc {

class InterfaceForLua : public QXSystemBase {
public:
    void ShowPanel(std::string_view name) const { Tell("ShowPanel", name); }
    void ShowPanel(std::string_view name, const LuaValue& parameter) const { Tell("ShowParamPanel", name, parameter); }

    // A long screen, or one with a notch. Decided once.
    static bool isFullScreenPhone();
    static int32_t& bFullPhone();  // 0 undecided, 1 it is, 2 it is not
    static bool IsApplicationExit();
};

}  // namespace hc
