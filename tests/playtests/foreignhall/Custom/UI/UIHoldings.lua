-- What the account holds: the hall changes its records, walks through its maps in the order of the files, and keeps its
-- roles and goods.
local Holdings = screen("UIHoldings")
local me, game, msg = MainPlayer.Instance, GameSystem.Instance, zarn.proto.msg

local function ascending(map)
    local last, count = 0, 0
    for id in pairs(map) do
        if num(id) < last then return id .. " after " .. last end
        last, count = num(id), count + 1
    end
    return count > 1
end

function Holdings:Show()
    local id = num(me.MasterID)
    run("Own records", {
        { "the day is signed", { 1, 2 }, function()
            me.signInfo.signed = 1
            local sign = me.signInfo
            sign.signed_times = 2
            return { me.signInfo.signed, me.signInfo.signed_times }
        end, "the account holds the server's record itself" },
        { "the same record again", true, function()
            return me.signInfo == me.taskInfo.sign_info and me:GetRoleInfo(id) == me:GetRole(id).m_roleInfo and me.signInfo ~= me.taskInfo
        end, "a screen may check whether it still shows the current record" },
        { "a day is added to the list", { 3, 4 }, function()
            local days = me.signInfo.sign_list
            days[1], days[2] = 3, 4
            me.signInfo.sign_list = days
            return me.signInfo.sign_list
        end, "a list is a copy that is assigned again" },
        { "a race more", 5, function()
            local info = me:GetRoleInfo(id)
            info.qualifying.show_race_times = 5
            return me:GetRoleMatchTimes(id)
        end, "a record within a record" },
        { "the role's own record", 9, function()
            local role = me:GetRole(id)
            local was = role:GetQuality()
            role.m_roleInfo.quality = 9
            local now = role:GetQuality()
            role.m_roleInfo.quality = was
            return now
        end },
        { "runs of the day", 6, function()
            me.RaceInfo.run_times = 6
            return me.PvpRunTimes
        end },
        { "a badge in its slot", 4, function()
            local books = me.badgeSystemInfo
            books:AddBadgeBooks({ id = 55, slot_list = { { id = 1, badge_id = 3 } } })
            books:GetBadgeSlotByBookIdAndSlotId(55, 1).badge_id = 4
            local badge = books:GetBadgeSlotByBookIdAndSlotId(55, 1).badge_id
            books:RemoveBadgeBook(55)
            return badge
        end },
        { "a mail is read", { 1, 0 }, function()
            me:InitMailInfo({ make(msg.MailInfo), make(msg.MailInfo) })
            local mails = me.MailList
            mails[1].id, mails[1].uuid_str, mails[2].id, mails[2].uuid_str = 31, "one", 32, "two"
            me.MailList = mails
            me:GetMailByID(31).state = 1
            return { me:GetMailByUUID("one").state, me:GetMailByUUID("two").state }
        end },
        { "a mail outlives its list", "one", function()
            local mail = me:GetMailByID(31)
            me.MailList = {}
            collectgarbage()
            mail.state = 0
            return mail.uuid_str
        end },
        { "no text is an empty one", NONE, function() return me:GetMailByUUID(nil) end },
        { "no goods without an id", NONE, function() return me:GetGoods(msg.GoodsCategory.GC_SKILL, nil) end },
        { "no skill either", false, function() return me:CheckSkillInRole(id, nil) end },
        { "no slots, no change", true, function()
            local was = me:GetEquipInfoBySlotID(1, 1)
            me:SetEquipInfoByPos(1, nil)
            return me:GetEquipInfoBySlotID(1, 1) == was
        end },
    })
    run("File order", {
        { "chapters", true, function() return ascending(game.CareerConfigData.chapterConfig) end },
        { "sections", true, function() return ascending(game.CareerConfigData.sectionConfig) end },
        { "tasks", true, function() return ascending(game.TaskConfigData.taskMainConfig) end },
        { "clothes", true, function() return ascending(game.FashionShopConfig.configs) end },
        { "sorted goods keep their ids", { 72, 73, 71 }, function()
            local bag, ids = {}, {}
            for place, level in ipairs { 1, 3, 2 } do
                local goods, record = make(Goods), make(msg.GoodsProto)
                record.uuid, record.id, record.level = tostring(70 + place), 4001, level
                goods:Init(record)
                bag[goods:GetUUID()] = goods
            end
            for uuid, goods in pairs(me:SortGoodsDesc(bag)) do
                assert(goods:GetUUID() == uuid)
                ids[#ids + 1] = uuid
            end
            return ids
        end, "the same map, best first" },
        { "goods", true, function() return ascending(game.GoodsConfigData:GetGoodsDicByCategory(msg.GoodsCategory.GC_FASHION)) end },
    })
    run("Other players", {
        { "his role", { 77, 3 }, function()
            local info = make(msg.RoleInfo)
            info.id, info.quality, info.remain_attrs_points = 77, 3, 4
            info.ext_attrs = { { id = 1, value = 12 } }
            local role = Role.New(info)
            role:SetPlayerAttriData()
            assert(role:GetAttriNumByID(1) == 12)
            return { role.m_id, role:GetQuality() }
        end, "a Role is constructed with its record" },
        { "his next role in the same object", { id, 77 }, function()
            local shown = Role.New(me:GetRole(id).m_roleInfo)
            shown.m_roleInfo = { id = 77 }
            return { me:GetRole(id) and id or 0, shown.ID }
        end, "the object gets another record, and the account's own doesn't change" },
        { "of no record", false, function() return (pcall(Role.New, nil)) end },
    })
    self:Kept()
end

-- Keeps some of what the account holds. CheckKept() runs after the connection was lost.
function Holdings:Kept()
    local chapter = select(2, first(me.ChapterList))
    local section = select(2, first(chapter.sections))
    local role, goods = me:GetRole(num(me.MasterID)), select(2, first(me.AllGoodsList)) or me:GetGoodsList(msg.GoodsCategory.GC_SKILL, 9101)[1]
    local name, uuid, id = role.m_name, goods:GetUUID(), section.id
    function CheckKept()
        run("Kept while the connection was lost", {
            { "role", name, function() return role.m_name end },
            { "goods", uuid, function() return goods:GetUUID() end },
            { "chapter", true, function() return chapter:CheckSectionComplete(id) == section.is_complete end },
            { "section", id, function() return section.id end },
        })
    end
end

return Holdings
