/*
 * Lua functions are turned into Scheduler callbacks here, so that scripts can add, find and remove
 * timers and updators. Add and With each take a Scheduler method as a template argument and hand
 * it what CallbackOf builds. A removal builds its callback afresh, so it has to be given the
 * function that was added.
 */
#include "base/ClassInfo.h"
#include "client/common/Scheduler.h"
#include "client/script/DescribeScript.h"
#include "client/script/LuaValue.h"

namespace hc {

namespace {

// A script's timer is identified by the function that it calls.
Scheduler::Callback CallbackOf(const LuaFunction& function) {
    // The lambda holds its own copy of the LuaFunction, since the reference may be gone when the
    // timer fires.
    return {function.identity(), nullptr, [function] { function.Call(); }};
}

template <auto add, class Period>
void Add(Scheduler& scheduler, Period period, bool loop, const LuaFunction& function) {
    (scheduler.*add)(period, loop, CallbackOf(function));
}

template <auto use>
auto With(Scheduler& scheduler, const LuaFunction& function) {
    return (scheduler.*use)(CallbackOf(function));
}

}  // namespace

void DescribeScheduler() {
    ClassInfo::Describe<Scheduler>("Scheduler")
        .Function<&Add<&Scheduler::AddFrame, uint32_t>>("AddFrame")
        .Function<&Add<&Scheduler::AddTimer, float>>("AddTimer")
        .Function<&Add<&Scheduler::AddUnscaleTimer, float>>("AddUnscaleTimer")
        .Function<&With<&Scheduler::AddUpdator>>("AddUpdator")
        .Function<&With<&Scheduler::RemoveFrame>>("RemoveFrame")
        .Function<&With<&Scheduler::RemoveTimer>>("RemoveTimer")
        .Function<&With<&Scheduler::RemoveUnScaleTimer>>("RemoveUnScaleTimer")
        .Function<&With<&Scheduler::RemoveUpdator>>("RemoveUpdator")
        .Function<&With<&Scheduler::CheckIsExists>>("CheckIsExists")
        .HC_FUNCTIONS(Scheduler, ClearUpdator, ClearAll);
}

}  // namespace hc
