// Makes all classes that are registered for reflection (base/ClassInfo.h) available to scripts, while the first scene
// shows its progress bar.
#pragma once

#include <cstdint>
#include <functional>

#include "base/Routine.h"
#include "base/Singleton.h"

namespace hc {

class LuaState;

class LuaBinder : public Singleton<LuaBinder> {
public:
    // Binds all classes, and calls back a frame later. Creates the script host if there is none.
    Routine Bind(std::function<void()> onComplete = {});

    // Immediately binds all classes that `state` doesn't have yet.
    void BindTheRest(LuaState& state);

    int32_t loadCount = 0;      // progress: one step for every nine classes
    bool isBinderFish = false;  // "finish": Bind() has ended
};

}  // namespace hc
