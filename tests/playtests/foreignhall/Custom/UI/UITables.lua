-- Reads every configuration table by its class name, as a screen that is newer than the client would.
local Tables = screen("UITables")

-- Each row: the table's class, the number of files that its GetMD5Map returns, and the property of GameSystem that
-- holds the table, if there is one. The number is 0 for a table without files. It is also 0 for the tables that the
-- client reads first, because ConfigBase::Parse empties their list of files.
local all = {
    { "CommonConfig", 0, "CommonConfig" }, { "LanguageConfig", 0, "LanguageConfigData" }, { "MsgCouplingConfig", 0, "MsgCouplingConfig" },
    { "AnnouncementConfig", 0, "AnnouncementConfigData" }, { "PlatformPrivilegeConfig", 0, "PlatformPrivilegeConfig" },
    { "RoleShapeConfig", 1, "RoleShapeConfig" }, { "NPCDataConfig", 2, "NPCConfigData" }, { "AttrNameConfig", 1, "AttrNameConfigData" },
    { "SkillConfig", 5, "SkillConfig" }, { "PractiseConfig", 1, "PractiseConfig" }, { "FashionConfig", 4, "FashionConfig" },
    { "GameModeConfig", 2, "GameModeConfig" }, { "BaseDataConfig", 1, "RoleBaseConfigData2" }, { "RoleAddAttriConfig", 1, "RoleAddAttriConfigData" },
    { "CareerConfig", 6, "CareerConfigData" }, { "MaskWordConfig", 1 }, { "AppStoreCmtConfig", 1, "AppStoreCmtConfig" },
    { "RoleShopConfig", 1, "RoleShopConfig" }, { "NameConfig", 1, "nameConfig" }, { "PassConfig", 3, "PassConfigData" },
    { "PlayerIconConfig", 1, "playerIconConfig" }, { "WeekAwardConfig", 3, "WeekAwardConfigData" }, { "AdConfig", 1, "AdConfigData" },
    { "ActivityConfig", 1, "activityConfig" }, { "SkillUpConfig", 1, "skillUpConfig" }, { "PushConfig", 1, "pushConfig" },
    { "RoleLevelConfig", 1, "RoleLevelConfigData" }, { "TalentConfig", 1, "talentConfig" }, { "VipPrivilegeConfig", 3, "VipPrivilegeConfig" },
    { "TeamLevelConfig", 1, "TeamLevelConfigData" }, { "TaskDataConfig", 4, "TaskConfigData" }, { "StoreGoodsConfig", 2, "StoreGoodsConfigData" },
    { "LoginPushPopConfig", 0, "LoginPushPopConfig" }, { "RankConfig", 1, "RankConfig" }, { "NewComerSignConfig", 1, "NewComerSignConfig" },
    { "BadgeAttrConfig", 1, "BadgeAttrConfigData" }, { "BadgeSlotConfig", 1, "BadgeSlotsConfig" }, { "BadgeRecommendConfig", 1, "badgeRecommendConfig" },
    { "GoodsConfig", 2, "GoodsConfigData" }, { "GoodsComposeNewConfig", 1, "GoodsComposeNewConfigData" }, { "FashionShopConfig", 1, "FashionShopConfig" },
    { "FashionMakerConfig", 1, "FashionMakerConfig" }, { "GoalShowConfig", 4, "goalShowConfig" }, { "SceneInfoConfig", 1, "SceneInfoConfig" },
    { "AwardPackDataConfig", 1, "AwardPackConfigData" }, { "BaseDataBuyConfig", 1, "BaseDataBuyConfigData" }, { "FunctionConditionConfig", 1, "FunctionConditionConfig" },
    { "GuideConfig", 2, "GuideConfig" }, { "LadderConfig", 2, "ladderConfig" }, { "LotteryConfig", 2, "LotteryConfig" }, { "TrialConfig", 1, "trialConfig" },
    { "SignConfig", 2, "signConfig" }, { "QualifyingNewerConfig", 3, "qualifyingNewerConfig" }, { "QualifyingNewConfig", 2, "qualifyingNewConfig" },
    { "PracticePveConfig", 1, "PracticePveConfig" }, { "BuffOutFightConfig", 1, "BuffOutFightConfig" }, { "BGMConfig", 1, "BGMConfig" },
    { "EntertainmentCConfig", 0, "entertianmentConfig" }, { "CorpsIconInfoConfig", 1, "CorpsIconInfoConfig" }, { "CorpsGradeConfig", 1, "CorpsGradeConfig" },
    { "RoleTaskConfig", 1 }, { "RoleGradeConfig", 1 }, { "ExperienceRoleConfig", 1 }, { "FirstBoxWinConfig", 2, "FirstBoxWinConfig" },
    { "ShareActivityConfig", 1 }, { "HeadIconConfig", 1, "HeadIconConfig" }, { "FreeLimitTimeConfig", 1, "FreeLimitTimeCfgs" },
    { "SceneConfig", 1, "SceneConfig" }, { "PhRegainConfig", 1, "PhRegainConfig" }, { "AttrDataConfig", 1, "AttrDataConfigData" },
    { "PractiseStepConfig", 2, "PractiseStepConfig" }, { "AIConfig", 2, "AIConfig" }, { "StealConfig", 1, "StealConfig" },
    { "SpecialActionConfig", 2, "SpecialActionConfig" }, { "MatchSoundConfig", 1, "matchSoundConfig" }, { "ArticleStrengthConfig", 1, "ArticleStrengthConfig" },
    { "ReboundAttrConfig", 1, "ReboundAttrConfigData" }, { "BodyInfoListConfig", 1, "BodyInfoListConfig" }, { "DebugConfig", 1, "DebugConfig" },
    { "FightingCapacityConfig", 3, "FightingCapacityConfig" }, { "GameMatchConfig", 8, "gameMatchConfig" }, { "HedgingConfig", 1, "HedgingConfig" },
    { "MatchAchievementConfig", 1, "MatchAchievementConfig" }, { "MatchMsgConfig", 1, "matchMsgConfig" }, { "MatchPointsConfig", 11, "MatchPointsConfig" },
    { "ShootSolutionManager", 37, "shootSolutionManager" }, { "AnimationSampleManager", 2 }, { "KeySettingConfig", 1 },
    { "MassBallRefreshConfig", 1 }, { "AnimationBlendConfig", 1, "AnimationBlendConfig" }, { "SceneDynamicADConfig", 1, "SceneDynamicADConfig" },
    { "ShareConfig", 3, "ShareConfig" },
}

-- Each row: the table's class, the property of GameSystem that holds the table (or nil), the function, and its
-- arguments with their names. Each function is called by the name of its class and, if there is a property, also
-- directly on the table in that property. Both calls must return the same.
local queries = {
    { "CommonConfig", "CommonConfig", "GetString", { { "key", "gGoldGoodsID" } } },
    { "CommonConfig", "CommonConfig", "GetUInt", { { "key", "gGoldGoodsID" } } },
    { "LanguageConfig", "LanguageConfigData", "GetInfoByName", { { "name", "BUTTON_OK" } } },
    { "LanguageConfig", "LanguageConfigData", "ContainsString", { { "name", "BUTTON_OK" } } },
    { "AnnouncementConfig", "AnnouncementConfigData", "GetOpenItem", {} },
    { "AttrNameConfig", "AttrNameConfigData", "GetAttrSymbol", { { "id", 1 } } },
    { "AttrNameConfig", "AttrNameConfigData", "GetAttrNameById", { { "id", 1 } } },
    { "AttrNameConfig", "AttrNameConfigData", "GetTypeBySymbolById", { { "attrId", 1 } } },
    { "AttrNameConfig", "AttrNameConfigData", "GetMaxPointByID", { { "id", 1 } } },
    { "AttrNameConfig", "AttrNameConfigData", "GetTypeBySymbol", { { "symbol", "shoot_near" } } },
    { "BaseDataConfig", "RoleBaseConfigData2", "GetPosition", { { "roleID", "role" } } },
    { "BaseDataConfig", "RoleBaseConfigData2", "GetAttrValue", { { "roleId", "role" }, { "attrid", 1 } } },
    { "BaseDataConfig", "RoleBaseConfigData2", "GetIcon", { { "roleID", "role" } } },
    { "BaseDataConfig", "RoleBaseConfigData2", "GetIntro", { { "roleID", "role" } } },
    { "BaseDataConfig", "RoleBaseConfigData2", "GetIntTalent", { { "roleID", "role" } } },
    { "BaseDataConfig", "RoleBaseConfigData2", "GetTalent", { { "roleID", "role" } } },
    { "BaseDataConfig", "RoleBaseConfigData2", "GetRecruitIdByID", { { "roleID", "role" } } },
    { "BaseDataConfig", "RoleBaseConfigData2", "GetRecruitValueByID", { { "roleID", "role" } } },
    { "SkillConfig", "SkillConfig", "getSlotCount", {} },
    { "PassConfig", "PassConfigData", "GetGroupBySeason", { { "season", 1 } } },
    { "PassConfig", "PassConfigData", "GetPassLevelExp", { { "level", 1 } } },
    { "RoleGradeConfig", nil, "GetMaxGrade", {} },
    { "LadderConfig", "ladderConfig", "GetLevelByScore", { { "score", 0 } } },
    { "TrialConfig", "trialConfig", "GetTotalScore", {} },
    { "SignConfig", "signConfig", "GetSignDays", {} },
    { "SignConfig", "signConfig", "GetCurrentMonth", {} },
    { "NewComerSignConfig", "NewComerSignConfig", "GetDayAwardType", { { "day", 1 } } },
    { "QualifyingNewerConfig", "qualifyingNewerConfig", "GetInviteLimit", { { "grade", 1 } } },
    { "QualifyingNewerConfig", "qualifyingNewerConfig", "GetMaxStarNum", { { "section", 1 } } },
    { "QualifyingNewConfig", "qualifyingNewConfig", "GetMaxStarNum", { { "section", 1 } } },
    { "TaskDataConfig", "TaskConfigData", "GetTypeById", { { "id", 1 } } },
    { "CareerConfig", "CareerConfigData", "GetStarConditionString", { { "id", 1 }, { "value", 7 } } },
    { "PushConfig", "pushConfig", "GetPushConfigFrameCount", {} },
    { "MassBallRefreshConfig", nil, "GetRefreshInfoCount", {} },
}

function Tables:Show()
    Report("Tables: there are 92", #all == 92, tostring(#all))
    for _, t in ipairs(all) do
        local class, files, property = t[1], t[2], t[3]
        expect("Tables: " .. class .. " by its name", files, function()
            return size(LuaHelper.GetConfigDataIList(class, "GetMD5Map", {}))
        end, "every table class can be reached by name; one entry for each of its files")
        expect("Tables: " .. class .. " by the twin", ANY, function() return LuaConfigMgr.CallConfigFunction(class, "CheckState", {}) end)
        if property then
            expect("Tables: GameSystem." .. property, SOME, function() return GameSystem.Instance[property] end)
        end
    end
    for _, property in ipairs { "DunkRateConfig", "AttrReduceConfig", "qualifyingConfig", "starAttrConfig", "qualityAttrCorConfig", "roleGiftConfig", "MapConfig" } do
        expect("Tables: GameSystem." .. property, NONE, function() return GameSystem.Instance[property] end, "the registry doesn't hold it")
    end

    local role = num(MainPlayer.Instance.MasterID)
    for _, q in ipairs(queries) do
        local class, property, operation, arguments = q[1], q[2], q[3], q[4]
        local named, ordered = {}, {}
        for i, a in ipairs(arguments) do
            ordered[i] = a[2] == "role" and role or a[2]
            named[a[1]] = ordered[i]
        end
        local byName
        expect("Tables: " .. class .. "." .. operation .. " by names", ANY, function()
            byName = LuaHelper.CallConfigFunction(class, operation, named)
            return byName
        end)
        if property then
            expect("Tables: " .. class .. "." .. operation .. " answers alike", true, function()
                local table = GameSystem.Instance[property]
                local direct = table[operation](table, unpack(ordered))
                return direct == byName or tostring(direct) == tostring(byName)
            end, "called by name with the parameters' names it is the same operation")
        end
    end

    run("Tables", {
        { "an unknown class", NONE, function() return LuaHelper.CallConfigFunction("NoSuchConfig", "GetConfig", {}) end },
        { "a class that is no table", NONE, function() return LuaHelper.CallConfigFunction("MainPlayer", "GetRole", {}) end },
        { "an unknown operation", NONE, function() return LuaHelper.CallConfigFunction("GoodsConfig", "NoSuchOperation", {}) end },
        { "a wrong argument", NONE, function() return LuaHelper.CallConfigFunction("LadderConfig", "GetSeason", { season = "x" }) end },
        { "no result is 0", 0, function() return LuaHelper.GetConfigDataInt32("LadderConfig", "CheckState", {}) end },
        { "unsigned", ANY, function() return LuaHelper.GetConfigDataUInt32("PassConfig", "GetPassLevelExp", { level = 1 }) end },
        { "text", SOME, function() return LuaHelper.GetConfigDataString("CommonConfig", "GetString", { key = "gGoldGoodsID" }) end },
        { "a row as a table", function(row) return type(row) == "table" and num(row.id) == role end, function()
            return LuaHelper.GetConfigDataLuaTable("BaseDataConfig", "GetConfigData", { roleID = role })
        end, "the record's public fields under their names" },
        { "a dictionary", function(map) return type(map) == "table" and next(map) ~= nil end, function()
            return LuaHelper.GetConfigDataIDictionary("BadgeSlotConfig", "GetAllConfigs", {})
        end },
        { "a dictionary by the twin", function(map) return type(map) == "table" and next(map) ~= nil end, function()
            return LuaConfigMgr.GetConfigDataIDictionary("BadgeRecommendConfig", "GetAllConfigs", {})
        end },
        { "a sequence counts from \"0\"", function(rows) return rows["0"] ~= nil and rows[1] == nil end, function()
            return LuaHelper.GetConfigDataIEnumerable("AttrNameConfig", "GetDataByType", { newType = 1 })
        end, "a plain sequence has the keys \"0\", \"1\", ..." },
        { "a list counts from 1", ANY, function() return LuaHelper.GetConfigDataIList("AttrNameConfig", "GetDataByType", { newType = 1 }) end },
        { "parse attributes", function(t) return num(t[1]) == 20 and num(t[3]) == 5 end, function() return LuaHelper.ParseAttrTable("1:20&3:5") end, "1 -> 20, 3 -> 5" },
        { "parse nonsense", true, function() return not pcall(LuaHelper.ParseAttrTable, "x:y") end, "the parser's error reaches the script" },
        { "goal shows", function(t) return type(t) == "table" end, function() return LuaHelper.GetShowLuaDatas() end },
        { "skill slots", function(t) return type(t) == "table" end, function() return LuaHelper.GetSkillSlotConfig() end },
        { "task of a role", ANY, function() return LuaHelper.GetRoleTaskConfig(1) end },
        { "grade of a role", ANY, function() return LuaHelper.GetRoleGradeConfig(11) end },
        { "trial card", ANY, function() return LuaHelper.GetExperienceCardData(1) end },
        { "role shop", ANY, function() return LuaHelper.GetRoleShopData(role) end },
        { "first box", function(t) return type(t) == "table" end, function() return LuaHelper.GetFirstBoxWin(1) end },
        { "first box's effect", ANY, function() return LuaHelper.GetFirstWinEffect(1, 1) end },
        { "login pop-up", NONE, function() return LuaHelper.GetLoginPushPopConfig(987654) end },
        { "its picture", "none", function()
            local got = "no call"
            LuaHelper.LoadLoginPushPopTexture(987654, function(texture) got = texture == nil and "none" or "some" end)
            return got
        end, "without a record the callback gets none" },
        { "treasure", function(t) return type(t) == "table" end, function() return LuaHelper.GetSnatchTreasureByType(1) end },
        { "season statistics", ANY, function() return LuaHelper.GetNewSeasonStatsInfo() end },
        { "protocol match type", ANY, function() return LuaHelper.GetOrginMatchType(1) end },
        { "privilege out of range", 0, function() return LuaHelper.GetPrivilegeValue(nil, 5, 0) end },
        { "attribute names by type", function(all) return size(all) ~= nil end, function() return InterfaceForLua.GetAttrNameDataByType(1) end },
    })
end

return Tables
