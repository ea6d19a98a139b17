// The events that the game's operators run, and their pages. They come from the platform, not from a file. Later
// messages can only add records with new ids. All records stay until logout.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Singleton.h"
#include "schema/Namespaces.h"
#include "schema/msg/Activities.h"

namespace hc {

class ActiveConfig : public Singleton<ActiveConfig> {
public:
    void InitActivesConfig(const std::vector<msg::OperatingActivityConfig>& actives);
    // Adds the events' pages, and downloads their images.
    void InitActivesScriptConfig(const std::vector<msg::OperatingActivityScriptConfig>& scripts);

    void Clear();

    const OrderedMap<uint32_t, msg::OperatingActivityConfig>& GetConfig() const { return configs; }
    const OrderedMap<uint32_t, msg::OperatingActivityScriptConfig>& GetConfigSub() const { return configssub; }
    const msg::OperatingActivityConfig* GetInfoById(uint32_t id) const;
    const msg::OperatingActivityScriptConfig* GetConfigById(uint32_t script_id) const {
        return configssub.Find(script_id);
    }

private:
    OrderedMap<uint32_t, msg::OperatingActivityConfig> configs;
    OrderedMap<uint32_t, msg::OperatingActivityScriptConfig> configssub;
};

}  // namespace hc
