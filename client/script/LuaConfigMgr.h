// Lets a script call any function of a table by name, with arguments that are named like its parameters:
//
//     LuaConfigMgr.GetConfigDataLuaTable("TalentConfig", "GetConfigData", {id = 7})
//
// LuaHelper offers the same, and only complains in other words. What goes wrong is logged, and gives nil.
#pragma once

#include <string_view>

#include "client/script/LuaValue.h"

namespace hc {

enum class ConfigCaller { LuaHelper, LuaConfigMgr };

LuaValue CallConfigFunction(ConfigCaller caller, std::string_view typeName, std::string_view methodName,
                            const LuaTable& arguments);

// Under the names of both.
void DescribeConfigCalls();

}  // namespace hc
