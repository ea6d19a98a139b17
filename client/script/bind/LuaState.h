// The one Lua state, and the two doors in its wall. Native code goes in through Protect, which turns a script's error
// into a ScriptError with a traceback; scripts come out through functions that were pushed with PushFunction, which
// turn an exception into a script's error. So no error crosses.
//
// Whoever is inside holds the state, and so a host may be destroyed by one of its own scripts.
#pragma once

#include <lua.hpp>
#include <memory>
#include <string_view>
#include <utility>

#include "client/script/LuaValue.h"
#include "client/script/bind/Listeners.h"

namespace hc {

// The stack of the running coroutine. Whoever has one stands inside a protected call.
struct Stack {
    LuaState& state;
    lua_State* thread;

    operator lua_State*() const { return thread; }
};

// A place in the state's registry.
struct LuaSlot {
    LuaSlot(Stack lua, int index);
    LuaSlot(const LuaSlot&) = delete;
    ~LuaSlot();

    std::weak_ptr<LuaState> state;
    int place;
    int type;
    const void* identity;
};

class LuaState : public std::enable_shared_from_this<LuaState> {
public:
    using Body = int (*)(Stack lua);

    LuaState();
    ~LuaState();
    // The host's; none while there is none.
    static std::shared_ptr<LuaState> Existing();

    // Its references are none from now on. The state itself ends with its last holder.
    void Close() { m_isOpen = false; }
    bool isOpen() const { return m_isOpen; }
    lua_State* mainThread() const { return m_main; }

    // Runs work(Stack) on an empty stack.
    template <class Work>
    void Protect(const Work& work) {
        RunProtected({&work, [](const void* what, Stack lua) { (*static_cast<const Work*>(what))(lua); }});
    }

    // Takes so many values off the stack, which the body finds at Upvalue(1) and so on.
    template <Body body>
    static void PushFunction(Stack lua, int upvalues = 0) {
        lua_pushlightuserdata(lua, &lua.state);
        lua_insert(lua, -upvalues - 1);
        lua_pushcclosure(lua, &Fence<body>, upvalues + 1);
    }
    // The same, as a field of the table on top.
    template <Body body>
    static void SetFunction(Stack lua, const char* name) {
        PushFunction<body>(lua);
        lua_setfield(lua, -2, name);
    }
    static constexpr int Upvalue(int number) { return lua_upvalueindex(number + 1); }

    static void Push(Stack lua, const LuaValue& value);
    static void Push(Stack lua, const LuaReference& reference);
    static LuaValue ValueAt(Stack lua, int index);
    // From there to the top.
    static LuaValues ValuesFrom(Stack lua, int first);

    Listeners listeners;
    std::vector<std::shared_ptr<void>> replaced;  // what tables had before a script gave them something else
    size_t boundClasses = 0;                      // the first so many of ClassInfo::All()

private:
    friend struct LuaSlot;

    struct Job {
        const void* what;
        void (*run)(const void* what, Stack lua);
    };
    // What native code does meanwhile happens on the caller's coroutine, so that a traceback shows the whole way.
    class Visit {
    public:
        Visit(LuaState& state, lua_State* thread) : m_state(state), m_before(std::exchange(state.m_running, thread)) {}
        ~Visit() { m_state.m_running = m_before; }

    private:
        LuaState& m_state;
        lua_State* m_before;
    };

    template <Body body>
    static int Fence(lua_State* thread) {
        try {
            LuaState& state = *static_cast<LuaState*>(lua_touserdata(thread, lua_upvalueindex(1)));
            const Visit visit(state, thread);
            return body({state, thread});
        } catch (const std::exception& exception) {
            PushMessage(thread, exception);
        }
        return lua_error(thread);
    }
    static void PushMessage(lua_State* thread, const std::exception& exception);
    static int RunJob(Stack lua);
    void RunProtected(Job job);

    lua_State* m_main;
    lua_State* m_running;
    int m_traceback = 0;
    int m_runJob = 0;
    int m_depth = 0;
    bool m_isOpen = true;
};

// --- small things that everybody at the stack needs

inline void PushText(lua_State* lua, std::string_view text) {
    lua_pushlstring(lua, text.data() ? text.data() : "", text.size());
}
// Of a string, or of a number, which becomes one in its place. Good while that stays on the stack.
inline std::string_view TextAt(lua_State* lua, int index) {
    size_t size = 0;
    const char* const text = lua_tolstring(lua, index, &size);
    return {text, size};
}
// The index that stays right while the stack grows.
inline int Absolute(lua_State* lua, int index) {
    return index < 0 && index > LUA_REGISTRYINDEX ? lua_gettop(lua) + index + 1 : index;
}
inline void PushAddress(lua_State* lua, const void* address) {
    lua_pushlightuserdata(lua, const_cast<void*>(address));
}
template <class T>
const T& UpvalueAs(lua_State* lua, int number) {
    return *static_cast<const T*>(lua_touserdata(lua, LuaState::Upvalue(number)));
}

// The binder's own values, each under the address of what it belongs to. Recall pushes nothing when there is none.
bool Recall(lua_State* lua, const void* key);
void Remember(lua_State* lua, const void* key);  // the top, which stays

}  // namespace hc
