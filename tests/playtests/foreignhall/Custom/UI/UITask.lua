-- Tasks of the day and of the season.
local Task = screen("UITask")

function Task:Show()
    local me, tasks = MainPlayer.Instance, GameSystem.Instance.TaskConfigData
    local main = first(tasks.taskMainConfig)
    local daily = first(tasks.taskDailyConfig)
    local season = first(tasks.taskSeasonConfig)
    run("Tasks", {
        { "a main task", main, function() return tasks:GetTaskMainInfoByID(main).id end },
        { "its award", true, function() return tasks:GetTaskMainAwardID(main) == tasks:GetTaskMainInfoByID(main).award_id end },
        { "a daily task's award", true, function() return tasks:GetTaskDailyAwardID(daily) == tasks:GetTaskDailyInfoByID(daily).award_id end },
        { "a season task", season, function() return tasks:GetTaskSeasonInfoByID(season).id end },
        { "its kind", true, function() return tasks:GetTypeById(main) == tasks:GetTaskMainInfoByID(main).type end },
        { "where it leads", function(s) return type(s) == "string" end, function() return tasks:GetTaskLinkUIName(daily or 1) end },
        { "and to which page", function(n) return num(n) ~= nil end, function() return tasks:GetTaskLinkSubID(daily or 1) end },
        { "a link", function(s) return type(s) == "string" end, function() return tasks:GetLinkUIName((first(tasks.taskLinkConfig)) or 1) end },
        { "tasks of a level", 10, function() return tasks:GetTaskPreConditionValueById(tasks:GetTaskLevelListByLevel(10)[1].id) end },
        { "conditions", ANY, function() return { num(tasks:GetConditionValue(main, 1)), num(tasks:GetTaskLevelAwardID(main)) } end },
        { "no task", false, function() return me:IsTaskCompleted(987654) end },
        { "an open task, then a finished one", { false, true }, function()
            local mine = me.taskInfo.task_list[1].id
            local was = me:IsTaskCompleted(mine)
            me:SetTaskFinished(mine)
            return { was, me:IsTaskCompleted(mine) }
        end },
        { "ask for all", ANY, function()
            Wire.ask("UITask", 4096, 4097, { { 1, me.AccountID }, { 2, 1 } }, function(answer) return #answer[4] == 1 end)
        end },
        { "take an award", ANY, function()
            Wire.ask("UITask", 4098, 4099, { { 1, me.AccountID }, { 2, num(main) } }, function(answer) return answer[2][1] == num(main) end)
        end },
    })
end

return Task
