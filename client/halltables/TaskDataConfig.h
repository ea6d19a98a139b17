// Tasks of three kinds (once, each day, each season): what they are called, what they give, and to which screen they
// lead. How far an account is with them comes from the server.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/config/Activities.h"

namespace hc {

class TaskDataConfig : public ConfigBase {
public:
    using Task = cfg::TaskConfig;

    TaskDataConfig();

    uint32_t GetTypeById(uint32_t id) const;  // of a main or a daily task
    // A miss is logged, and answers none, 0 or an empty text. Review mode hides some daily and season tasks.
    const Task* GetTaskMainInfoByID(uint32_t taskID) const;
    const Task* GetTaskDailyInfoByID(uint32_t taskID) const;
    const Task* GetTaskSeasonInfoByID(uint32_t taskID) const;
    uint32_t GetTaskMainAwardID(uint32_t taskID) const;
    uint32_t GetTaskDailyAwardID(uint32_t taskID) const;
    uint32_t GetConditionValue(uint32_t taskID, uint32_t conditionId) const;  // of the first, whatever its id

    // Main tasks that wait for a level.
    const Task* GetTaskLevelInfoByID(uint32_t taskID) const;
    std::vector<const Task*> GetTaskLevelListByLevel(uint32_t level) const;
    uint32_t GetTaskLevelAwardID(uint32_t taskID) const;
    uint32_t GetTaskPreConditionValueById(uint32_t taskID) const;

    // Where a season task or a daily one leads.
    std::string GetLinkUIName(uint32_t uiid) const;
    std::string GetTaskLinkUIName(uint32_t taskID) const;
    uint32_t GetTaskLinkSubID(uint32_t taskID) const;

    OrderedMap<uint32_t, Task> taskMainConfig, taskDailyConfig, taskSeasonConfig;
    OrderedMap<uint32_t, std::string> taskLinkConfig;

private:
    void ReadLinks(std::string_view text);
    const Task* FindLinked(uint32_t taskID) const;
};

}  // namespace hc
