-- Sends messages to the platform, and receives its messages, as tables. Screens call Screen:Listen instead of
-- Net.Message, because Screen:Listen unsubscribes when the screen is destroyed.
local protobuf = require "pbc/protobuf"

local Net = {}
local signals = {}

function Net.Send(id, message)
    LuaHelper.SendPlatMsgFromLua(id, protobuf.encode(id, message))
end

-- Returns whether the platform receives messages now, and can answer them.
function Net.IsOnPlatform()
    return GameSystem.Instance.mNetworkManager.connPlat and PlatNetwork.Instance.plat_entered
end

-- Returns the Signal that is raised with each message of this id.
function Net.Message(id)
    if not signals[id] then
        local signal = Signal()
        LuaHelper.RegisterPlatMsgHandler(id, function(body) signal:Raise(protobuf.decode(id, body)) end, "Net")
        signals[id] = signal
    end
    return signals[id]
end

-- Returns whether the server has accepted the request. If not, shows the player the reason, and calls `onRead`, if
-- given, once he has read it.
function Net.Succeeded(answer, onRead)
    local hasAgreed = (answer.result or ErrorID.SUCCESS) == ErrorID.SUCCESS
    if not hasAgreed then CommonFunction.ShowErrorMsg(answer.result, nil, onRead) end
    return hasAgreed
end

return Net
