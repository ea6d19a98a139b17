// The script host. It owns the only Lua state, runs files and texts in it, and finds the scripts' functions and tables
// by their dotted names. QXChunkDefine::scripts() creates the host on first use. There is no host before that, nor
// after Destroy().
//
// All functions that run a script throw ScriptError if it fails. Main thread only.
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
    // Returns nullptr while there is no host.
    static LuaScriptMgr* Instance();

    LuaScriptMgr();
    ~LuaScriptMgr() override;

    // Starts the host: binds all classes that aren't bound yet, and runs "System/Global.lua".
    void Start();
    // Like Start(), but spreads the work over two frames. Then runs "System/Main.lua" and its function Main.
    Routine StartAcrossFrames();
    bool isStarted() const { return m_isStarted; }
    // Closes the state. References to its tables and functions then test as false.
    void Destroy();

    // --- running texts and files
    LuaValues DoString(std::string_view text);
    void doString(std::string_view text) { DoString(text); }
    LuaValues doStringReturn(std::string_view text) { return DoString(text); }
    LuaTable doStringReturnTable(std::string_view text) { return FirstOf(DoString(text)).table(); }
    std::shared_ptr<QXTable> doTableString(std::string_view text);
    // Runs a file only once. Later calls return the same results.
    LuaValues DoFile(std::string_view name);
    // Runs the file again on every call, unlike DoFile().
    LuaValues doFile(std::string_view name);
    LuaTable doFileReturn(std::string_view name) { return FirstOf(doFile(name)).table(); }
    std::shared_ptr<QXTable> doTableFile(std::string_view name);

    // --- access by name. Calling a missing function does nothing. Pass binary data, such as the body of a message, as
    // a std::string.
    template <class... Args>
    LuaValues CallLuaFunction(std::string_view name, const Args&... arguments) {
        return FindFunction(name).Call(arguments...);
    }
    // These two cache what they find. They log a missing function, but not a missing table.
    LuaFunction GetLuaFunction(std::string_view name);
    LuaTable GetLuaTable(std::string_view name);

    // --- the tables of scripted chunks, by the names of the chunks
    static std::shared_ptr<QXTable> getScriptTable(std::string_view name);
    static void addScriptTable(std::string_view name, std::shared_ptr<QXTable> table);
    // Removes the table of a chunk that has already cleared it. removeTable() also clears the table.
    static void forgetScriptTable(std::string_view name);
    void removeTable(std::string_view name);
    void clear();

    // --- events, memory and the Lua state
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
    void FinishStart();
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

// Calls a script's function, or does nothing if there is no host:
//     CallScript("UpdateRedDotHandler.MessageHandler", "Sign");
template <class... Args>
LuaValues CallScript(std::string_view name, const Args&... arguments) {
    LuaScriptMgr* const host = LuaScriptMgr::Instance();
    return host ? host->CallLuaFunction(name, arguments...) : LuaValues();
}
// Returns the table with that dotted name, or an empty reference if there is no table or no host. "_G" contains the
// global variables.
LuaTable ScriptTable(std::string_view name);

namespace Util {

// Frees unused assets, and runs the scripts' garbage collection.
void ClearMemory();

}  // namespace Util

}  // namespace hc
