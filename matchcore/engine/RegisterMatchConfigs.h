// The tables that a match and its players read, each in its load group. For programs without a client, which has a
// longer list of its own with these in the same order.
#pragma once

namespace hc {

class ConfigManager;

void RegisterMatchConfigs(ConfigManager& manager);

// Once all tables are read: the settings that the match engine keeps as constants.
void ApplyMatchSettings();

}  // namespace hc
