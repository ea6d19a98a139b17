-- The badge books of the main role.
local Badge = screen("UIBadge")

function Badge:Show()
    local system = MainPlayer.Instance.badgeSystemInfo
    local slots = GameSystem.Instance.BadgeSlotsConfig
    local unlocked = zarn.proto.msg.BadgeSlotStatus.UNLOCK
    run("Badges", {
        { "a new book", 91, function()
            local book = system:CreateBadgeBook()
            book.id, book.name = 91, "Mine"
            for i = 1, 2 do
                local slot = system:CreateBadgeSlot()
                slot.id, slot.status = i, unlocked
                table.insert(book.slot_list, slot)
            end
            system:AddBadgeBooks(book)
            return system:GetBadgeBookByBookId(91).id
        end },
        { "a slot", 2, function() return system:GetBadgeSlotByBookIdAndSlotId(91, 2).id end },
        { "a badge in it", 4001, function()
            system:SetBadgeBookSlot(91, 2, 4001, 3, unlocked)
            return system:GetBadgeSlotByBookIdAndSlotId(91, 2).badge_id
        end },
        { "used in the book", 1, function() return system:GetBadgeUseCountInAllSlots(4001, 91) end },
        { "used at most", 1, function() return system:GetBadgeUseCountInAllBooks(4001) end },
        { "levels of the book", 3, function() return system:GetBookProvideTotalBadgeLevelByBookId(91) end },
        { "left over", 0, function() return system:GetBadgeLeftNumExceptAllUsed(987654) end },
        { "left in the book", 0, function() return system:GetBadgeleftNumExceptUsed(987654, 91) end },
        { "unlocked slots", function(n) return num(n) >= 2 end, function() return system:GetAllOwnBadgeBooksNum() end },
        { "the book in use", 91, function()
            local was = system:GetPlayerUserBadgeBookdId()
            system:SavePlayerUseBadgeBookId(91)
            local now = system:GetPlayerUserBadgeBookdId()
            Badge.adds = system:GetSpecificAttrNum(1)
            system:SavePlayerUseBadgeBookId(was)
            return now
        end },
        { "red dots", function(v) return v end, function() return type(system:RefreshBadgeRedDot()) == "boolean" and type(system:RefreshTrainRedDot()) == "boolean" end },
        { "the book goes", NONE, function() system:RemoveBadgeBook(91) return system:GetBadgeBookByBookId(91) end },
        { "slots", function(n) return n > 0 end, function() return size(slots:GetAllConfigs()) end },
        { "a slot's levels", ANY, function()
            local id, slot = first(slots:GetAllConfigs())
            return { num(slot:GetGoodsId(1)), num(slot:GetDebrisNum(1)), num(slot:GetTotalDebrisNum(1)) }
        end },
        { "a level that isn't there", 0, function() local _, slot = first(slots:GetAllConfigs()) return slot:GetGoodsId(99) end },
        { "recommended", true, function()
            local table = GameSystem.Instance.badgeRecommendConfig
            local role, badges = first(table:GetAllConfigs())
            return table:GetConfig(role).level1 == badges.level1
        end },
        { "my own slot", 60, function()
            local slot = make(BadgeSlotBaseConfig)
            slot.levelDebris = { [2] = 20, [3] = 40 }
            return slot:GetTotalDebrisNum(2)
        end, "levels 2 and 3 take 20 and 40" },
        { "one book more by message", ANY, function()
            Wire.ask("UIBadge", 4948, 4958, {}, function() return system:GetBadgeBookByBookId(92).name == "New" end)
        end, "the platform then sends all books" },
        { "a book drawn by lot", ANY, function()
            Wire.ask("UIBadge", 4965, 4966, { { 1, 4001 } }, function() return system:GetBadgeBookByBookId(92).name == "Lucky" end)
        end },
        { "another name by message", ANY, function()
            Wire.ask("UIBadge", 4946, 4947, { { 1, 1 }, { 2, "Home" } }, function(answer) return answer[3][1] == "Home" end)
        end },
    })
end

return Badge
