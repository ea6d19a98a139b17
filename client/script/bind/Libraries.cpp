#include "client/script/bind/Libraries.h"

#include "base/Debug.h"
#include "client/common/GlobalConst.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/bundles/StartupBundles.h"
#include "client/script/bind/Pairs.h"
#include "client/script/bind/Records.h"
#include "client/script/bind/Values.h"

extern "C" {
int luaopen_cjson(lua_State* lua);
int luaopen_cjson_safe(lua_State* lua);
int luaopen_lpeg(lua_State* lua);
}

namespace hc {

namespace {

// Makes `encode` of the JSON module that is passed to this chunk accept the account's records (SharedRecords.h). The
// module ignores metamethods, so it gets a copy that needs none. `copies` keeps a table that contains itself finite.
constexpr std::string_view kRecordsAsJson = R"(
local json = ...
local encode = json.encode

local function Copy(value, copies)
    if type(value) ~= "table" then return value end
    if not copies[value] then
        copies[value] = {}
        for key, part in pairs(value) do copies[value][key] = Copy(part, copies) end
    end
    return copies[value]
end

function json.encode(value) return encode(Copy(value, {})) end
)";

std::string FileName(std::string_view name) {
    return Format("{0}{1}", name, name.ends_with(".lua") ? "" : ".lua");
}

std::string PathOf(const std::string& fileName) {
    if (!GlobalConst::Instance().isAssetBundle) return "lua/" + fileName;
    return ToLower(Format("assets/tmpcopy/lua_txt/{0}.bytes", fileName));
}

Loaded<TextAsset> ReadScript(const std::string& fileName) {
    const std::string path = PathOf(fileName);
    if (!GlobalConst::Instance().isAssetBundle) return PackagedResources::Instance().Load(path).As<TextAsset>();
    const AssetBundle* const package = StartupBundles::Instance().luaBundle.get();
    if (!package) return nullptr;
    const Loaded<TextAsset> script = package->LoadText(path);
    if (!script) Debug::LogErrorFormat("{0} not exists", path);
    return script;
}

std::string NameAt(Stack lua) {
    std::string name;
    ReadValue(lua, 1, TypeOf<std::string>(), &name);
    return name;
}

// A loader for `require`. Returns the module's function, or a text that says where the loader has searched.
int FindModule(Stack lua) {
    const std::string fileName = ReplaceAll(NameAt(lua), ".", "/") + ".lua";
    if (const Loaded<TextAsset> script = ReadScript(fileName)) {
        LoadText(lua, script->text, "@" + fileName);
    } else {
        PushText(lua, Format("\n\tcannot open {0}: No such file or directory", PathOf(fileName)));
    }
    return 1;
}

int LoadNamedFile(Stack lua) {
    LoadFile(lua, NameAt(lua));
    return 1;
}

int RunNamedFile(Stack lua) {
    const int before = lua_gettop(lua);
    LoadNamedFile(lua);
    lua_call(lua, 0, LUA_MULTRET);
    return lua_gettop(lua) - before;
}

int Print(Stack lua) {
    std::string line;
    for (const LuaValue& value : LuaState::ValuesFrom(lua, 1)) line += (line.empty() ? "" : "\t") + value.ToString();
    Debug::Log(line);
    return 0;
}

// Returns false for nil, and for a handle whose object is gone.
int IsAlive(Stack lua) {
    const Handle* const handle = HandleAt(lua, 1);
    lua_pushboolean(lua, handle ? handle->lifetime.holds() : !lua_isnoneornil(lua, 1));
    return 1;
}

// Stores the value on top of the stack as a loaded module. The value stays on the stack.
void SetLoaded(Stack lua, const char* name) {
    lua_getfield(lua, LUA_REGISTRYINDEX, "_LOADED");
    lua_pushvalue(lua, -2);
    lua_setfield(lua, -2, name);
    lua_pop(lua, 1);
}

void OpenModule(Stack lua, const char* name, lua_CFunction open) {
    lua_pushcfunction(lua, open);
    lua_call(lua, 0, 1);
    SetLoaded(lua, name);
}

void OpenJson(Stack lua, const char* name, lua_CFunction open) {
    LoadText(lua, kRecordsAsJson, "=json");
    OpenModule(lua, name, open);
    lua_call(lua, 1, 0);
}

// Makes `require` search only the preloaded modules and the game's scripts.
void ReplaceLoaders(Stack lua) {
    lua_getglobal(lua, "package");
    lua_getfield(lua, -1, "loaders");
    for (int place = static_cast<int>(lua_objlen(lua, -1)); place > 2; --place) {
        lua_pushnil(lua);
        lua_rawseti(lua, -2, place);
    }
    LuaState::PushFunction<&FindModule>(lua);
    lua_rawseti(lua, -2, 2);
}

}  // namespace

void OpenLibraries(Stack lua) {
    luaL_openlibs(lua);
    OpenPairs(lua);
    ReplaceLoaders(lua);
    PushWireModule(lua);
    SetLoaded(lua, "pb");
    SetLoaded(lua, "protobuf.c");
    OpenModule(lua, "lpeg", &luaopen_lpeg);
    OpenJson(lua, "cjson", &luaopen_cjson);
    OpenJson(lua, "cjson.safe", &luaopen_cjson_safe);

    lua_pushvalue(lua, LUA_GLOBALSINDEX);
    LuaState::SetFunction<&LoadNamedFile>(lua, "loadfile");
    LuaState::SetFunction<&RunNamedFile>(lua, "dofile");
    LuaState::SetFunction<&Print>(lua, "print");
    LuaState::SetFunction<&IsAlive>(lua, "IsAlive");
    lua_pushinteger(lua, 0);
    lua_setfield(lua, -2, "_LuaScriptMgr");
}

void LoadFile(Stack lua, std::string_view name) {
    const std::string fileName = FileName(name);
    const Loaded<TextAsset> script = ReadScript(fileName);
    if (!script) throw MissingError(Format("cannot open {0}: No such file or directory", name));
    LoadText(lua, script->text, "@" + fileName);
}

// Accepts only source text, because Lua doesn't verify compiled code.
void LoadText(Stack lua, std::string_view text, const std::string& chunkName) {
    if (luaL_loadbufferx(lua, text.data(), text.size(), chunkName.c_str(), "t") != 0)
        throw ScriptError(std::string(TextAt(lua, -1)));
}

}  // namespace hc
