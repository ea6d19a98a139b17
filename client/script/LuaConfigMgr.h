// Lets a script call any function of a config table by name, with named arguments:
//
//     LuaConfigMgr.GetConfigDataLuaTable("TalentConfig", "GetConfigData", {id = 7})
//
// The table LuaHelper has the same functions, but they log other error messages. After an error, a function that
// returns a number returns 0, and any other returns nil.
#pragma once

namespace hc {

// Registers the functions of LuaConfigMgr and LuaHelper for scripts.
void DescribeConfigCalls();

}  // namespace hc
