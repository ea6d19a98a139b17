// The chunk through which native code asks the scripts to open a popup. QXChunkDefine::interfaceForLua() returns it.
// Scripts also call its functions. Those that use the login screen or config tables are registered in the module `app`.
#pragma once

#include <string_view>

#include "client/script/qx/QXContainer.h"

namespace hc {

class InterfaceForLua : public QXSystemBase {
public:
    void ShowPanel(std::string_view name) const { Tell("ShowPanel", name); }
    void ShowPanel(std::string_view name, const LuaValue& parameter) const { Tell("ShowParamPanel", name, parameter); }

    // Whether the phone has a long screen or a notch. Determined only once.
    static bool isFullScreenPhone();
    static int32_t& bFullPhone();  // 0 if not determined yet, 1 for yes, 2 for no
    static bool IsApplicationExit();
};

}  // namespace hc
