/*
 * Runs script texts and files in one Lua state and looks up their functions and tables by name.
 * Run() executes whatever chunk its caller loads, DoFile() remembers the results for each file,
 * and Resolve() follows dotted names through a cache that GetLuaFunction() and GetLuaTable() fill.
 * A start binds the classes, runs the global file, fills in the layers and only then marks the
 * host as started. Destroy() lets go of the scripted chunks and the caches before it closes the
 * state. After that m_lua is null, and running or looking up something gives an empty result.
 */
#include "client/script/LuaScriptMgr.h"

#include <utility>

#include "base/Debug.h"
#include "client/resources/bundles/StartupBundles.h"
#include "client/script/InterfaceForLua.h"
#include "client/script/LuaBinder.h"
#include "client/script/bind/Libraries.h"
#include "client/script/bind/Values.h"
#include "client/script/qx/QXChunkDefine.h"
#include "client/script/qx/QXTable.h"
#include "stage/objects/LayerAndTag.h"
#include "stage/render/Assets.h"

namespace hc {

namespace {

// The leading "=" makes Lua show the rest as the source name in messages, instead of quoting the
// text of the chunk.
constexpr const char* kTextChunkName = "=LuaScriptMgr";

// Runs the function that `load` pushes. Does nothing if the host was destroyed.
template <class Load>
LuaValues Run(const std::shared_ptr<LuaState>& state, const Load& load) {
    LuaValues results;
    if (!state) return results;
    state->Protect([&](Stack lua) {
        load(lua);
        lua_call(lua, 0, LUA_MULTRET);
        // The call has popped the function, so the first result is at index 1.
        results = LuaState::ValuesFrom(lua, 1);
    });
    return results;
}

void WarnOfUndescribedBases() {
    for (const ClassInfo* info : ClassInfo::All()) {
        if (info->base() && info->base()->name().empty())
            Debug::LogWarningFormat("BaseType {0} not register to lua", "of " + info->name());
    }
}

}  // namespace

LuaScriptMgr* LuaScriptMgr::Instance() {
    const QXChunkDefine* const chunks = QXChunkDefine::Existing();
    return chunks ? chunks->m_livingHost : nullptr;
}

LuaScriptMgr::LuaScriptMgr() : m_lua(std::make_shared<LuaState>()) {
    m_lua->Protect([](Stack lua) { OpenLibraries(lua); });
    // Done before Start() runs any file, so that native code called by those files already finds
    // the host through Instance().
    QXChunkDefine::Instance().m_livingHost = this;
    Debug::Log("begin bind");
}

LuaScriptMgr::~LuaScriptMgr() {
    // Leaves the entry alone if another host has taken this one's place.
    if (Instance() == this) QXChunkDefine::Instance().m_livingHost = nullptr;
}

// --- start and end

void LuaScriptMgr::Start() {
    RunGlobalFile();
    FinishStart();
}

Routine LuaScriptMgr::StartAcrossFrames() {
    // Keeps the host alive while the routine is suspended. Otherwise `this` could dangle after the
    // wait for the next frame.
    const std::shared_ptr<QXChunk> held = shared_from_this();
    RunGlobalFile();
    co_await NextFrame();
    FinishStart();
    DoFile("System/Main.lua");
    // The results are ignored. The calls put the functions into the cache and log those that are
    // missing.
    for (const char* const name : {"Update", "LateUpdate", "FixedUpdate"}) GetLuaFunction(name);
    levelLoaded = GetLuaFunction("OnLevelWasLoaded");
    CallLuaFunction("Main");
}

void LuaScriptMgr::RunGlobalFile() {
    // The binding comes first, because the global file may already use the native classes.
    if (m_lua) LuaBinder::Instance().BindTheRest(*m_lua);
    DoFile("System/Global.lua");
}

void LuaScriptMgr::FinishStart() {
    if (!m_lua) return;
    const LuaTable layers = GetLuaTable("Layer");
    // Stores each layer's mask under the layer's name. If the scripts define no table Layer, the
    // reference is empty and Set() does nothing.
    for (const std::string& name : Layer::Names()) layers.Set(name, Layer(name).mask());
    m_lua->Protect([](Stack lua) { FindVectorClasses(lua); });
    WarnOfUndescribedBases();
    // Reached only if no earlier step threw, so after a failed start LuaMgr::Init() starts the
    // host again.
    m_isStarted = true;
}

void LuaScriptMgr::Destroy() {
    if (!m_lua) return;
    // Keeps the host alive to the end of this function, in case a step below drops its last owner.
    // For a host without a shared owner, lock() returns null, where shared_from_this() would
    // throw.
    const std::shared_ptr<QXChunk> held = weak_from_this().lock();
    if (Instance() == this) QXChunkDefine::Instance().m_livingHost = nullptr;
    ForgetScriptedChunks();
    unregister();
    levelLoaded = {};
    fileList.Clear();
    dict.Clear();
    // m_lua is already null while Close() runs, so a call that reaches the host during the
    // closing, or a second Destroy(), does nothing.
    std::exchange(m_lua, nullptr)->Close();
    Debug::Log("Lua module destroy");
    if (StartupBundles* const packages = StartupBundles::Existing()) packages->luaBundle.reset();
}

// Unregisters the scripted chunks, so that the scripts of the next host can use their names.
void LuaScriptMgr::ForgetScriptedChunks() {
    // Takes the tables out of the member first, so that a call of forgetScriptTable() from within
    // the loop can't change the map that is being walked.
    for (const auto& [name, table] : std::exchange(mSavedQXTables, {})) {
        QXChunk::sUnregister(name);
        table->clear();
    }
    if (QXChunkDefine* const chunks = QXChunkDefine::Existing()) {
        if (const auto bridge = std::exchange(chunks->m_interfaceForLua, nullptr)) bridge->unregister();
    }
}

// --- running texts and files

LuaValues LuaScriptMgr::DoString(std::string_view text) {
    return Run(m_lua, [&](Stack lua) { LoadText(lua, text, kTextChunkName); });
}

std::shared_ptr<QXTable> LuaScriptMgr::doTableString(std::string_view text) {
    return QXTable::tryGetReturnTable(DoString(text));
}

LuaValues LuaScriptMgr::DoFile(std::string_view name) {
    if (const LuaValues* const known = fileList.Find(name)) return *known;
    // The entry is made only after the file has run, so a file that throws runs again on the next
    // call.
    return fileList.InsertOrAssign(std::string(name), doFile(name));
}

LuaValues LuaScriptMgr::doFile(std::string_view name) {
    return Run(m_lua, [&](Stack lua) { LoadFile(lua, name); });
}

std::shared_ptr<QXTable> LuaScriptMgr::doTableFile(std::string_view name) {
    return QXTable::conventFromObj(FirstOf(doFile(name)));
}

// --- access by name

LuaValue LuaScriptMgr::Resolve(std::string_view name) const {
    // The cache is keyed by the whole dotted name and comes first, so a script that later replaces
    // a cached function or table isn't noticed.
    if (const LuaValue* const known = dict.Find(name)) return *known;
    if (!m_lua) return {};
    const std::vector<std::string_view> parts = Split(name, '.');
    LuaValue value = LuaValue::Global(parts.front());
    // For "A.B.c" this reads the global A, then its B, then c. If a part is missing, the value is
    // nil, and indexing nil gives nil again.
    for (size_t i = 1; i < parts.size(); ++i) value = value[parts[i]];
    return value;
}

LuaFunction LuaScriptMgr::FindFunction(std::string_view name) const {
    return Resolve(name).function();
}

// Only this function and GetLuaTable() add to the cache. CallLuaFunction() goes through
// FindFunction(), which reads the cache but neither adds to it nor logs.
LuaFunction LuaScriptMgr::GetLuaFunction(std::string_view name) {
    const LuaFunction function = FindFunction(name);
    if (function) {
        dict.InsertIfAbsent(std::string(name), function);
    } else {
        Debug::LogErrorFormat("Lua function {0} not exists", name);
    }
    return function;
}

LuaTable LuaScriptMgr::GetLuaTable(std::string_view name) {
    const LuaTable table = Resolve(name).table();
    if (table) dict.InsertIfAbsent(std::string(name), table);
    return table;
}

LuaTable ScriptTable(std::string_view name) {
    // Asks for the existing host, because QXChunkDefine::scripts() would create one just for a
    // lookup.
    LuaScriptMgr* const host = LuaScriptMgr::Instance();
    return host ? host->GetLuaTable(name) : LuaTable();
}

// --- the tables of scripted chunks

std::shared_ptr<QXTable> LuaScriptMgr::getScriptTable(std::string_view name) {
    const auto* const known = Instance() ? Instance()->mSavedQXTables.Find(name) : nullptr;
    return known ? *known : nullptr;
}

void LuaScriptMgr::addScriptTable(std::string_view name, std::shared_ptr<QXTable> table) {
    if (name.empty() || !table || !Instance()) return;
    // On a duplicate name the first table stays, and the new one is dropped with an error message.
    if (!Instance()->mSavedQXTables.InsertIfAbsent(std::string(name), std::move(table)).isNew)
        Debug::LogErrorFormat("已经存在名字为 :  {0}的QXTable", name);
}

void LuaScriptMgr::forgetScriptTable(std::string_view name) {
    if (Instance()) Instance()->mSavedQXTables.Erase(name);
}

void LuaScriptMgr::removeTable(std::string_view name) {
    if (const auto* const known = mSavedQXTables.Find(name)) (*known)->clear();
    mSavedQXTables.Erase(name);
}

void LuaScriptMgr::clear() {
    // Empties the member before clearing the tables, as ForgetScriptedChunks() does, but leaves
    // the chunks registered.
    for (const auto& [name, table] : std::exchange(mSavedQXTables, {})) table->clear();
}

// --- events, memory and the Lua state

void LuaScriptMgr::OnLevelLoaded(int32_t level) {
    // Only StartAcrossFrames() looks this function up, so after a plain Start() the call does
    // nothing.
    levelLoaded.Call(level);
}

void LuaScriptMgr::SendGMmsg(const std::vector<std::string>& args) {
    Debug::Log("SendGMmsg");
    std::string text;
    // Skips the first argument and puts a space before each other one: {"gm", "add", "5"} becomes
    // " add 5".
    for (size_t i = 1; i < args.size(); ++i) {
        Debug::Log(args[i]);
        text += " " + args[i];
    }
    CallLuaFunction("GMMsg", text);
}

void LuaScriptMgr::LuaGC() {
    if (!m_lua) return;
    // Comes before the full collection, so that whatever the sweep releases can go in the same
    // pass.
    m_lua->listeners.Sweep();
    m_lua->Protect([](Stack lua) { lua_gc(lua, LUA_GCCOLLECT, 0); });
}

int32_t LuaScriptMgr::getStackTop() const {
    return m_lua ? lua_gettop(GetL()) : 0;
}

lua_State* LuaScriptMgr::GetL() const {
    return m_lua ? m_lua->mainThread() : nullptr;
}

void Util::ClearMemory() {
    Assets::Instance().ForgetUnused();
    if (LuaScriptMgr* const host = LuaScriptMgr::Instance()) host->LuaGC();
}

}  // namespace hc
