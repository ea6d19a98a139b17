// Starts the scripts: first the script host, then the files that every screen needs.
#pragma once

#include "base/Routine.h"
#include "base/Singleton.h"
#include "client/script/LuaValue.h"

namespace hc {

class LuaMgr : public Singleton<LuaMgr> {
public:
    // Starts the scripts synchronously. Creates the script host if there is none.
    void Init();
    // Starts the scripts over several frames, on the Scheduler. Also runs "System/Main.lua".
    void init1();
    // Passes the length of a fixed time step to the scripts.
    void SetFixedDelta() const;

    bool isInited = false;

private:
    Routine initDoFile();
    void RunPrelude();

    LuaTable tblTime;
    LuaFunction funcSetFixedDelta;
};

}  // namespace hc
