/*
 * Runs a function of a config table for a script, choosing the class, the overload and the
 * arguments by name. Call() does the shared work: FindTableClass() checks the class, FindMethod()
 * picks the overload, ConfigManager supplies the table object, and CallNamed() pushes the
 * arguments and makes the call. The registered functions are template instances that wrap Call()
 * and pass on its result or convert it to a number, text or table. Their ConfigCaller parameter
 * decides what is logged.
 */
#include "client/script/LuaConfigMgr.h"

#include <algorithm>

#include "base/Debug.h"
#include "client/script/LuaTool.h"
#include "client/script/bind/Calls.h"
#include "client/script/bind/Values.h"
#include "matchcore/config/ConfigManager.h"

namespace hc {

namespace {

using Text = std::string_view;

enum class ConfigCaller { LuaHelper, LuaConfigMgr };

// Accepts only classes derived from ConfigBase, because Call() passes the table object on as a
// ConfigBase. ConfigBase itself is refused, and so is every class while ConfigBase has no class
// info. Each refusal is logged.
const ClassInfo* FindTableClass(Text typeName) {
    const ClassInfo* const info = ClassInfo::Find(typeName);
    const ClassInfo* const tables = ClassInfoOf<ConfigBase>();
    if (!info) {
        Debug::LogErrorFormat("未找到指定类型{0}，请检查类型名称是否正确！", typeName);
    } else if (!tables || info == tables || !info->Is(*tables)) {
        Debug::LogErrorFormat("类型{0}不属于配置类型！", typeName);
    } else {
        return info;
    }
    return nullptr;
}

// Returns the overload that uses the most of the given arguments. If several use equally many, returns the first.
std::optional<Overload> FindMethod(const ClassInfo& info, Text name, const LuaTable& arguments) {
    const auto isGiven = [&](const FunctionInfo::Parameter& parameter) { return !arguments[parameter.name].isNil(); };
    std::optional<Overload> best;
    // A function with another name counts as -1 and so can never win, while one with the right
    // name but no given parameter counts as 0 and can.
    ptrdiff_t mostGiven = -1;
    // Goes from the class up to its bases. Only a higher count replaces the best, so the derived
    // class wins a tie: with {id = 7}, f(id) in the class beats f(id, level) in its base, since
    // both count 1. With level = 2 added, it is 1 against 2, and the base's function is taken.
    for (const ClassInfo* owner = &info; owner; owner = owner->base()) {
        for (const FunctionInfo& function : owner->functions()) {
            const ptrdiff_t given = function.name == name ? std::ranges::count_if(function.parameters, isGiven) : -1;
            if (given <= mostGiven) continue;
            mostGiven = given;
            best = {owner, &function};
        }
    }
    return best;
}

// Calls `method` with the arguments that are named like its parameters. Returns nullopt if they don't fit.
std::optional<LuaValue> CallNamed(const ConfigBase& table, const Overload& method, const LuaTable& arguments) {
    // Stays nullopt if the arguments don't fit or there is no state, whereas a function without a
    // result yields a nil value.
    std::optional<LuaValue> result;
    const auto state = LuaState::Existing();
    if (!state) return result;
    state->Protect([&](Stack lua) {
        if (!method.function->isStatic) PushValue(lua, TypeOf<ConfigBase>(), &table);
        for (const FunctionInfo::Parameter& parameter : method.function->parameters) {
            // An argument that the script left out is pushed as nil, which keeps the later ones in
            // their places.
            if (!parameter.isOut) LuaState::Push(lua, arguments[parameter.name]);
        }
        try {
            const int results = CallOverload(lua, method);
            // The results lie on top of the stack, so with 3 of them the first is at -3. The
            // others are dropped.
            result.emplace(results > 0 ? LuaState::ValueAt(lua, -results) : LuaValue());
        } catch (const ArgumentMismatch&) {
            Debug::LogError("参数列表不匹配！");
        }
    });
    return result;
}

// Returns the result and its declared type, which shows whether a Lua table was made from a list or from a dictionary.
std::pair<LuaValue, const TypeInfo*> Call(ConfigCaller caller, Text typeName, Text methodName,
                                          const LuaTable& arguments) {
    const bool isHelper = caller == ConfigCaller::LuaHelper;
    const ClassInfo* const info = FindTableClass(typeName);
    if (!info) return {};
    const std::optional<Overload> method = FindMethod(*info, methodName, arguments);
    if (!method) {
        Debug::LogErrorFormat("未找到指定方法{0}，请检查方法名称是否正确！",
                              isHelper ? Format("{0} => {1}", typeName, methodName) : std::string(methodName));
        return {};
    }
    // The table may be absent although its class is known. The script then gets nil, with no
    // message from here.
    const ConfigBase* const table = ConfigManager::Instance().GetConfigByType(*info->type()->id);
    if (!table) return {};
    const std::optional<LuaValue> result = CallNamed(*table, *method, arguments);
    if (!result) return {};
    // A nil result is reported for LuaConfigMgr only.
    if (result->isNil() && !isHelper) Debug::LogErrorFormat("方法{0}没有返回值！", methodName);
    return {*result, method->function->result};
}

template <ConfigCaller caller>
LuaValue Result(Text type, Text method, const LuaTable& arguments) {
    return Call(caller, type, method, arguments).first;
}

// After an error the type is null, so the nil result goes to SequenceToLuaTable(), which returns
// an empty reference for it.
template <ConfigCaller caller>
LuaTable Sequence(Text typeName, Text method, const LuaTable& arguments) {
    const auto [result, type] = Call(caller, typeName, method, arguments);
    return type && type->kind == TypeKind::Map ? LuaTool::PairsToLuaTable(result.table())
                                               : LuaTool::SequenceToLuaTable(result);
}

template <ConfigCaller caller, auto convert>
auto Converted(Text type, Text method, const LuaTable& arguments) {
    return convert(Result<caller>(type, method, arguments));
}

template <class T>
T NumberOf(const LuaValue& result) {
    return result.Or<T>(0);
}

LuaTable TableOf(const LuaValue& result) {
    return result.table();
}

// Keeps nil apart from text, since ToString() would turn it into "nil".
std::optional<std::string> TextOf(const LuaValue& result) {
    return result.isNil() ? std::nullopt : std::optional(result.ToString());
}

template <ConfigCaller caller>
void DescribeAs(Text name) {
    ClassInfo::DescribeNamespace(name)
        .Function<&Result<caller>>("CallConfigFunction")
        .template Function<&Converted<caller, &LuaTool::ObjectToLuaTable>>("GetConfigDataLuaTable")
        .template Function<&Converted<caller, &NumberOf<int32_t>>>("GetConfigDataInt32")
        .template Function<&Converted<caller, &NumberOf<uint32_t>>>("GetConfigDataUInt32")
        .template Function<&Sequence<caller>>("GetConfigDataIEnumerable")
        .template Function<&Converted<caller, &TableOf>>("GetConfigDataIList")
        .template Function<&Converted<caller, &TableOf>>("GetConfigDataIDictionary");
}

}  // namespace

void DescribeConfigCalls() {
    DescribeAs<ConfigCaller::LuaConfigMgr>("LuaConfigMgr");
    DescribeAs<ConfigCaller::LuaHelper>("LuaHelper");
    ClassInfo::DescribeNamespace("LuaHelper")
        .Function<&Converted<ConfigCaller::LuaHelper, &TextOf>>("GetConfigDataString");
}

}  // namespace hc
