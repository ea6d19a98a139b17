// The only Lua state, and the boundary between Lua and native code, where errors are converted. Native code uses the
// state only in Protect(), which turns a Lua error into a ScriptError with a traceback. Scripts call native functions
// that were pushed with PushFunction(), which turns an exception into a Lua error.
//
// The state is kept alive while it is in use, so a script may destroy its own host.
#pragma once

#include <lua.hpp>
#include <memory>
#include <string_view>
#include <utility>

#include "client/script/LuaValue.h"
#include "client/script/bind/Listeners.h"

namespace hc {

// The stack of the running coroutine. It is only available in a protected call.
struct Stack {
    LuaState& state;
    lua_State* thread;

    operator lua_State*() const { return thread; }
};

// A value that is kept in Lua's registry.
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
    // Returns the state of the script host, or nullptr if there is no host.
    static std::shared_ptr<LuaState> Existing();

    // Makes all references to the state's values test as false. The state is freed when its last user releases it.
    void Close() { m_isOpen = false; }
    bool isOpen() const { return m_isOpen; }
    lua_State* mainThread() const { return m_main; }

    // Calls work(Stack) with an empty stack. Throws ScriptError if it fails.
    template <class Work>
    void Protect(const Work& work) {
        RunProtected({&work, [](const void* what, Stack lua) { (*static_cast<const Work*>(what))(lua); }});
    }

    // Pushes `body` as a Lua function. Takes its upvalues off the stack, and `body` finds them at Upvalue(1) and so on.
    template <Body body>
    static void PushFunction(Stack lua, int upvalues = 0) {
        lua_pushlightuserdata(lua, &lua.state);
        lua_insert(lua, -upvalues - 1);
        lua_pushcclosure(lua, &Trampoline<body>, upvalues + 1);
    }
    // Stores `body` as a Lua function in a field of the table on top of the stack.
    template <Body body>
    static void SetFunction(Stack lua, const char* name) {
        PushFunction<body>(lua);
        lua_setfield(lua, -2, name);
    }
    static constexpr int Upvalue(int number) { return lua_upvalueindex(number + 1); }

    static void Push(Stack lua, const LuaValue& value);
    static void Push(Stack lua, const LuaReference& reference);
    static LuaValue ValueAt(Stack lua, int index);
    // Returns the values from the index `first` to the top of the stack.
    static LuaValues ValuesFrom(Stack lua, int first);

    Listeners listeners;
    std::vector<std::shared_ptr<void>> replaced;  // old values that scripts have replaced in config tables
    // Scripts can use the records that they have looked up as long as this object exists. See DetachRecords().
    std::unique_ptr<Referable> recordAccess = std::make_unique<Referable>();
    size_t boundClasses = 0;  // the number of classes in ClassInfo::All() that are bound

private:
    friend struct LuaSlot;

    struct Job {
        const void* what;
        void (*run)(const void* what, Stack lua);
    };
    // Makes the caller's coroutine the running one during a native function, so that a traceback shows the calls in
    // this coroutine.
    class Visit {
    public:
        Visit(LuaState& state, lua_State* thread) : m_state(state), m_before(std::exchange(state.m_running, thread)) {}
        ~Visit() { m_state.m_running = m_before; }

    private:
        LuaState& m_state;
        lua_State* m_before;
    };

    template <Body body>
    static int Trampoline(lua_State* thread) {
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

// --- helpers for the stack

inline void PushText(lua_State* lua, std::string_view text) {
    lua_pushlstring(lua, text.data() ? text.data() : "", text.size());
}
// Returns the text of a string. A number is converted to a string in place. The text is valid while the value stays on
// the stack.
inline std::string_view TextAt(lua_State* lua, int index) {
    size_t size = 0;
    const char* const text = lua_tolstring(lua, index, &size);
    return {text, size};
}
// Converts an index that counts from the top to one that remains valid when the stack grows.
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

// These keep the binder's own values in Lua's registry, with an address as the key. PushFromRegistry() pushes the
// value, or returns false if there is none.
bool PushFromRegistry(lua_State* lua, const void* key);
void StoreInRegistry(lua_State* lua, const void* key);  // stores the value on top of the stack, which stays there

}  // namespace hc
