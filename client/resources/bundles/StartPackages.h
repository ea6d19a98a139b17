// The three bundles that the first scene loads: the scripts, their schema texts, and the tables. Each is nullptr before
// that, and again once its reader has released it. All stay nullptr if the client only uses packaged resources.
#pragma once

#include <memory>

#include "base/Singleton.h"
#include "client/resources/bundles/AssetBundle.h"

namespace hc {

class StartPackages : public Singleton<StartPackages> {
public:
    std::unique_ptr<AssetBundle> luaBundle;     // files such as "assets/tmpcopy/lua_txt/hall/shop.lua.bytes"
    std::unique_ptr<AssetBundle> protoBundle;   // schema texts, named with ".txt"
    std::unique_ptr<AssetBundle> configBundle;  // tables, named without folder and ending
};

}  // namespace hc
