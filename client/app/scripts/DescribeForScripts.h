// Registers functions for scripts that can't be registered in the module of their namespace: some exist only for
// scripts, and others need higher modules.
#pragma once

namespace hc {

void DescribeGameSystem();
// Registers LuaHelper, LuaUIManager, and the functions of InterfaceForLua that need higher modules.
void DescribeBridge();
// Registers LuaHelper's queries, which return data of the tables and the account.
void DescribeQueries();
// Registers the functions of CommonFunction, GameUtils, Util and LogManager that only scripts call.
void DescribeHelpers();

}  // namespace hc
