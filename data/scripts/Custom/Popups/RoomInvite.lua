-- Asks whom to invite into the room, and does so.
local Invite = Screen()

function Invite:Awake()
    self:OnClick("Window/Close", self.Close)
    self:OnClick("Window/Cancel", self.Close)
    self:OnClick("Window/OK", self.Send)
end

function Invite:Send()
    local name = self:Part("Window/Name", "Input").value
    local request = {type = "RAT_INVITE", user_info = {name = name}}
    self:Ask(MsgID.RoomActionReqID, request, MsgID.RoomActionRespID, function()
        self:Close()
        Look.Tip(Text("ROOM_INVITED"))
    end)
end

return Invite
