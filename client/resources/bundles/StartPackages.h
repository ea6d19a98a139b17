// The three packages that the first scene loads for those who start after it: the script host, the scripts' schema and
// the table registry. Each is none before that, after its reader has let go of it, and in a client that runs from the
// packaged resources alone.
#pragma once

#include <memory>

#include "base/Singleton.h"
#include "client/resources/bundles/AssetBundle.h"

namespace hc {

class StartPackages : public Singleton<StartPackages> {
public:
    std::unique_ptr<AssetBundle> luaBundle;     // "assets/tmpcopy/lua_txt/hall/shop.lua.bytes"
    std::unique_ptr<AssetBundle> protoBundle;   // the name, and ".txt"
    std::unique_ptr<AssetBundle> configBundle;  // bare names
};

}  // namespace hc
