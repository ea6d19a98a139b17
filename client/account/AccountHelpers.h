// Functions of the namespace CommonFunction that need the account: its preferences, and the name of a server area.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hc::CommonFunction {

void PreferSetInt(std::string_view key, int32_t value);
int32_t PreferGetInt(std::string_view key);  // 0 if it was never set
void PreferSave();

std::string GetAreaName(uint32_t zoneId);

}  // namespace hc::CommonFunction
