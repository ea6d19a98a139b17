-- The season's pass.
local Pass = screen("UIPass")

function Pass:Show()
    local me, pass = MainPlayer.Instance, GameSystem.Instance.PassConfigData
    local season = me.QualifyingNewerInfo and num(me.QualifyingNewerInfo.season) or 1
    local group = num(pass:GetGroupBySeason(season))
    run("Pass", {
        { "its group", function(n) return n ~= nil end, function() return group end },
        { "no season", 0, function() return pass:GetGroupBySeason(987654) end },
        { "a season below zero", 0, function() return pass:GetGroupBySeason(-1) end },
        { "awards", function(n) return n >= 0 end, function() return size(pass:GetPassAwardListByGroup(group)) end },
        { "each has its level", true, function()
            for level, award in pairs(pass:GetPassAwardListByGroup(group)) do
                if num(level) ~= num(award.pass_level) then return false end
            end
            return true
        end },
        { "experience of a level", function(n) return num(n) ~= nil end, function() return pass:GetPassLevelExp(1) end },
        { "no level", 0, function() return pass:GetPassLevelExp(987654) end },
        { "mine", ANY, function() return { num(me.pass_card), num(me.pass_exp), num(me.pass_lv), num(me.pass_flag) } end },
        { "a card counts like an item", true, function() return num(me:GetGoodsCount(GlobalConst.PASSCARD)) == num(me.pass_card) end },
        { "events of the pass", { 33, 34, 35, 36 }, function()
            local heard = {}
            me:AddDataChangedDelegate(function(kind) heard[#heard + 1] = num(kind) end, "UIPass")
            me.pass_card, me.pass_exp, me.pass_lv, me.pass_flag = me.pass_card, me.pass_exp, me.pass_lv, me.pass_flag
            me:RemoveDataChangedDelegate("UIPass")
            table.sort(heard)
            return heard
        end },
        { "awards taken", 0, function() return size(me.passCheck_Info.pass_award) end },
        { "take one", ANY, function() Wire.ask("UIPass", 5384, 5385, { { 1, 1 }, { 2, 1 } }, function() return me.passCheck_Info.pass_award[1].award_type[1] == 1 end) end },
        { "my own award", "x", function() local award = make(PassAwardData) award.pass_award = "x" return award.pass_award end },
    })
end

return Pass
