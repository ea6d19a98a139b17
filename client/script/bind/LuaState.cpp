/*
 * Runs native work in protected Lua calls and moves values and errors across the boundary.
 * RunProtected passes a job's address to RunJob on the running coroutine, and a failure returns as
 * a ScriptError with the text that AddTraceback has built. PushMessage prepares exceptions of
 * native functions for the opposite way. A LuaSlot holds a Lua object in the registry, so that a
 * LuaValue can refer to it between calls.
 */
#include "client/script/bind/LuaState.h"

#include "client/script/LuaScriptMgr.h"

namespace hc {

namespace {

// The limit for nested calls between native code and Lua. Lua limits only its own stack, but these calls also use the
// native one.
constexpr int kDeepestCall = 100;
constexpr std::string_view kTracebackMark = "\nstack traceback:";

// Adds a traceback to an error's message, unless a nested protected call has already done so.
int AddTraceback(lua_State* lua) {
    if (!lua_isstring(lua, 1) && !(luaL_callmeta(lua, 1, "__tostring") && lua_isstring(lua, -1))) {
        luaL_where(lua, 2);
        lua_pushfstring(lua, "an error that is a %s", luaL_typename(lua, 1));
        lua_concat(lua, 2);
    }
    if (TextAt(lua, -1).find(kTracebackMark) == std::string_view::npos) {
        luaL_traceback(lua, lua, lua_tostring(lua, -1), 1);
    }
    return 1;
}

}  // namespace

LuaSlot::LuaSlot(Stack lua, int index)
    : state(lua.state.weak_from_this()), type(lua_type(lua, index)), identity(lua_topointer(lua, index)) {
    lua_pushvalue(lua, index);
    place = luaL_ref(lua, LUA_REGISTRYINDEX);
}

LuaSlot::~LuaSlot() {
    // The lock fails once the state's destruction has begun, and its registry needs no cleaning
    // then.
    if (const auto living = state.lock()) luaL_unref(living->m_running, LUA_REGISTRYINDEX, place);
}

LuaState::LuaState() : m_main(luaL_newstate()), m_running(m_main) {
    if (!m_main) throw ScriptError("There is no memory for the scripts.");
    lua_pushcfunction(m_main, &AddTraceback);
    m_traceback = luaL_ref(m_main, LUA_REGISTRYINDEX);
    // RunJob is wrapped like any native function for scripts, so an exception in a job becomes a
    // Lua error before it can reach lua_pcall.
    PushFunction<&RunJob>({*this, m_main});
    m_runJob = luaL_ref(m_main, LUA_REGISTRYINDEX);
}

LuaState::~LuaState() {
    lua_close(m_main);
}

std::shared_ptr<LuaState> LuaState::Existing() {
    const LuaScriptMgr* const host = LuaScriptMgr::Instance();
    return host ? host->lua() : nullptr;
}

int LuaState::RunJob(Stack lua) {
    const Job& job = *static_cast<const Job*>(lua_touserdata(lua, 1));
    lua_settop(lua, 0);
    job.run(job.what, lua);
    return 0;
}

void LuaState::RunProtected(Job job) {
    if (m_depth >= kDeepestCall) throw Error("stack overflow: scripts and native code call each other without end");
    // The job may release the host's reference, and the state is still used after the call.
    const std::shared_ptr<LuaState> held = shared_from_this();
    lua_State* const thread = m_running;
    const int top = lua_gettop(thread);
    lua_rawgeti(thread, LUA_REGISTRYINDEX, m_traceback);
    lua_rawgeti(thread, LUA_REGISTRYINDEX, m_runJob);
    lua_pushlightuserdata(thread, &job);
    ++m_depth;
    // The handler lies just above the old top: with `top` 3 it is at 4, RunJob at 5 and the job at
    // 6.
    const bool hasFailed = lua_pcall(thread, 1, 0, top + 1) != 0;
    --m_depth;
    // The text is copied before the stack is reset, because it belongs to the Lua string there.
    const std::string message(hasFailed ? TextAt(thread, -1) : "");
    lua_settop(thread, top);
    if (hasFailed) throw ScriptError(message);
}

// Pushes the exception's message, preceded by the file and line of the calling script. A ScriptError already contains
// them.
void LuaState::PushMessage(lua_State* thread, const std::exception& exception) {
    std::string place;
    lua_Debug frame;
    const bool hasPlace = dynamic_cast<const ScriptError*>(&exception) != nullptr;
    // Level 0 is the native function itself. A native frame has line -1, so for a call through
    // pcall the loop passes pcall at level 1 and takes the script at level 2.
    for (int level = 1; !hasPlace && place.empty() && lua_getstack(thread, level, &frame); ++level) {
        lua_getinfo(thread, "Sl", &frame);
        if (frame.currentline > 0) place = Format("{0}:{1}: ", std::string_view(frame.short_src), frame.currentline);
    }
    PushText(thread, place + exception.what());
}

void LuaState::Push(Stack lua, const LuaValue& value) {
    if (const bool* const boolean = value.boolean()) return lua_pushboolean(lua, *boolean);
    if (const double* const number = value.number()) return lua_pushnumber(lua, *number);
    if (const std::string* const text = value.text()) return PushText(lua, *text);
    if (const auto* const reference = std::get_if<LuaReference>(&value.m_value)) return Push(lua, *reference);
    lua_pushnil(lua);
}

// Pushes the referenced object, or nil if the reference is empty or belongs to the state of an earlier host.
void LuaState::Push(Stack lua, const LuaReference& reference) {
    if (reference.state().get() != &lua.state) return lua_pushnil(lua);
    lua_rawgeti(lua, LUA_REGISTRYINDEX, reference.m_slot->place);
}

LuaValue LuaState::ValueAt(Stack lua, int index) {
    switch (lua_type(lua, index)) {
        case LUA_TNONE:
        case LUA_TNIL:
            return {};
        case LUA_TBOOLEAN:
            return lua_toboolean(lua, index) != 0;
        case LUA_TNUMBER:
            return lua_tonumber(lua, index);
        case LUA_TSTRING:
            return TextAt(lua, index);
        default:
            LuaValue value;
            // Tables, functions, userdata and coroutines stay in Lua, and the slot keeps them from
            // being collected.
            value.m_value.emplace<LuaReference>().m_slot = std::make_shared<const LuaSlot>(lua, index);
            return value;
    }
}

LuaValues LuaState::ValuesFrom(Stack lua, int first) {
    LuaValues values;
    for (int index = first; index <= lua_gettop(lua); ++index) values.push_back(ValueAt(lua, index));
    return values;
}

bool PushFromRegistry(lua_State* lua, const void* key) {
    PushAddress(lua, key);
    lua_rawget(lua, LUA_REGISTRYINDEX);
    if (!lua_isnil(lua, -1)) return true;
    lua_pop(lua, 1);
    return false;
}

void StoreInRegistry(lua_State* lua, const void* key) {
    PushAddress(lua, key);
    // lua_rawset needs the key below the value and pops both, so a copy goes on top and the
    // original stays.
    lua_pushvalue(lua, -2);
    lua_rawset(lua, LUA_REGISTRYINDEX);
}

}  // namespace hc
