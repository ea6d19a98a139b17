// Registers every table of the client in its load group. Both the game and datacheck use this list.
#pragma once

namespace hc {

class ConfigManager;

void RegisterClientTables(ConfigManager& manager);

}  // namespace hc
