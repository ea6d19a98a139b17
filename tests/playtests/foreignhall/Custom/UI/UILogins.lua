-- Who is logged in, what he did for the first time on this device, and what he has paid.
local Logins = screen("UILogins")

function Logins:Show()
    run("Who is here", {
        { "has an id", function(id) return id ~= "" and id == SDKStaticManager.GetOpenID() end, function() return SDKStaticManager.UserOpenID() end },
        { "and a credential", function(key) return type(key) == "string" end, function() return SDKStaticManager.GetAccesskey() end },
        { "came through", 20, function() return SDKStaticManager.GetAreaId() end, "PlatPC is 20" },
        { "to the area", 1, function() return SDKStaticManager.GetZoneId() end },
        { "with a friends' network, once", { true, false }, function()
            local isFirst = LoginIDManager.IsFristLoginFB()
            LoginIDManager.SetFristLoginFB()
            return { isFirst, LoginIDManager.IsFristLoginFB() }
        end },
    })
    run("Receipts", {
        { "wait for their account", { "a", "b" }, function()
            for _, receipt in ipairs { "a", "b", "a" } do LoginIDManager.AddRechargeInfo("stranger", receipt) end
            return LoginIDManager.CheckRechangeInfo("stranger")
        end },
        { "and are nobody else's", NONE, function() return LoginIDManager.CheckRechangeInfo("another") end },
        { "until they are credited", { "b" }, function()
            LoginIDManager.DelRechangeInfo("another", "b")
            LoginIDManager.DelRechangeInfo("stranger", "a")
            return LoginIDManager.CheckRechangeInfo("stranger")
        end },
        { "or given up", NONE, function() LoginIDManager.ClearRechangeInfo("stranger") return LoginIDManager.CheckRechangeInfo("stranger") end },
    })
end

return Logins
