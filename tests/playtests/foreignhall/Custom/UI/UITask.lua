-- Tasks of the day and of the season.
local Task = screen("UITask")

function Task:Show()
    local me, tasks = MainPlayer.Instance, GameSystem.Instance.TaskConfigData
    local main = first(tasks.taskMainConfig)
    local daily = first(tasks.taskDailyConfig)
    local season = first(tasks.taskSeasonConfig)
    run("Tasks", {
        { "a main task", function(t) return main == nil or t ~= nil end, function() return main and tasks:GetTaskMainInfoByID(main) end },
        { "its award", function(n) return num(n) ~= nil end, function() return tasks:GetTaskMainAwardID(main or 1) end },
        { "a daily task's award", function(n) return num(n) ~= nil end, function() return tasks:GetTaskDailyAwardID(daily or 1) end },
        { "a season task", ANY, function() return tasks:GetTaskSeasonInfoByID(season or 1) end },
        { "its kind", function(n) return num(n) ~= nil end, function() return tasks:GetTypeById(main or 1) end },
        { "where it leads", function(s) return type(s) == "string" end, function() return tasks:GetTaskLinkUIName(daily or 1) end },
        { "and to which page", function(n) return num(n) ~= nil end, function() return tasks:GetTaskLinkSubID(daily or 1) end },
        { "a link", function(s) return type(s) == "string" end, function() return tasks:GetLinkUIName((first(tasks.taskLinkConfig)) or 1) end },
        { "tasks of a level", function(n) return n >= 0 end, function() return size(tasks:GetTaskLevelListByLevel(10)) end },
        { "conditions", ANY, function() return { num(tasks:GetTaskPreConditionValueById(main or 1)), num(tasks:GetConditionValue(main or 1, 1)), num(tasks:GetTaskLevelAwardID(main or 1)) } end },
        { "no task", false, function() return me:IsTaskCompleted(987654) end },
        { "a finished task", ANY, function()
            local info = me.taskInfo
            if info == nil or size(info.task_list) == 0 then return "the account has no tasks" end
            local one = info.task_list[1]
            local was = one.state
            me:SetTaskFinished(one.id)
            local done = me:IsTaskCompleted(one.id)
            one.state = was
            assert(done, "state 2 is complete")
        end },
        { "ask for all", ANY, function()
            Wire.ask("UITask", 4096, 4097, { { 1, me.AccountID }, { 2, 1 } }, function(answer) Task.daily = answer[4] or {} end)
        end },
        { "take an award", ANY, function()
            Wire.ask("UITask", 4098, 4099, { { 1, me.AccountID }, { 2, num(main or 1) } }, function(answer) Task.result = answer[3] end)
        end },
    })
end

return Task
