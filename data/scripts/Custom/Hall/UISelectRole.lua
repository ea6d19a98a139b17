-- Each person in the match chooses his role here, and sees which roles the others are looking at. Nobody can go back
-- from this screen. When the time is up, each plays the role that he looked at last.
local Select = Screen()

local LOOKING, FINAL = 0, 1
local SHELF = 1596 -- the width that is free for the roles on the narrowest screen

-- Returns whether an account is on this side. Servers count the sides in different ways, so `my_side` of a match isn't
-- used.
local function IsOn(side, account)
    for _, member in ipairs(side) do
        if member.user_info and member.user_info.acc_id == account then return true end
    end
    return false
end

function Select:Awake()
    self:OnClick("Ready", function() self:Send(FINAL) end)
    self:Listen(Rooms.roleChosen, self.OnChosen)
    self:Listen(Rooms.preparing, self.OnPreparing)
    -- The player's last choice may have been lost with the connection.
    self:Listen(News.enteredGame, function()
        if self.isUnanswered and not self.isOver then self:Send(self.final and FINAL or LOOKING) end
    end)
    self:Every(0.1, self.ShowClock)
end

function Select:OnShow(_, match)
    LuaHelper.GameState = GameSystemSate.GAME_STATE_SELECT_ROLE
    self.match, self.seats, self.role, self.isOver = match, {}, nil, false
    local isRanked = match.league_type == LeagueType.LT_QUALIFYING
    self:SetText("Title", (isRanked and Text("HALL_RANKED") .. " · " or "") .. Text("SELECT_TITLE"))
    local isHome = IsOn(match.home_info, MainPlayer.Instance.AccountID)
    self:ShowSide("Ours", isHome and match.home_info or match.away_info, Look.teal)
    self:ShowSide("Theirs", isHome and match.away_info or match.home_info, Look.coral)
    self:SetClock(match.remain_time > 0 and match.remain_time or match.time)
    local roles = #match.role_list > 0 and match.role_list or MainPlayer.Instance:GetRoleIDList()
    -- After a reconnection the platform sends the same match again. The player's choice may have been lost, so it is
    -- sent again.
    local choice = self.room == match.game_room_id and self.final
    self.room = match.game_room_id
    local row = self:Part("Roles", "Grid")
    local scale = math.min(1, SHELF / (#roles * row.cellWidth))
    row.transform.scale = Vector3(scale, scale, 1)
    Look.RoleChoice(self, "Roles", roles, self.LookAt)(choice or self:FirstRole(roles))
    if choice then self:Send(FINAL) end
end

-- Returns the role that the player sees first: the one that the platform has set for him, if he can choose it.
function Select:FirstRole(roles)
    local own = self.seats[MainPlayer.Instance.AccountID]
    for _, id in ipairs(roles) do
        if own and own.member.role_id == id then return id end
    end
    return roles[1]
end

function Select:ShowSide(path, members, colour)
    self:Fill(path, "Hall/Seat", members, function(seat, member)
        seat.member = member
        seat:Part("Portrait", "Sprite").colour = colour
        Look.Seat(seat, member)
        if member.user_info then self.seats[member.user_info.acc_id] = seat end
    end)
end

-- Shows the countdown that began when the current message arrived. It continues while this program is suspended, as the
-- platform's does. Without a time from the platform, shows no countdown.
function Select:SetClock(seconds)
    self.endsAt = Time.arrival + seconds
    for _, path in ipairs{"Clock", "TimeLeft"} do self:SetShown(path, seconds > 0) end
    self:ShowClock()
end

function Select:ShowClock()
    self:SetText("Clock", tostring(Look.SecondsUntil(self.endsAt)))
end

function Select:LookAt(id)
    local role, isFirst = Look.RoleRow(id), not self.role
    self.role = id
    self:SetText("About/Role", role.name .. " · " .. Look.Position(role))
    self:SetText("About/Text", Text(role.intro))
    Look.Model(self, "Model", id)
    if not isFirst then self:Send(LOOKING) end
end

function Select:Send(flag)
    self.isUnanswered = true
    local own = self.seats[MainPlayer.Instance.AccountID]
    Net.Send(MsgID.SelectFightRoleID, {
        acc_id = MainPlayer.Instance.AccountID,
        flag = flag,
        role_id = self.role,
        role_pos = own and own.member.pos,
        match_type = self.match.match_type,
        league_type = self.match.league_type,
    })
    if flag == FINAL then
        self.final = self.role
        self:Wait("MATCH_WAITS_FOR_OTHERS")
    end
end

-- Shows these words instead of the roles. Without words, the player can choose again.
function Select:Wait(words)
    if words then self:SetText("Waiting", Text(words)) end
    self:SetShown("Ready", not words)
    self:SetShown("Roles", not words)
    self:SetShown("Waiting", words)
end

function Select:OnChosen(choice)
    local isOwn = choice.acc_id == MainPlayer.Instance.AccountID
    if isOwn and (choice.flag == FINAL or not self.final) then self.isUnanswered = false end
    if choice.result ~= ErrorID.SUCCESS then return self:OnRefused(choice) end
    local seat = self.seats[choice.acc_id]
    if not seat then return end
    seat.member.role_id = choice.role_id
    Look.Seat(seat, seat.member)
    if choice.flag == FINAL then seat:SetSprite(".", "button_sun") end
end

-- Shows why the platform has refused a role, for example because a team-mate has it, and lets the player choose again.
-- Once the choice is over, he needn't know: after a reconnection, the client may have repeated his choice too late.
function Select:OnRefused(choice)
    if self.isOver or choice.acc_id ~= MainPlayer.Instance.AccountID then return end
    Net.Succeeded(choice)
    if choice.flag ~= FINAL then return end
    self.final = nil
    self:Wait(nil)
end

function Select:OnPreparing(entry)
    self.isOver = true
    self:Wait("SELECT_WAITING")
    self:SetClock(entry.prepare_time)
end

function Select:OnRoomClosed(reason)
    Rooms.seat = nil
    Rooms.GoHome(reason)
end

return Select
