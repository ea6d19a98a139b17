// The tables that a match and its players read, each in its load group. The client registers these and its own.
#pragma once

namespace hc {

class ConfigManager;

void RegisterMatchConfigs(ConfigManager& manager);

// Once all tables are read: the settings that the match engine keeps as constants.
void ApplyMatchSettings();

}  // namespace hc
