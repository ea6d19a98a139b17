-- Each person in the match chooses his role here, and sees which roles the others are looking at. Nobody can go back
-- from this screen. When the time is up, each plays the role that he looked at last.
local Select = Screen()

local LOOKING, FINAL = 0, 1

function Select:Awake()
    self:OnClick("Ready", function() self:Send(FINAL) end)
    self:Listen(Rooms.roleChosen, self.OnChosen)
    self:Listen(Rooms.preparing, self.OnPreparing)
    self:Every(0.1, self.ShowClock)
end

function Select:OnShow(_, match)
    LuaHelper.GameState = GameSystemSate.GAME_STATE_SELECT_ROLE
    self.match, self.seats, self.role = match, {}, nil
    local isRanked = match.league_type == LeagueType.LT_QUALIFYING
    self:SetText("Title", (isRanked and Text("HALL_RANKED") .. " · " or "") .. Text("SELECT_TITLE"))
    local isHome = match.my_side == 1
    self:ShowSide("Ours", isHome and match.home_info or match.away_info, Look.teal)
    self:ShowSide("Theirs", isHome and match.away_info or match.home_info, Look.coral)
    self:SetClock(match.remain_time)
    local own = self.seats[MainPlayer.Instance.AccountID]
    -- After a reconnection the platform sends the same match again. The player's choice may have been lost, so it is
    -- sent again.
    local choice = self.room == match.game_room_id and self.final
    self.room = match.game_room_id
    Look.RoleChoice(self, "Roles", match.role_list, self.LookAt)(choice or own.member.role_id)
    if choice then self:Send(FINAL) end
end

function Select:ShowSide(path, members, colour)
    self:Fill(path, "Hall/Seat", members, function(seat, member)
        seat.member = member
        seat:Part("Portrait", "Sprite").colour = colour
        Look.Seat(seat, member)
        if member.user_info then self.seats[member.user_info.acc_id] = seat end
    end)
end

-- Sets the countdown. It uses Time.clock, which continues while this program is suspended, as the platform's countdown
-- does.
function Select:SetClock(seconds)
    self.endsAt = Time.clock + seconds
    self:ShowClock()
end

function Select:ShowClock()
    self:SetText("Clock", tostring(math.max(math.ceil(self.endsAt - Time.clock), 0)))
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
    Net.Send(MsgID.SelectFightRoleID, {
        acc_id = MainPlayer.Instance.AccountID,
        flag = flag,
        role_id = self.role,
        match_type = self.match.match_type,
        league_type = self.match.league_type,
    })
    if flag == FINAL then
        self.final = self.role
        self:Wait("MATCH_WAITS_FOR_OTHERS")
    end
end

function Select:Wait(words)
    self:SetText("Waiting", Text(words))
    self:SetShown("Ready", false)
    self:SetShown("Roles", false)
    self:SetShown("Waiting", true)
end

function Select:OnChosen(choice)
    local seat = self.seats[choice.acc_id]
    if not seat then return end
    seat.member.role_id = choice.role_id
    Look.Seat(seat, seat.member)
    if choice.flag == FINAL then seat:SetSprite(".", "button_sun") end
end

function Select:OnPreparing(entry)
    self:Wait("SELECT_WAITING")
    self:SetClock(entry.prepare_time)
end

function Select:OnRoomClosed(reason)
    Rooms.GoHome(reason)
end

return Select
