/*
 * Starts the script host if needed, then runs the prelude, which the synchronous start and the
 * start across frames share. The prelude also fetches the references that SetFixedDelta() uses.
 */
#include "client/script/LuaMgr.h"

#include "client/common/Scheduler.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "stage/objects/World.h"

namespace hc {

// Checks the host instead of `isInited`, because a restart creates a new host, which must be started, too.
void LuaMgr::Init() {
    LuaScriptMgr& host = QXChunkDefine::scripts();
    if (!host.isStarted()) host.Start();
    RunPrelude();
}

void LuaMgr::init1() {
    Scheduler::Instance().StartRoutine(initDoFile());
}

Routine LuaMgr::initDoFile() {
    if (!QXChunkDefine::scripts().isStarted()) {
        co_await NextFrame();
        Routine start = QXChunkDefine::scripts().StartAcrossFrames();
        co_await std::move(start);
    }
    RunPrelude();
}

void LuaMgr::RunPrelude() {
    isInited = true;
    QXChunkDefine::scripts().DoString(
        "require 'common/functions'\n"
        "require 'pbc/protobuf'\n"
        "parser = require 'pbc/parser'\n"
        "require 'Custom/Common/Common'\n");
    // Fetched anew on each start, because references into a closed state test as false.
    tblTime = ScriptTable("Time");
    funcSetFixedDelta = tblTime["SetFixedDelta"].function();
}

void LuaMgr::SetFixedDelta() const {
    // The table goes first, as in Time:SetFixedDelta(...). Before the prelude has run, the
    // function is empty and nothing happens.
    funcSetFixedDelta.Call(tblTime, World::Instance().fixedDelta);
}

}  // namespace hc
