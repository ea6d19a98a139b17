// Tasks that raise a player's mastery of a role.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

// Keeps one record per task in an ordered map by task id, with every number of a fresh record at 0
// and every text empty, and hands out look-ups by that id.
struct RoleTaskData {
    static std::string ToString() { return "RoleTaskData"; }

    uint32_t id = 0, sequence = 0, is_Recommend = 0;
    std::string name, icon, is_jump;
    std::string role_id, precondition_id, precondition_value;
    uint32_t condition_id = 0, condition_value = 0;
    uint32_t proficiency = 0, progress = 0;
};

class RoleTaskConfig : public ConfigBase {
public:
    RoleTaskConfig();

    // The pointer refers to a row inside `configs`, so don't keep it beyond a change to the map.
    const RoleTaskData* GetConfig(uint32_t task_id) const { return configs.Find(task_id); }

    OrderedMap<uint32_t, RoleTaskData> configs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
