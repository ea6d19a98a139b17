// The script host: it owns the one Lua state, runs files and texts in it, and finds the scripts' functions and tables by
// their dotted names. QXChunkDefine::scripts() makes it at first use; before that and after Destroy there is none.
//
// Whatever runs a script throws ScriptError when that fails. Main thread only.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Routine.h"
#include "client/script/LuaValue.h"
#include "client/script/qx/QXContainer.h"

struct lua_State;

namespace hc {

class QXTable;

class LuaScriptMgr : public QXSystemBase {
public:
    // None while there is no host.
    static LuaScriptMgr* Instance();

    LuaScriptMgr();
    ~LuaScriptMgr() override;

    // Runs "System/Global.lua". Classes that nobody has bound yet are bound first.
    void Start();
    // The same over two frames, followed by "System/Main.lua" and its function Main.
    Routine StartOverFrames();
    bool isStarted() const { return m_isStarted; }
    // Closes the state. Whatever native code still holds of it is none from now on.
    void Destroy();

    // --- running texts and files
    LuaValues DoString(std::string_view text);
    void doString(std::string_view text) { DoString(text); }
    LuaValues doStringReturn(std::string_view text) { return DoString(text); }
    LuaTable doStringReturnTable(std::string_view text) { return FirstOf(DoString(text)).table(); }
    std::shared_ptr<QXTable> doTableString(std::string_view text);
    // Once for each name; later calls give the same results.
    LuaValues DoFile(std::string_view name);
    LuaValues doFile(std::string_view name);
    LuaTable doFileReturn(std::string_view name) { return FirstOf(doFile(name)).table(); }
    std::shared_ptr<QXTable> doTableFile(std::string_view name);

    // --- by name. A function that isn't there is not called, silently. A body travels as a std::string.
    template <class... Args>
    LuaValues CallLuaFunction(std::string_view name, const Args&... arguments) {
        return FindFunction(name).Call(arguments...);
    }
    // These two remember what they have found. Only a missing function is logged.
    LuaFunction GetLuaFunction(std::string_view name);
    LuaTable GetLuaTable(std::string_view name);

    // --- the tables of script components, by the names of their chunks
    static std::shared_ptr<QXTable> getScriptTable(std::string_view name);
    static void addScriptTable(std::string_view name, std::shared_ptr<QXTable> table);
    // Its chunk has cleared it.
    static void forgetScriptTable(std::string_view name);
    void removeTable(std::string_view name);
    void clear();

    // --- the rest
    void OnLevelLoaded(int32_t level);
    void SendGMmsg(const std::vector<std::string>& args);
    void LuaGC();
    void LuaMem() { CallLuaFunction("mem_report"); }
    int32_t getStackTop() const;
    int32_t getStackCount() const { return getStackTop(); }
    lua_State* GetL() const;
    const std::shared_ptr<LuaState>& lua() const { return m_lua; }

private:
    void RunGlobalFile();
    void TakeScriptHelpers();
    void ForgetScriptedChunks();
    LuaValue Resolve(std::string_view name) const;
    LuaFunction FindFunction(std::string_view name) const;

    std::shared_ptr<LuaState> m_lua;
    OrderedMap<std::string, LuaValues> fileList;
    OrderedMap<std::string, LuaValue> dict;
    OrderedMap<std::string, std::shared_ptr<QXTable>> mSavedQXTables;
    LuaFunction levelLoaded;
    bool m_isStarted = false;
};

// For callers that don't care whether there is a host: CallScript("UpdateRedDotHandler.MessageHandler", "Sign").
template <class... Args>
LuaValues CallScript(std::string_view name, const Args&... arguments) {
    LuaScriptMgr* const host = LuaScriptMgr::Instance();
    return host ? host->CallLuaFunction(name, arguments...) : LuaValues();
}
// None without a host. "_G" is the table of the globals.
LuaTable ScriptTable(std::string_view name);

namespace Util {

// Lets go of the assets that nobody holds, and of the scripts' garbage.
void ClearMemory();

}  // namespace Util

}  // namespace hc
