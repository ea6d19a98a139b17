/*
 * Loads main, daily and season tasks and the names of linked screens, each into its own map by id,
 * and answers look-ups in them. The task files share one set of columns, to which ReadMainTasks
 * and ReadRecurringTasks add their own. Look-ups by id pass through Find, which logs a miss; those
 * for daily and season tasks then pass through UnlessHidden. The award and precondition getters
 * build on these look-ups, while the link getters use FindRecurring, which doesn't hide tasks.
 */
#include "client/halltables/TaskDataConfig.h"

#include "client/halltables/TableCells.h"
#include "matchcore/config/CoreConst.h"
#include "schema/msg/Enums.h"

namespace hc {

namespace {

using Task = cfg::TaskConfig;
using Tasks = OrderedMap<uint32_t, Task>;

constexpr uint32_t kLevelCondition = 1;

// A daily or season task. Unless its row says otherwise, it is also shown on a server for app store reviewers.
struct RecurringTask : Task {
    RecurringTask() { open_appraisal = 1; }
};

using Condition = cfg::TaskConditionInfo;

// Returns a reader that fills one member of the condition at index `place`. The columns for the id
// and the value use the same place, so both end up in one condition.
CellReader<Task> ConditionCell(std::vector<Condition> Task::*list, size_t place, uint32_t Condition::*member) {
    return [=](Task& task, std::string_view cell) {
        // Grows the list on demand, so the columns may come in either order. If place 1 is filled
        // first, place 0 exists with default values.
        if ((task.*list).size() <= place) (task.*list).resize(place + 1);
        ReadLenient(cell, (task.*list)[place].*member);
    };
}

// `Row` may be Task or a type derived from it. The readers from ConditionCell take a Task, which
// also fits a derived row.
template <class Row>
TableReader<Row> ColumnsOfAllTasks() {
    return {
        {"id", &Row::id},
        {"type", &Row::type},
        {"icon", &Row::icon},
        {"title", LocalisedText(&Row::title)},
        {"desc", LocalisedText(&Row::desc)},
        {"award_tips", &Row::award_tips},
        {"award_id", &Row::award_id},
        {"show_process", &Row::show_process},
        {"precondition_id1", ConditionCell(&Task::precondition, 0, &Condition::condition_id)},
        {"precondition_value1", ConditionCell(&Task::precondition, 0, &Condition::condition_value)},
        {"condition_id1", ConditionCell(&Task::condition, 0, &Condition::condition_id)},
        {"condition_value1", ConditionCell(&Task::condition, 0, &Condition::condition_value)},
    };
}

void ReadMainTasks(std::string_view text, Tasks& tasks) {
    // Needed because InsertIfAbsent keeps what is there: without it, a second read would leave old
    // rows in place. Within one file, the first row with an id wins.
    tasks.Clear();
    ColumnsOfAllTasks<Task>()
        .With({{"link", [](Task& task, std::string_view cell) { ReadLink(task.link, cell); }}})
        .Read(text, [&](const Task& task) { tasks.InsertIfAbsent(task.id, task); });
}

void ReadOptionalLink(Task& task, std::string_view cell) {
    // Lets through "12" and "12:3" but ignores a plain word, which leaves the link empty. Text
    // with a colon goes to the strict reader, so "a:3" throws.
    if (cell.find(':') != std::string_view::npos || ParseNumber<uint32_t>(cell)) ReadLink(task.link, cell);
}

// Every task gets exactly `preconditions` preconditions, even if its row has more or fewer.
void ReadRecurringTasks(std::string_view text, Tasks& tasks, size_t preconditions) {
    using Row = RecurringTask;
    tasks.Clear();
    ColumnsOfAllTasks<Row>()
        .With({
            {"link", ReadOptionalLink},
            {"activity", &Row::activity},
            {"super_only", &Row::super_only},
            {"open_appraisal", OrDefault(&Row::open_appraisal)},
            {"precondition_id2", ConditionCell(&Task::precondition, 1, &Condition::condition_id)},
            {"precondition_value2", ConditionCell(&Task::precondition, 1, &Condition::condition_value)},
        })
        .Read(text, [&](Row& task) {
            // Runs after the cells of the row are read. Daily tasks pass 1, which cuts off a
            // second precondition; season tasks pass 2, which adds an empty one to a row that has
            // one.
            task.precondition.resize(preconditions);
            tasks.InsertIfAbsent(task.id, task);
        });
}

template <class T>
const T* Find(const OrderedMap<uint32_t, T>& rows, uint32_t id, std::string_view file) {
    // `file` serves just for the message. Look-ups that may fail without a warning call the map's
    // own Find instead.
    return OrWarn(rows.Find(id), "没有找到taskID: {0}对应的数据, from 配置文件[{1}]", id, file);
}

const Task* UnlessHidden(const Task* task) {
    // The condition covers the whole `&&` chain, so nullptr comes back as nullptr. A hidden task
    // was found before this step, so no warning is logged for it.
    return task && CoreConst::IsAppraisalServer && task->open_appraisal == 0 ? nullptr : task;
}

uint32_t FirstConditionValue(const Task* task) {
    // The list of a main task can be empty, as it grows just when a precondition cell is read.
    return task && !task->precondition.empty() ? task->precondition[0].condition_value : 0;
}

}  // namespace

TaskDataConfig::TaskDataConfig() {
    RegisterFile("TaskMain", [this](std::string_view text) { ReadMainTasks(text, taskMainConfig); });
    // The last argument is the number of preconditions that each task of the file ends up with.
    RegisterFile("TaskDaily", [this](std::string_view text) { ReadRecurringTasks(text, taskDailyConfig, 1); });
    RegisterFile("TaskLink", [this](std::string_view text) { ReadLinks(text); });
    RegisterFile("TaskSeason", [this](std::string_view text) { ReadRecurringTasks(text, taskSeasonConfig, 2); });
}

void TaskDataConfig::ReadLinks(std::string_view text) {
    struct Row {
        uint32_t id = 0;
        std::string screen;
    };
    static const TableReader<Row> kColumns = {{"ID", &Row::id}, {"UIName", &Row::screen}};
    taskLinkConfig.Clear();
    kColumns.Read(text, [this](const Row& row) { taskLinkConfig.InsertIfAbsent(row.id, row.screen); });
}

uint32_t TaskDataConfig::GetTypeById(uint32_t id) const {
    const Task* task = taskMainConfig.Find(id);
    // Main tasks come first, so an id in both maps gives the type of the main task. An unknown id
    // gives 0 without a warning, and hidden daily tasks still give their type.
    return ValueOr(task ? task : taskDailyConfig.Find(id), &Task::type);
}

const Task* TaskDataConfig::GetTaskMainInfoByID(uint32_t taskID) const {
    CheckState();
    return Find(taskMainConfig, taskID, "TaskMain");
}

const Task* TaskDataConfig::GetTaskDailyInfoByID(uint32_t taskID) const {
    CheckState();
    return UnlessHidden(Find(taskDailyConfig, taskID, "TaskDaily"));
}

const Task* TaskDataConfig::GetTaskSeasonInfoByID(uint32_t taskID) const {
    CheckState();
    return UnlessHidden(Find(taskSeasonConfig, taskID, "TaskSeason"));
}

uint32_t TaskDataConfig::GetTaskMainAwardID(uint32_t taskID) const {
    return ValueOr(GetTaskMainInfoByID(taskID), &Task::award_id);
}

uint32_t TaskDataConfig::GetTaskDailyAwardID(uint32_t taskID) const {
    return ValueOr(GetTaskDailyInfoByID(taskID), &Task::award_id);
}

uint32_t TaskDataConfig::GetConditionValue(uint32_t taskID, uint32_t conditionId) const {
    return FirstConditionValue(GetTaskMainInfoByID(taskID));
}

const Task* TaskDataConfig::GetTaskLevelInfoByID(uint32_t taskID) const {
    const Task* task = GetTaskMainInfoByID(taskID);
    // A main task that exists but has another kind of first precondition gives nullptr without a
    // warning.
    return task && !task->precondition.empty() && task->precondition[0].condition_id == kLevelCondition ? task
                                                                                                        : nullptr;
}

std::vector<const Task*> TaskDataConfig::GetTaskLevelListByLevel(uint32_t level) const {
    std::vector<const Task*> found;
    for (const auto& [id, task] : taskMainConfig) {
        // Selects by the task's type, while GetTaskLevelInfoByID selects by the id of the
        // precondition, so the two can differ on the same task. The emptiness test must come
        // before the access to element 0 below.
        if (task.type != uint32_t(msg::TaskType::LEVEL) || task.precondition.empty()) continue;
        // The pointers refer to rows in `taskMainConfig`; reading "TaskMain" again clears that map
        // and leaves them dangling.
        if (task.precondition[0].condition_value == level) found.push_back(&task);
    }
    return found;
}

uint32_t TaskDataConfig::GetTaskLevelAwardID(uint32_t taskID) const {
    return ValueOr(GetTaskLevelInfoByID(taskID), &Task::award_id);
}

uint32_t TaskDataConfig::GetTaskPreConditionValueById(uint32_t taskID) const {
    // Restricted to level tasks by the look-up, so the value is a level. GetConditionValue gives
    // the value for main tasks with other preconditions too.
    return FirstConditionValue(GetTaskLevelInfoByID(taskID));
}

std::string TaskDataConfig::GetLinkUIName(uint32_t uiid) const {
    CheckState();
    return ValueOr(Find(taskLinkConfig, uiid, "TaskLink"));
}

const Task* TaskDataConfig::FindRecurring(uint32_t taskID) const {
    CheckState();
    // Season tasks take precedence over daily ones with the same id. The warning comes just when
    // both maps lack it.
    const Task* task = taskSeasonConfig.Find(taskID);
    return OrWarn(task ? task : taskDailyConfig.Find(taskID),
                  "没有找到taskID: {0}对应的数据, from 配置文件[TaskMain] and [TaskDaily]", taskID);
}

std::string TaskDataConfig::GetTaskLinkUIName(uint32_t taskID) const {
    const Task* task = FindRecurring(taskID);
    // The first number of a link is the screen: "12:3" gives the name stored for 12. A number
    // without a name gives an empty text, with no warning.
    return task && !task->link.empty() ? ValueOr(taskLinkConfig.Find(task->link[0])) : "";
}

uint32_t TaskDataConfig::GetTaskLinkSubID(uint32_t taskID) const {
    const Task* task = FindRecurring(taskID);
    // Size 2 means that the link has a page: "12:3" gives 3, while "12" gives 0.
    return task && task->link.size() == 2 ? task->link[1] : 0;
}

}  // namespace hc
