// The names, awards and linked screens of tasks. There are main tasks (done once), daily tasks and season tasks. An
// account's progress comes from the server.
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

    uint32_t GetTypeById(uint32_t id) const;  // type of a main or daily task
    // These return nullptr or 0, and log a warning, for an unknown task. On a server for app store reviewers, they also
    // return nullptr or 0 for the daily and season tasks that are hidden there.
    const Task* GetTaskMainInfoByID(uint32_t taskID) const;
    const Task* GetTaskDailyInfoByID(uint32_t taskID) const;
    const Task* GetTaskSeasonInfoByID(uint32_t taskID) const;
    uint32_t GetTaskMainAwardID(uint32_t taskID) const;
    uint32_t GetTaskDailyAwardID(uint32_t taskID) const;
    // Returns the value of the first precondition. Ignores `conditionId`.
    uint32_t GetConditionValue(uint32_t taskID, uint32_t conditionId) const;

    // These only find main tasks whose first precondition is an account level.
    const Task* GetTaskLevelInfoByID(uint32_t taskID) const;
    std::vector<const Task*> GetTaskLevelListByLevel(uint32_t level) const;  // only tasks of TaskType::LEVEL
    uint32_t GetTaskLevelAwardID(uint32_t taskID) const;
    uint32_t GetTaskPreConditionValueById(uint32_t taskID) const;

    // Returns the name of the screen with this number, or an empty text if there is none.
    std::string GetLinkUIName(uint32_t uiid) const;
    // These return the name of the screen that a season or daily task is linked to, and the number of the page on that
    // screen. Empty or 0 if the task has no such link.
    std::string GetTaskLinkUIName(uint32_t taskID) const;
    uint32_t GetTaskLinkSubID(uint32_t taskID) const;

    OrderedMap<uint32_t, Task> taskMainConfig, taskDailyConfig, taskSeasonConfig;
    OrderedMap<uint32_t, std::string> taskLinkConfig;

private:
    void ReadLinks(std::string_view text);
    const Task* FindRecurring(uint32_t taskID) const;
};

}  // namespace hc
