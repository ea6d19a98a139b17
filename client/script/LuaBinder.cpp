/*
 * Binds the registered classes to a Lua state in one go. The state itself counts its bound
 * classes, so a repeated call continues where the last one ended.
 */
#include "client/script/LuaBinder.h"

#include "base/Debug.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/bind/Classes.h"
#include "client/script/bind/Records.h"
#include "client/script/qx/QXChunkDefine.h"

namespace hc {

Routine LuaBinder::Bind(std::function<void()> onComplete) {
    isBinderFish = false;
    Debug::Log("Bind begin");
    BindTheRest(*QXChunkDefine::scripts().lua());
    co_await NextFrame();
    Debug::Log("Bind end");
    isBinderFish = true;
    if (onComplete) onComplete();
}

void LuaBinder::BindTheRest(LuaState& state) {
    constexpr size_t kClassesOfAStep = 9;
    const std::vector<const ClassInfo*>& classes = ClassInfo::All();
    state.Protect([&](Stack lua) {
        // Records are bound only before the first class. The count rises before BindClass() runs,
        // so a class that fails isn't tried again.
        if (state.boundClasses == 0) BindRecords(lua);
        while (state.boundClasses < classes.size()) BindClass(lua, *classes[state.boundClasses++]);
    });
    // Rounds down: 100 bound classes give 11.
    loadCount = static_cast<int32_t>(state.boundClasses / kClassesOfAStep);
}

}  // namespace hc
