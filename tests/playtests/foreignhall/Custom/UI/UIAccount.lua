-- Accounts and preferences on this device, the platform's links and privileges, and sharing.
local Account = screen("UIAccount")

function Account:Show()
    local me = MainPlayer.Instance
    run("Preferences", {
        { "a kept number", 42, function() CommonFunction.PreferSetInt("foreign", 42) CommonFunction.PreferSave() return CommonFunction.PreferGetInt("foreign") end },
        { "an unknown one", 0, function() return CommonFunction.PreferGetInt("never written") end },
        { "a skill's mark", 1, function() me:SetSkillNewState(987, 1) return me:GetSkillNewState(987) end },
        { "a guide's mark", 3, function()
            local was = LoginIDManager.GetFristGuid()
            LoginIDManager.SetFristGuid(3)
            local now = LoginIDManager.GetFristGuid()
            LoginIDManager.SetFristGuid(was)
            return now
        end },
        { "an announcement's version", 1.5, function()
            local was = LoginIDManager.GetAnnounceVersion()
            LoginIDManager.SetAnnouceVersion(1.5)
            local now = LoginIDManager.GetAnnounceVersion()
            LoginIDManager.SetAnnouceVersion(was)
            return now
        end },
        { "a first practice", function(v) return v end, function()
            LoginIDManager.SetFirstPractice(987654)
            return num(LoginIDManager.GetFirstPractice(987654)) == 1
        end },
        { "a first login by a friend's network", ANY, function() return LoginIDManager.IsFristLoginFB() end },
        { "receipts", ANY, function()
            LoginIDManager.AddRechargeInfo("me", "receipt")
            LoginIDManager.DelRechangeInfo("me", "receipt")
            LoginIDManager.ClearRechangeInfo("me")
            return LoginIDManager.CheckRechangeInfo("me")
        end },
        { "to the disk", ANY, function() LoginIDManager.Save() end },
    })
    run("Platform", {
        { "ids", ANY, function() return { SDKStaticManager.UserOpenID(), SDKStaticManager.GetOpenID(), num(SDKStaticManager.GetAreaId()), num(SDKStaticManager.GetZoneId()), SDKStaticManager.GetPfKey(), SDKStaticManager.GetAppId() } end },
        { "base 64", "aGVsbG8=", function() return SDKStaticManager.GetStringToBase64("hello") end },
        { "no address", ANY, function() SDKStaticManager.OpenUrl("") end, "only a warning" },
        { "a share's kind", ANY, function() return SDKStaticManager.GetShareType(1) end },
        { "no share", 0, function() return SDKStaticManager.GetShareType(987654) end },
        { "a share's picture", ANY, function() return SDKStaticManager.GetShareResRandom(1) end },
        { "and its description", function(line) return #line > 0 and not line:find("\n") end, function() return SDKStaticManager.GetShareResRandom(2):ToString() end, "one line" },
        { "share", ANY, function() SDKStaticManager.Share(1, "", function(ok, words) Account.shared = ok end) end },
        { "to a group", ANY, function() SDKStaticManager.ShareAnnounceToGroup("hello", "1", 987654) end },
        { "to a friend", ANY, function() SDKStaticManager.FB_Friend_Invitation(987654, "", "", "", function() end) end },
        { "a picture of the screen", ANY, function() SDKStaticManager.Screenshot(function(path) Account.picture = path end) end },
        { "privileges", false, function() return PlatformPrivilegeManager.CheckLoginPrivilege(9) end },
        { "links", function(v) return v end, function()
            PlatformPrivilegeManager.LinkFourFlag = true
            return PlatformPrivilegeManager.CheckLinkFlagByIndex(4) and not PlatformPrivilegeManager.CheckLinkFlagByIndex(99)
        end },
        { "a red dot a day", ANY, function()
            PlatformPrivilegeManager.SetRedDotInfoByKey("foreign")
            return { PlatformPrivilegeManager.GetRedDotInfoByKey("foreign"), PlatformPrivilegeManager.CheckRedDotInfoByKey("foreign") }
        end },
        { "a privilege comes and goes", ANY, function() PlatformPrivilegeManager.FreshPrivilege(2, false) PlatformPrivilegeManager.FreshPrivilege(2, true) end },
        { "its row", ANY, function() return GameSystem.Instance.PlatformPrivilegeConfig:GetPlatformPrivilegeDataByID(1) end },
        { "a month more", ANY, function() PlatformPrivilegeManager.PayMonth(1) end },
        { "more data", ANY, function() PlatformPrivilegeManager.RequestDataMore(function(show) Account.more = show end) end },
        { "service", ANY, function() me:OpenPlayerPlat() return me:EnterServiceQuestion() end },
        { "time between events", ANY, function()
            local events = SDKManager.UmengSdk.Instance
            events:setBeginTime("a", 1)
            events:setBeginTime("b", 3)
            events:count("a", "")
            events:countWithProperty("a", "{}")
            events:countEventTime("a", "2")
            return events:getDeltaTime("b", "a")
        end },
        { "a reminder", ANY, function() CommonFunction.SetPushInfo(1, 5, 0, 0, 3600, "Come back!") end },
        { "comments in the store", ANY, function() LuaHelper.TryTriggerAppCmt(1, 1) LuaHelper.SaveAppCmtState() end },
        { "red dots", false, function() me:AddRedDot(4) me:DisRedDot(4) return me:GetRedDot(4) end },
        { "an account's number", "12", function() return tostring(num(PlatNetwork.Instance:converToUlong("12"))) end },
        { "not a number", 0, function() return PlatNetwork.Instance:converToUlong("x") end },
        { "the session", function(v) return type(v) == "boolean" end, function() return PlatNetwork.Instance:isValidSession() end },
    })
end

return Account
