-- The guides, which lead new players through the hall: how they start, the current step, the tip bubble, and the
-- conditions of guides.
local Guide = screen("UIGuide")

function Guide:Show()
    local me, guide, check = MainPlayer.Instance, GuideSystem.Instance, ConditionValidator.Instance
    run("Guide", {
        { "a screen opens", ANY, function() guide:ReqBeginGuide("UIGuide") end },
        { "a module begins", function(v) return type(v) == "boolean" end, function() return guide:ReqBeginGuide(987654, false) end },
        { "now running", ANY, function() return guide.curModule and guide.curModule.ID end },
        { "its step", ANY, function() return guide.curStep and guide.curStep.ID end },
        { "asked for", function(v) return type(v) == "boolean" end, function() return guide.requestingBeingGuide end },
        { "hidden", true, function() local was = guide.guideHiding guide.guideHiding = true local now = guide.guideHiding guide.guideHiding = was return now end },
        { "done", true, function() me:SetGuideCompleted(987) local done = me:IsGuideCompleted(987) me:SetGuideUnCompleted(987) return done and not me:IsGuideCompleted(987) end },
        { "still to do", ANY, function() me:SetGuideCompleted(987) return me:GetUncompletedGuide() end },
        { "pause times", ANY, function() guide:RegisterPauseTimeFunc(function(seconds) Guide.pause = seconds end) end },
        { "a bubble", ANY, function()
            local step = make(GuideStep)
            step.ID, step.tipText, step.tipButtonText, step.instructor = 1, "Here is your squad.", "OK", ""
            guide:ShowTip(step)
        end },
        { "an answer that is none", true, function() pcall(function() guide:BeginGuideHandler(nil) end) return true end, "an error at worst" },
        { "an end that is none", true, function() pcall(function() guide:EndGuideHandler(nil) end) return true end },
        { "groups", ANY, function() return { num(guide:SendAchieveConditionModulesBegin(987654)), guide:SendAcheModuleIds() } end },
        { "answered", ANY, function()
            -- The platform's answer to this request goes to the client as well as to this screen.
            LuaHelper.RegisterPlatMsgHandler(4865, function(body) Guide.begun = Wire.decode(body) end, "UIGuide")
            LuaHelper.SendPlatMsgFromLua(4864, Wire.encode { { 1, 1 } })
        end },
        { "my own module", "UIGuide", function() local module = make(GuideModule) module.uiName = "UIGuide" return module.uiName end },
        { "the bubble's parts", "Look!", function()
            local tip = below(self.gameObject, "GuideTip")
            tip.tip, tip.firstButtonVisible, tip.firstButtonText = "Look!", true, "OK"
            tip.nextButtonVisible, tip.instructorVisible = false, false
            tip.instructorPos = vec3(10, 20, 0)
            tip.onFirstButtonClick = function() tip:Hide() end
            tip:Show()
            tip:AutoHide(0.5)
            return tip.tip
        end, "a GuideTip on the node 'Tip'" },
    })
    run("Conditions", {
        { "none", true, function() return check:Validate(ConditionType.None, "") end },
        { "level 0", true, function() return check:Validate(ConditionType.CaptainLevel, "0") end },
        { "level a million", false, function() return check:ValidateCaptainLevel("1000000") end },
        { "my own validator", true, function() return make(ConditionValidator):ValidateNone("") end },
        { "never", false, function() return check:ValidateTattooEquip("") end },
        { "a condition without a check", ANY, function() return check:Validate(ConditionType.TattooUpgrade, "") end },
        { "every check", 29, function()
            local n = 0
            for name, parameter in pairs {
                None = "", CaptainLevel = "1", CareerSectionComplete = "1,1", CareerSectionUI = "1,1", CareerChapterUI = "0", GuideModuleComplete = "1", TaskComplete = "1",
                StarAwardReceive = "1,1", SkillEquip = "1", TattooEquip = "", CreateStep = "1", CurCareerStar = "1", SquadRoleHeadEquiped = "0", AnyEquipmentUpgraded = "",
                TaskAwardReceived = "1", NoExpGoods = "", RoleNotInSquad = "1", AnyRoleImproved = "", AcquiringGoods = "1", FailedAtSection = "1", AnyRoleUpgraded = "",
                SkillOwned = "1", SkillUpgraded = "1", BadgeEquiped = "1", LotteryFree = "1", GuideRunning = "", BadgeSlotEquiped = "1,1", RoleLevelAchieve = "1", FirstRoleLevelAchieve = "1" } do
                assert(type(check["Validate" .. name](check, parameter)) == "boolean", name)
                n = n + 1
            end
            return n
        end },
        { "an open feature", true, function() return GameSystem.Instance.FunctionConditionConfig:ValidateFunc("no such feature") end, "a feature without a row is open" },
        { "by name it isn't", false, function() return GameSystem.Instance.FunctionConditionConfig:ValidateFuncByName("no such feature") end },
        { "its tip", NONE, function() return GameSystem.Instance.FunctionConditionConfig:GetLockTip("no such feature") end },
        { "its level", 0, function() return GameSystem.Instance.FunctionConditionConfig:GetUnlockLevel("no such feature") end },
        { "features by level", ANY, function() return size(GameSystem.Instance.FunctionConditionConfig:GetFuncConditions(ConditionType.CaptainLevel)) end },
        { "features by nothing", NONE, function() return GameSystem.Instance.FunctionConditionConfig:GetFuncConditions(ConditionType.TattooUpgrade) end },
    })
end

function Guide:OnDestroy() LuaHelper.UnRegisterPlatMsgHandler(4865, "UIGuide") end

return Guide
