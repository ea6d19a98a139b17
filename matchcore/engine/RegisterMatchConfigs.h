// Registers the tables that a match and its players read, each in its load group. This is for programs without a
// client. The client has a longer list, with these tables in the same order.
#pragma once

namespace hc {

class ConfigManager;

void RegisterMatchConfigs(ConfigManager& manager);

// Copies settings from the tables to constants of the match engine. Call it once all tables have been read.
void ApplyMatchSettings();

}  // namespace hc
