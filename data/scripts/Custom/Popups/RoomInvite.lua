-- Invites players to the room. The player types a name, taps the button of a missing friend, or leaves the field empty
-- to invite all missing friends.
local Invite = Screen()

local MARGIN = 16 -- above and below the friends' buttons, together

function Invite:Awake()
    self.height = self:Part("Window", "Sprite").height
    self:OnClick("Window/Close", self.Close)
    self:OnClick("Window/Cancel", self.Close)
    self:OnClick("Window/OK", self.Send)
    self:Listen(self:Field().onSubmit, self.Send)
    self:Listen(News.screenShown, self.Close) -- another screen has replaced the room
end

function Invite:Start()
    self:Field():Select()
end

function Invite:Field()
    return self:Part("Window/Name", "Input")
end

function Invite:SetData(room)
    self.room = room
    local friends = Rooms.Friends()
    table.sort(friends) -- so that their buttons stay in the same order
    self:Suggest(friends)
end

-- Suggests those of these people who aren't in the room. If the room has enough free seats, asks whether to invite them
-- all again. For one person, the question is in the field, which can't hold more names. Several people get buttons.
function Invite:Suggest(names)
    self.missing = self.room:Missing(names)
    local count, shown = #self.missing, {}
    for place, name in ipairs(self.missing) do shown[place] = Look.Name(name) end
    self.mayInviteAll = count > 0 and count <= self.room:FreeSeats()
    local question = self.mayInviteAll and Text("ROOM_INVITE_AGAIN", Listed(shown))
    self:Field().placeholder = count == 1 and question or Text("WELCOME_NAME_HINT")
    self:SetText("Window/Message", count > 1 and question or Text("ROOM_INVITE_ABOUT"))
    self:ShowButtons(count > 1 and shown or {})
end

function Invite:ShowButtons(names)
    local grid = self:Part("Window/Friends", "Grid")
    local rows = math.ceil(#names / grid.cellsPerLine)
    self:Part("Window", "Sprite").height = self.height + (rows > 0 and rows * grid.cellHeight + MARGIN or 0)
    self:Fill("Window/Friends", "Hall/Friend", names, function(button, name, place)
        button.gameObject.name = "Friend" .. place
        local friend = self.missing[place]
        button:SetText("Text", name)
        button:OnClick(".", function()
            if #self.room:Missing({friend}) == 0 then return self:Suggest(self.missing) end -- he has come meanwhile
            self:InviteAll({friend})
        end)
    end)
end

function Invite:Send()
    local name = self:Field().value:match("^%s*(.-)%s*$")
    if name:lower() == MainPlayer.Instance.Name:lower() then
        return self:SetText("Window/Message", Text("ROOM_INVITE_SELF"))
    end
    if name ~= "" then return self:InviteAll({name}) end
    if self.room then self:Suggest(self.missing) end -- somebody may have come meanwhile
    if not self.mayInviteAll then return self:Field():Select() end
    self:InviteAll(self.missing)
end

-- Invites these people, one after the other, and removes them from the list. Whoever can't be invited stays in it, and
-- doesn't keep the others waiting: the player reads the reasons at the end.
function Invite:InviteAll(names)
    local isOne, place, refused = #names == 1, 1, {} -- `refused` has a list of names for each reason
    local function Next()
        local name = names[place]
        if not name then return self:Finish(names, refused, isOne) end
        self:SendTo(name, function(result)
            if result == ErrorID.SUCCESS then
                table.remove(names, place)
            else
                refused[result] = refused[result] or {}
                table.insert(refused[result], Look.Name(name))
                place = place + 1
            end
            Next()
        end)
    end
    Next()
end

-- Looks up a player, because platforms know him by his account id, and invites him. Then calls onAnswered(result).
function Invite:SendTo(name, onAnswered)
    local search = {type = "SFT_PRECISE", name = name}
    self:AskQuietly(MsgID.SearchFriendID, search, MsgID.SearchFriendRespID, function(_, found)
        if found.result ~= ErrorID.SUCCESS then return onAnswered(found.result) end
        -- `lower` only knows the letters A to Z. So a single player is the right one, whatever his name looks like.
        local friend = #found.info == 1 and found.info[1]
        for _, other in ipairs(found.info) do
            if other.name:lower() == name:lower() then friend = friend or other end
        end
        if not friend then return onAnswered(ErrorID.NOT_FIND_PLAYER) end
        if friend.acc_id == MainPlayer.Instance.AccountID then
            return self:SetText("Window/Message", Text("ROOM_INVITE_SELF"))
        end
        local request = Rooms.Action("RAT_INVITE", {user_info = {acc_id = friend.acc_id, name = friend.name}})
        self:AskQuietly(MsgID.RoomActionReqID, request, Rooms.AnswerTo(RoomActionType.RAT_INVITE), function(_, answer)
            if answer.result == ErrorID.SUCCESS then Rooms.AddGuest(friend) end
            onAnswered(answer.result)
        end)
    end)
end

-- Closes the window if nobody is left. Otherwise the player reads the reasons, and can try again.
function Invite:Finish(names, refused, isOne)
    if #names == 0 then
        self:Close()
        return Look.Tip(Text("ROOM_INVITED"))
    end
    if names == self.missing then self:Suggest(names) end
    local lines = {}
    for code, people in pairs(refused) do
        local reason = CommonFunction.GetErrorMessage(code)
        table.insert(lines, isOne and reason or Text("ROOM_INVITE_REFUSED", Listed(people), reason))
    end
    CommonFunction.ShowPopupMsg(table.concat(lines, "\n"), nil, function()
        if IsAlive(self.gameObject) then self:Field():Select() end
    end)
end

return Invite
