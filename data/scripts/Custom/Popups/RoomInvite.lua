-- Invites a player to the room by his name. If the name is empty, invites the last guest again, for a rematch.
local Invite = Screen()

function Invite:Awake()
    self:OnClick("Window/Close", self.Close)
    self:OnClick("Window/Cancel", self.Close)
    self:OnClick("Window/OK", self.Send)
    self:Listen(self:Field().onSubmit, self.Send)
    self:Listen(News.screenShown, self.Close) -- another screen has replaced the room
end

function Invite:Start()
    if Rooms.lastGuest ~= "" then self:Field().placeholder = Text("ROOM_INVITE_AGAIN", Rooms.lastGuest) end
    self:Field():Select()
end

function Invite:Field()
    return self:Part("Window/Name", "Input")
end

function Invite:Send()
    local name = self:Field().value:match("^%s*(.-)%s*$")
    if name == "" then name = Rooms.lastGuest end
    if name:lower() == MainPlayer.Instance.Name:lower() then
        return self:SetText("Window/Message", Text("ROOM_INVITE_SELF"))
    end
    local request = {type = "RAT_INVITE", user_info = {name = name}}
    self:Ask(MsgID.RoomActionReqID, request, MsgID.RoomActionRespID, function()
        Rooms.lastGuest = name
        self:Close()
        Look.Tip(Text("ROOM_INVITED"))
    end, function() self:Field():Select() end)
end

return Invite
