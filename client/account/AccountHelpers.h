// The functions of the namespace CommonFunction that need this module: they access the preferences of the current
// account, and return the name of a server area.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hc::CommonFunction {

void PreferSetInt(std::string_view key, int32_t value);
int32_t PreferGetInt(std::string_view key);  // 0 if the key was never set
void PreferSave();

std::string GetAreaName(uint32_t zoneId);

}  // namespace hc::CommonFunction
