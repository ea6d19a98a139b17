// Gives the scripts every described class under its name (base/ClassInfo.h), while the first scene shows its bar.
#pragma once

#include <cstdint>
#include <functional>

#include "base/Routine.h"
#include "base/Singleton.h"

namespace hc {

class LuaState;

class LuaBinder : public Singleton<LuaBinder> {
public:
    // Makes the host if there is none, binds, and calls back a frame later.
    Routine Bind(std::function<void()> onComplete = {});

    // At once, whatever that host hasn't got yet.
    void BindTheRest(LuaState& state);

    int32_t loadCount = 0;  // one step for each nine classes
    bool isBinderFish = false;
};

}  // namespace hc
