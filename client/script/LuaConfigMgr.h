// Lets a script call any function of a table by name, with arguments that are named like its parameters:
//
//     LuaConfigMgr.GetConfigDataLuaTable("TalentConfig", "GetConfigData", {id = 7})
//
// LuaHelper offers the same, and only complains in other words. What goes wrong is logged, and gives nil.
#pragma once

namespace hc {

// Under the names of both.
void DescribeConfigCalls();

}  // namespace hc
