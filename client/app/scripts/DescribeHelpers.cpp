// Registers general helper functions for scripts. They belong to namespaces of the module `common`, such as Util, but
// `common` can't register these functions itself: most of them take a LuaValue, so that scripts can pass values of any
// type, and `common` can't include that class.
#include <array>
#include <tuple>

#include "base/ClassInfo.h"
#include "client/app/scripts/DescribeForScripts.h"
#include "client/common/LogManager.h"
#include "client/common/Util.h"
#include "client/common/WireVectors.h"
#include "client/platform/PushConfig.h"
#include "client/script/LuaValue.h"
#include "schema/config/Goods.h"

namespace hc {

namespace {

bool IsEngineObjectNil(const LuaValue& object) {
    return !FirstOf(LuaValue::Global("IsAlive").function().Call(object)).isTrue();
}

template <class Element>
LuaValue ListOf(const LuaValue& list) {
    try {
        return list.table() ? LuaValue(list.As<std::vector<Element>>()) : LuaValue();
    } catch (const ScriptError&) {
        return {};
    }
}

// Returns a copy of a list of numbers (`type` 2), awards (3) or texts (4). Returns nil if `list` isn't such a list.
LuaValue GetListByType(int32_t type, const LuaValue& list) {
    enum Kind { kNumbers = 2, kAwards, kTexts };
    Debug::LogFormat("get list by type {0}", type);
    if (type == kNumbers) return ListOf<uint32_t>(list);
    if (type == kAwards) return ListOf<cfg::AwardConfig>(list);
    return type == kTexts ? ListOf<std::string>(list) : LuaValue();
}

// Converts up to eight values to texts as a script would, puts them in place of {0} to {7} in the pattern, and logs the
// result.
template <void (*log)(std::string_view, const std::string&)>
void LogFormatted(std::string_view pattern, const LuaValues& values) {
    std::array<std::string, 8> texts;
    for (size_t i = 0; i < std::min(values.size(), texts.size()); ++i) texts[i] = values[i].ToString();
    log("{0}", std::apply([&](const auto&... text) { return Format(pattern, text...); }, texts));
}

}  // namespace

void DescribeHelpers() {
    using IMLog::LogManager;
    ClassInfo::DescribeNamespace("CommonFunction")
        .Function<&IsEngineObjectNil>("IsEngineObjectNil")
        .Function<&GetListByType>("GetListByType")
        .HC_FUNCTIONS(CommonFunction, SetPushInfo);
    ClassInfo::DescribeNamespace("GameUtils").Function("Convert", [](const Vector3& v) {
        return GameUtils::Convert(v);
    });
    ClassInfo::DescribeNamespace("Util")
        .Function<&LogFormatted<&Util::LogWarningFormat<std::string>>>("LogWarningFormat")
        .Function<&LogFormatted<&Util::LogErrorFormat<std::string>>>("LogErrorFormat");
    ClassInfo::Extend<LogManager>()
        .Function<&LogFormatted<&LogManager::LogFormat<std::string>>>("LogFormat")
        .Function<&LogFormatted<&LogManager::LogWarningFormat<std::string>>>("LogWarningFormat")
        .Function<&LogFormatted<&LogManager::LogErrorFormat<std::string>>>("LogErrorFormat");
}

}  // namespace hc
