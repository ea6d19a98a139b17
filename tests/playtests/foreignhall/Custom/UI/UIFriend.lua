-- Friends: their lists come as messages, this screen keeps them.
local Friend = screen("UIFriend")

local kinds = { friends = 5, black = 10, applications = 11, gifts = 12 }

function Friend:Show()
    self.lists = {}
    run("Friends", {
        { "listen", ANY, function()
            LuaHelper.RegisterPlatMsgHandler(2113, function(body)
                local answer = Wire.decode(body)
                self.lists[answer[1][1]] = answer[3] or {}
                Report("Friends: answer", true, "list " .. answer[1][1] .. " has " .. #(answer[3] or {}) .. " entries")
            end, "UIFriend")
        end },
        { "nothing to listen with", ANY, function() LuaHelper.RegisterPlatMsgHandler(2113, nil, "UIFriend") end, "an error is logged, nothing else" },
        { "ask", ANY, function()
            for _, kind in pairs(kinds) do LuaHelper.SendPlatMsgFromLua(2112, Wire.encode { { 1, kind } }) end
        end },
        { "add one", ANY, function() LuaHelper.SendPlatMsgFromLua(2112, Wire.encode { { 1, 2 }, { 4, { { 1, "10001" } } } }) end },
        { "to the game server, without one", ANY, function() LuaHelper.SendGameMsgFromLua(2112, Wire.encode { { 1, 5 } }) end, "dropped silently" },
        { "chat lines", function(n) return n >= 0 end, function() return size(MainPlayer.Instance.WorldChatList) end },
        { "lines of somebody unwanted", ANY, function() MainPlayer.Instance:RemoveWorldMsgList("10001") end },
        { "may I shout?", function(v) return type(v) == "boolean" end, function() return MainPlayer.Instance:isCanWorldChat() end },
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
    LuaHelper.UnRegisterPlatMsgHandler(2113, "never seen")      -- only a warning
end

return Friend
