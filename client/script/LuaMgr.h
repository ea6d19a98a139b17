// Starts the scripts: first the host, then the files that every screen counts on.
#pragma once

#include "base/Routine.h"
#include "base/Singleton.h"
#include "client/script/LuaValue.h"

namespace hc {

class LuaMgr : public Singleton<LuaMgr> {
public:
    // Makes the host if there is none.
    void Init();
    // The same over some frames, on the Scheduler; it also runs "System/Main.lua".
    void init1();
    // Tells the scripts the length of a fixed step.
    void SetFixedDelta() const;

    bool isInited = false;

private:
    Routine initDoFile();
    void RunPrelude();

    LuaTable tblTime;
    LuaFunction funcSetFixedDelta;
};

}  // namespace hc
