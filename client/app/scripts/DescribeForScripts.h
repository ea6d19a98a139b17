// What only scripts ask for, and what reaches across rooms to answer them.
#pragma once

namespace hc {

void DescribeGameSystem();
// LuaHelper, LuaUIManager, and what InterfaceForLua tells of higher rooms.
void DescribeBridge();
// LuaHelper's ready-made tables.
void DescribeQueries();
// What CommonFunction, GameUtils and the logs offer only to scripts.
void DescribeHelpers();

}  // namespace hc
