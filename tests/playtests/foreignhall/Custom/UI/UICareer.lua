-- Chapters and sections, practice, modes, activities.
local Career = screen("UICareer")

function Career:Show()
    local me, game = MainPlayer.Instance, GameSystem.Instance
    local career = game.CareerConfigData
    local chapterId, chapter = first(career.chapterConfig)
    local sectionId = first(career.sectionConfig)
    self.chapterID, self.sectionID = num(chapterId), num(sectionId)
    run("Career", {
        { "a chapter", SOME, function() return career:GetChapterData(chapterId).name end },
        { "no chapter", NONE, function() return career:GetChapterData(987654) end },
        { "a section", SOME, function() return career:GetSectionData(sectionId) end },
        { "its goods", true, function() return size(career:GetSectionAllGoodsList(sectionId)) == size(career.sectionAwardsConfig[sectionId]) end },
        { "no award pack", NONE, function() return career:GetAwardPackConfig(987654) end },
        { "awards of a library", true, function()
            local id, library = first(career.careerAwardLibConfig)
            local packs = game.AwardPackConfigData
            return size(career:GetAwardList(id)) == size(packs:GetAwardPackDatasByID(library.award_pack[1])) and size(career:GetAwardList(id)) > 0
        end, "those of its first pack" },
        { "no library", NONE, function() return career:GetGoodsList(987654, 1) end },
        { "a star's condition", SOME, function() return career:GetStarConditionString((first(career.starConditionConfig)), 12):match("12") end },
        { "my chapter", true, function() return me:CheckChapter(chapterId) or me:AddChapter(chapterId) end },
        { "it has a first section", true, function() return me:CheckSection(chapterId, career:GetChapterData(chapterId).first_section_id) end },
        { "another section", true, function() me:AddSection(chapterId, 987654) return me:CheckSection(chapterId, 987654) end },
        { "it's unfinished", false, function() return me:CheckSectionComplete(chapterId, 987654) end },
        { "open", 1, function() me:SetSectionActivate(chapterId, 987654) return me:CheckSectionActivate(chapterId, 987654) end },
        { "its role", 1, function() me:SetGetRole(chapterId, 987654) return me:CheckGetRole(chapterId, 987654) end },
        { "all of it", false, function() return me:CheckAllSectionComplete(chapterId) end },
        { "the furthest", function(n) return num(n) ~= nil end, function() return me:GetCurCompleteSec() end },
        { "the second chapter is closed", ANY, function() return me:CheckChapterComplete(chapterId) end },
    })
    local practice = game.PractiseConfig
    run("Practice", {
        { "rows", function(n) return num(n) >= 0 end, function() return practice.Count end },
        { "one after another", true, function()
            local n = 0
            for _ in each(practice) do n = n + 1 end
            return n == num(practice.Count)
        end },
        { "against the computer", true, function()
            local table, n = game.PracticePveConfig, 0
            for _ in each(table) do n = n + 1 end
            return n == num(table.Count)
        end },
        { "done", true, function() me:SetPractiseCompleted(987, true) return me:IsPractiseCompleted(987) end },
        { "done for the first time", true, function() me:SetFirstPractiseCompleted(987, true) return me:IsFirstPractiseCompleted(987) end },
        { "done against the computer", true, function() me:SetPractisePveCompleted(987, true) return me:IsPractisePveCompleted(987) end },
        { "left today", function(n) return num(n) ~= nil end, function() return me:GetRemainTimes() end },
        { "hard modes", 3, function()
            local was = me.GrabZoneHard
            me.GrabZoneHard = 3
            local now = me.GrabZoneHard
            me.GrabZoneHard = was
            return now
        end, "kept in the account's preferences" },
        { "bull fight", { 2, 1 }, function()
            me:SetBullFightTimes(2)
            me:SetBullFightCompleteByClient()
            return { me.BullFight.times, me.BullFight.complete[me.BullFightHard] }
        end, "the chosen difficulty is done" },
        { "a mode", ANY, function() return game.GameModeConfig:GetGameMode(1) end },
        { "a scene", ANY, function() return game.SceneInfoConfig:GetSceneByID(1) end },
        { "free times", 1, function() return game.FreeLimitTimeCfgs:GetCfg(1).id end },
        { "an activity", true, function()
            local chest = game.activityConfig.activityConfig[1]
            return game.activityConfig:GetActivityData(chest.type, chest.id).awards == chest.awards
        end },
        { "its condition", { 3, 2 }, function()
            local mine = me.activeList[1].activity_id
            me:SetConditionState(mine, 0, 3)
            me:SetActiveState(mine, 2)
            return { me:GetConditionInfoById(mine).progress[1].state, me:GetConditionInfoById(mine).state }
        end, "conditions count from 0" },
        { "no condition", NONE, function() me:SetConditionState(987654, 0, 1) me:SetActiveState(987654, 1) return me:GetConditionInfoById(987654) end },
        { "buffs", true, function()
            local buffs = game.BuffOutFightConfig
            local id = first(buffs.configs)
            return buffs:GetType(id) > 0 and buffs:GetSType(id) > 0
        end },
        { "a skill that can be raised", SOME, function()
            local up = game.skillUpConfig
            for _, offer in ipairs(game.StoreGoodsConfigData:GetStoreGoodsDataList(2)) do
                local id = offer.store_good_id
                local gains = size(up:GetSkillAttr(id, 2))
                if gains > 0 and gains == size(up:GetSkillAttrSymbol(id, 2)) and size(up:GetSkillConsume(id, 2)) > 0 then return id end
            end
        end },
        { "no skill", NONE, function() return game.skillUpConfig:GetSkillAttr(987654, 1) end },
        { "skills that are activated", 1, function()
            me:InitSkillActivatedInfo({ info = { { group = 1, id = 9101 } } })
            return #Wire.decode(SGInfoCtrl.body)[1]
        end, "the body as a byte text" },
        { "levels of a role", ANY, function() local levels = game.RoleLevelConfigData return { num(levels:GetMaxExp(1)), num(levels:GetFactor(1)), size(levels:GetItem(1)) } end },
        { "an opponent", ANY, function() local id = 10001 return { game.NPCConfigData:GetName(id), game.NPCConfigData:GetIcon(id), num(game.NPCConfigData:GetShapeID(id)) } end },
    })
end

-- The client never calls this function. If a guide waits for certain goods, the client calls HasGoods of
-- GoodsAcquirePopup instead.
function Career:HasGoods(id) return self.goods ~= nil and self.goods[num(id)] ~= nil end

return Career
