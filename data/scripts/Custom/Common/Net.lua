-- Messages to and from the platform, as tables. A screen listens through Screen:Listen, which ends with it.
local protobuf = require "pbc/protobuf"

local Net = {}
local signals = {}

function Net.Send(id, message)
    LuaHelper.SendPlatMsgFromLua(id, protobuf.encode(id, message))
end

-- The Signal that is raised with each message of this id.
function Net.Message(id)
    if not signals[id] then
        local signal = Signal()
        LuaHelper.RegisterPlatMsgHandler(id, function(body) signal:Raise(protobuf.decode(id, body)) end, "Net")
        signals[id] = signal
    end
    return signals[id]
end

-- Whether the server has agreed. If it hasn't, the player is told why; `onRead`, if any, is called when he has read it.
function Net.Succeeded(answer, onRead)
    local hasAgreed = (answer.result or ErrorID.SUCCESS) == ErrorID.SUCCESS
    if not hasAgreed then CommonFunction.ShowErrorMsg(answer.result, nil, onRead) end
    return hasAgreed
end

return Net
