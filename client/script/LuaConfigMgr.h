// Lets a script call any function of a config table by name, with named arguments:
//
//     LuaConfigMgr.GetConfigDataLuaTable("TalentConfig", "GetConfigData", {id = 7})
//
// LuaHelper has the same functions, which only log different messages. After an error, which is logged, the result is
// nil.
#pragma once

namespace hc {

// Registers these functions for both LuaConfigMgr and LuaHelper.
void DescribeConfigCalls();

}  // namespace hc
