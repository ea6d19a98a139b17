// Registers functions for scripts. Most of these use several modules. They are registered here, because `app` is the
// highest module, and so can include all others.
#pragma once

namespace hc {

void DescribeGameSystem();
// Registers LuaHelper, LuaUIManager, and some functions of InterfaceForLua. InterfaceForLua belongs to the module
// `script`, which can't include the modules that these functions use.
void DescribeBridge();
// Registers LuaHelper's queries, which return data of the tables and the account.
void DescribeQueries();
// Registers the functions of CommonFunction, GameUtils, Util and LogManager that the module `common` can't register.
void DescribeHelpers();

}  // namespace hc
