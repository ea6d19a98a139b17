// Registers the tables that a match and its players read, each in its load group. Programs without a client use this
// list, and so does MatchVersion(). The client has a longer list, with these tables in the same order.
#pragma once

namespace hc {

class ConfigManager;

void RegisterMatchConfigs(ConfigManager& manager);

// Copies two settings from CommonConfig to CoreConst. Call this function after all tables have been read.
void ApplyMatchSettings();

}  // namespace hc
