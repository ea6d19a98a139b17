// Every table of the client, each in its load group. The game and the check of its content both register this list.
#pragma once

namespace hc {

class ConfigManager;

void RegisterClientTables(ConfigManager& manager);

}  // namespace hc
