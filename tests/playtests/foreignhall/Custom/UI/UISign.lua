-- Daily sign-in, awards for newcomers, trials, and adverts.
local Sign = screen("UISign")

function Sign:Show()
    local me, game = MainPlayer.Instance, GameSystem.Instance
    local sign, newcomer, trial, adverts = game.signConfig, game.NewComerSignConfig, game.trialConfig, game.AdConfigData
    self:Listen()
    run("Sign-in", {
        { "month", function(n) return num(n) >= 1 and num(n) <= 12 end, function() return sign:GetCurrentMonth() end },
        { "days", function(n) return num(n) >= 0 end, function() return sign:GetSignDays() end },
        { "first day", true, function() return sign:GetDaySignData(1).award_count > 0 end },
        { "no such day", NONE, function() return sign:GetDaySignData(987654) end },
        { "after five", 5, function() return sign:GetMonthSignData(0).sign_times end },
        { "mine", ANY, function() return me.signInfo and size(me.signInfo.sign_list) end },
        { "sign", ANY, function() Wire.ask("UISign", 4101, 4102, { { 1, 1 }, { 2, 1 } }, function(answer) return answer[2][1] == 1 end) end },
        { "take", ANY, function() Wire.ask("UISign", 4103, 4104, { { 1, 1 }, { 2, 1 } }, function(answer) return answer[1][1] == 1 end) end },
        { "newcomer's first day", true, function()
            local day = newcomer.configData[1]
            return newcomer:GetDayAwardType(1) == day.awardType and newcomer:GetDayAwardNum(1) == day.awardNum
                and newcomer:GetConsumeType(1) == day.consumeType and newcomer:GetConsumeNum(1) == day.consumeNum
        end },
        { "no such day of his", 0, function() return newcomer:GetDayAwardType(987654) end },
        { "in words", newcomer.configData[1].descript, function() return newcomer:GetDayDesc(1, 1) end },
        { "no such kind", NONE, function() return newcomer:GetDayDesc(0, 1) end },
        { "in total", true, function()
            local day, total = first(newcomer.totalConfigData)
            return #newcomer:GetTotalAward(day) == #total.totalAwards and newcomer:GetDayDesc(2, day) == total.descript
        end },
        { "the first trial of a day", true, function() return trial:GetTrialDataByIndex(1, 1).id == trial:GetTrialListByDay(1)[1].id end },
        { "one too many", NONE, function() return trial:GetTrialDataByIndex(1, 987654) end },
        { "the day's first wins", true, function()
            local box = me.luaFirstBoxWinInfo
            return box.win_count == 2 and box.award_win_count[2] == 2 and box.awards[1].value == 100 and box == me.luaFirstBoxWinInfo
        end, "always the same table" },
        { "fixed answers", { 0 }, function() return { me:IsTrialState(1, 1) } end },
        { "more fixed answers", false, function() return me:IsTrialNotReceive() end },
        { "at midnight", ANY, function()
            local bell = LuaHelper.Action(function() Sign.midnight = true end)
            me:AddOnMidNightCome(bell)
            me:RemoveOnMidNightCome(bell)
        end },
        { "a new day", ANY, function() me.NewDayComeNotify = LuaHelper.Action(function() Sign.newDay = true end) me.NewDayComeNotify = nil end },
    })
    run("Adverts", {
        { "of a kind", function(n) return n >= 0 end, function() return size(adverts:getAdDataByCategory(1)) end },
        { "by kind and slot", true, function()
            local id, slot = first(adverts.AdLists)
            return adverts:GetAdData(id).id == id and adverts:GetAdDataByCategoryAndSub_category(slot.category, slot.sub_category).id == id
        end },
        { "all", function(n) return n >= 0 end, function() return size(adverts.AdLists) end },
        { "watched twice", 2, function()
            me:SetAdWatchTime(77, 1, 2)
            return me:GetAdWatchTime(77, 1)
        end },
        { "cooling down", 30, function() me:SetAdCoolDownTime(77, 30) return me:GetAdCoolDownTime(77) end },
        { "next", function(n) return num(n) ~= nil end, function() return me:GetNextAd(1) end },
        { "left of all", true, function() return num(me:GetCanRewardCount(1)) <= num(me:GetTotalRewardCount(1)) end },
        { "watch", ANY, function()
            local manager = AdManager.Instance
            manager:ShowRewardAd("unit", function() Sign.watched = true end)
            manager:ShowBannerAd("unit")
            manager:showInsertAd("unit")
            manager:showOpenAd("unit")
        end },
        { "an answer", ANY, function() AdManager.Instance:AdManagerCallback('{"adPat":0,"adType":1,"params":"{\\"code\\":0}"}') end },
        { "an answer that is none", ANY, function() AdManager.Instance:AdManagerCallback("") end },
    })
end

-- The screen and its list both wait for the answer, under the screen's name.
function Sign:Listen()
    local answer, heard = zarn.proto.msg.MsgID.SignRespID, ""
    for _, who in ipairs { "screen", "list" } do
        LuaHelper.RegisterPlatMsgHandler(answer, function() heard = heard .. who .. " " end, "UISignIn")
    end
    after(2, function()
        Report("Sign-in: the screen and its list are told", heard:find("^screen list ") ~= nil, heard)
        for _ = 1, 2 do LuaHelper.UnRegisterPlatMsgHandler(answer, "UISignIn") end
    end)
end

return Sign
