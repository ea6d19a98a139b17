-- Tests how scripts use message records and configuration tables: they create records, change copies of numbers,
-- replace a table's whole map, and keep a row whose map has been replaced.
local Records = screen("UIRecords")

function Records:Show()
    local game = GameSystem.Instance
    run("Records", {
        { "a made record", 7, function() local goods = make(GoodsAttrConfig) goods.id = 7 return goods.id end },
        { "an empty row of each table", "", function()
            local missing = ""
            for _, row in ipairs { "BadgeAttrBaseConfig", "FashionItem", "FashionMatch", "BodyInfo", "AttrData", "AttrNameData", "DataById",
                "AnnouncementItem", "FashionAttr", "FashionData", "GameMode", "QualifyingAwardsData", "RoleBaseData", "RoleShape", "ItemBase", "TalentItem",
                "SceneData", "SkillSlot", "SkillAttr", "SkillConsumable", "SkillLevel", "SkillGroupInfo" } do
                if not pcall(_G[row].New) then missing = missing .. row .. " " end
            end
            return missing
        end, "each class has its public constructors" },
        { "tables that pairs can read", "", function()
            local maker, unread = game.FashionMakerConfig, ""
            local recipe = maker.fashionMakeConfig[1].id
            for name, all in pairs { stuff = maker:GetStuffByID(recipe), costs = maker:GetMakeCostByID(recipe),
                parts = maker:GetDecomposeCostByID(recipe), icons = game.HeadIconConfig:GetHeadIconConfig(),
                privileges = game.VipPrivilegeConfig:GetExclusive(1) } do
                local ok, key = pcall(function() return next(all[1]) end)
                if not ok or key == nil then unread = unread .. name .. " " end
            end
            return unread
        end },
        { "a protocol record", "book", function() local book = make(zarn.proto.msg.BadgeBook) book.name = "book" return book.name end },
        { "a protocol default", 1, function() return make(zarn.proto.msg.BadgeSlot).status end, "a new slot is LOCKED, 1" },
        { "an enumeration's member", 2, function() return zarn.proto.msg.BadgeSlotStatus.UNLOCK end },
        { "a list inside a record", 2, function()
            local book = make(zarn.proto.msg.BadgeBook)
            table.insert(book.slot_list, make(zarn.proto.msg.BadgeSlot))
            table.insert(book.slot_list, make(zarn.proto.msg.BadgeSlot))
            return size(book.slot_list)
        end },
        { "a number is a value", 0, function()
            local n = IM.Number.zero
            n.raw = 512
            return IM.Number.zero.raw
        end, "copied by value, no identity" },
        { "a changed copy", 512, function() local n = IM.Number.zero n.raw = 512 return n.raw end },
        { "a number of raw steps", 5, function() return IM.Number(5).raw end },
        { "one in raw steps", 1, function() return IM.Number(IM.Number.FractionRange):ToNumber() end },
        { "sums of numbers", 2048, function() return (IM.Number.one + IM.Number.one).raw end },
        { "a product", 512, function() return (IM.Number.one * IM.Number.half).raw end },
        { "a negative", -1024, function() return (-IM.Number.one).raw end },

        { "a row outlives its map", ANY, function()
            local ladder = game.ladderConfig
            local id, level = first(ladder.levels)
            local kept = ladder.levels
            ladder.levels = make(LadderConfig).levels       -- an empty map, as when a season changes
            collectgarbage()
            local name = level and level.name
            ladder.levels = kept
            return id and name
        end, "the maps may be read and replaced" },
        { "a list's element outlives its list", ANY, function()
            local table = game.qualifyingNewerConfig
            local grade, kept = table.grades[1], table.grades
            table.grades = make(QualifyingNewerConfig).grades
            collectgarbage()
            local title = grade.title
            table.grades = kept
            return title
        end },
        { "an added reward", 30, function()
            local reward = make(LadderReward)
            reward.win_times, reward.extra_score = 3, 30
            local rewards = game.ladderConfig.rewards
            rewards[3] = reward
            game.ladderConfig.rewards = rewards
            return game.ladderConfig:GetReward(3).extra_score
        end, "no file fills the rewards, the scripts may" },
        { "stars of a section", 5, function()
            local stars = game.qualifyingNewConfig.maxStarNum
            stars[77] = 5
            game.qualifyingNewConfig.maxStarNum = stars
            return game.qualifyingNewConfig:GetMaxStarNum(77)
        end },
        { "map groups in pairs", { 1, 3, 2, 4 }, function()
            local config = make(MapConfig)
            local ids = config.mapConfigList
            for i = 1, 4 do ids[i] = i end
            return config:SortMapList(ids)
        end, "[1, 2, 3, 4] becomes [1, 3, 2, 4]" },
        { "a product id", "c", function() local r = make(Recharge) r.ios_pid = "a;b;c" return r:GetPid() end },
        { "an operating activity", true, function()
            local id, activity = first(game.ActiveConfig:GetConfig())
            return game.ActiveConfig:GetInfoById(id).name == activity.name
        end },
        { "its page", true, function()
            local id, page = first(game.ActiveConfig:GetConfigSub())
            return game.ActiveConfig:GetConfigById(id).image == page.image
        end },
        { "an activity that isn't there", NONE, function() return game.ActiveConfig:GetInfoById(987654) end },
        { "a page that isn't there", NONE, function() return game.ActiveConfig:GetConfigById(987654) end },
        { "modes of entertainment", ANY, function() return game.entertianmentConfig:GetAllConfig() end },
        { "tables are read as texts", true, function() return CoreConst.IS_READ_TXT_CONFIG end },
        { "sync check", function(v) return type(v) == "boolean" end, function() return CoreConst.IS_SYNC_CHECK end },
        { "a store record as a table", function(t) return type(t) == "table" and t.store_good_id == 9 end, function()
            local goods = make(StoreGoodsData)
            goods.store_good_id = 9
            return goods:GetData()
        end },
        { "a shape's part", 5, function()
            local shape = make(RoleShape)
            shape:SetBodyPart(1, 5)
            return shape:GetBodyPartByInt(1)
        end },
        { "all its parts", { 5, 6 }, function()
            local shape = make(RoleShape)
            shape:SetBodyPart(1, 5)
            shape:SetBodyPart(2, 6)
            return shape:GetPartsArray()
        end },
        { "attributes a role may take", true, function()
            local growth = game.RoleAddAttriConfigData:GetConfigData((first(game.RoleAddAttriConfigData.configs)))
            local i = growth:GetIndexByLevel(growth.m_levelInterval[2].lowLevel)
            return i == 1 and size(growth:GetWeightDicByIndex(i)) > 0 and size(growth:GetPointsAttrByIndex(i)) > 0
        end, "places count from 0" },
        { "stars of an attribute", 0, function() return make(StarAttr):GetAttrValue(1) end },
    })
end

return Records
