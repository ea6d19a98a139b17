-- Friends. The platform sends the lists of friends as messages, and this screen stores them.
local Friend = screen("UIFriend")

local kinds = { friends = 5, black = 10, applications = 11, gifts = 12 }

function Friend:Show()
    self.lists = {}
    run("Friends", {
        { "listen", ANY, function()
            LuaHelper.RegisterPlatMsgHandler(2113, function(body)
                local answer = Wire.decode(body)
                self.lists[answer[1][1]] = answer[3]
            end, "UIFriend")
            after(2, function() expect("Friends: all four lists have come", 4, function() return size(self.lists) end) end)
        end },
        { "nothing to listen with", ANY, function() LuaHelper.RegisterPlatMsgHandler(2113, nil, "UIFriend") end, "an error is logged, nothing else" },
        { "ask", ANY, function()
            for _, kind in pairs(kinds) do LuaHelper.SendPlatMsgFromLua(2112, Wire.encode { { 1, kind } }) end
        end },
        { "to the game server, without one", ANY, function() LuaHelper.SendGameMsgFromLua(2112, Wire.encode { { 1, 5 } }) end, "dropped silently" },
        { "lines of somebody unwanted", { 1, 0 }, function()
            local before = #MainPlayer.Instance.WorldChatList
            MainPlayer.Instance:RemoveWorldMsgList("10001")
            return { before, #MainPlayer.Instance.WorldChatList }
        end },
        { "may I shout?", false, function() return MainPlayer.Instance:isCanWorldChat() end, "not without a megaphone" },
        { "rude words", function(s) return type(s) == "string" end, function() return CommonFunction.FilterDirtyWordFilter("hello\nthere", false) end },
        { "without line breaks", "hellothere", function() return CommonFunction.FilterDirtyWordFilter("hello\nthere", true) end },
        { "chat events", ANY, function()
            MainPlayer.Instance.onNewChatMessage = LuaHelper.Action(function() self.heard = true end)
            MainPlayer.Instance.onNewChatMessage = nil
        end },
    })
end

function Friend:OnDestroy()
    LuaHelper.UnRegisterPlatMsgHandler(2113, "UIFriend")
    LuaHelper.UnRegisterPlatMsgHandler(2113, "never seen")      -- only logs a warning
end

return Friend
