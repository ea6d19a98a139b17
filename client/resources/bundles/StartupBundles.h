// The three bundles that the first scene loads: the scripts, their schema texts, and the tables. Each pointer is
// nullptr until its bundle is loaded, and again after the bundle has been read and released. All stay nullptr if the
// scripts and tables come from the packaged resources instead.
#pragma once

#include <memory>

#include "base/Singleton.h"
#include "client/resources/bundles/AssetBundle.h"

namespace hc {

class StartupBundles : public Singleton<StartupBundles> {
public:
    std::unique_ptr<AssetBundle> luaBundle;     // files such as "assets/tmpcopy/lua_txt/hall/shop.lua.bytes"
    std::unique_ptr<AssetBundle> protoBundle;   // schema texts, named with ".txt"
    std::unique_ptr<AssetBundle> configBundle;  // tables, requested by name without folder and extension
};

}  // namespace hc
