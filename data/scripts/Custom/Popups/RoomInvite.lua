-- Invites a player to the room by his name. Platforms know him by his account id, which is looked up first. If the name
-- is empty, invites the last guest again, for a rematch.
local Invite = Screen()

function Invite:Awake()
    self:OnClick("Window/Close", self.Close)
    self:OnClick("Window/Cancel", self.Close)
    self:OnClick("Window/OK", self.Send)
    self:Listen(self:Field().onSubmit, self.Send)
    self:Listen(News.screenShown, self.Close) -- another screen has replaced the room
end

function Invite:Start()
    if Rooms.lastGuest ~= "" then self:Field().placeholder = Text("ROOM_INVITE_AGAIN", Look.Name(Rooms.lastGuest)) end
    self:Field():Select()
end

function Invite:Field()
    return self:Part("Window/Name", "Input")
end

function Invite:Send()
    local name = self:Field().value:match("^%s*(.-)%s*$")
    if name == "" then name = Rooms.lastGuest end
    if name == "" then return self:Field():Select() end
    if name:lower() == MainPlayer.Instance.Name:lower() then
        return self:SetText("Window/Message", Text("ROOM_INVITE_SELF"))
    end
    local function Select() self:Field():Select() end
    self:Ask(MsgID.SearchFriendID, {type = "SFT_PRECISE", name = name}, MsgID.SearchFriendRespID, function(_, found)
        -- `lower` only knows the letters A to Z. So a single player is the right one, whatever his name looks like.
        local friend = #found.info == 1 and found.info[1]
        for _, other in ipairs(found.info) do
            if other.name:lower() == name:lower() then friend = friend or other end
        end
        if not friend then return CommonFunction.ShowErrorMsg(ErrorID.NOT_FIND_PLAYER, nil, Select) end
        if friend.acc_id == MainPlayer.Instance.AccountID then
            return self:SetText("Window/Message", Text("ROOM_INVITE_SELF"))
        end
        self:SendTo(friend, Select)
    end, Select)
end

function Invite:SendTo(friend, onRefusalRead)
    local request = Rooms.Action("RAT_INVITE", {user_info = {acc_id = friend.acc_id, name = friend.name}})
    self:Ask(MsgID.RoomActionReqID, request, Rooms.AnswerTo(RoomActionType.RAT_INVITE), function()
        Rooms.lastGuest = friend.name
        Rooms.invited[friend.acc_id] = {name = friend.name, time = Time.realtime}
        self:Close()
        Look.Tip(Text("ROOM_INVITED"))
    end, onRefusalRead)
end

return Invite
