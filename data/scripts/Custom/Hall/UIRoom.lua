-- A room where people meet before a match. Its master changes the league or the mode by requesting the room again. His
-- guests stay in it.
local Room = Screen()

local SECONDS_FOR_OLD_NEWS = 5

-- Returns the modes that a friendly room offers: the normal match, and those that the table of modes has for rooms. The
-- table may have several rows for a mode, one for each level.
local function FriendlyModes()
    local modes, isKnown = {MatchType.MT_NORMAL}, {[MatchType.MT_NORMAL] = true}
    for _, mode in ipairs(SortedValues(GameSystem.Instance.GameModeConfig.modes)) do
        if mode.leagueType == LeagueType.LT_ROOM and not isKnown[mode.matchType] then
            isKnown[mode.matchType] = true
            table.insert(modes, mode.matchType)
        end
    end
    return modes
end

local function IdOf(room)
    return room.room_info and room.room_info.id
end

function Room:Awake()
    self.friendlyModes = FriendlyModes()
    self:OnClick("Back", function()
        self:Tell("ExitRoom")
        self:ShowSearch(false)
        self:GoBack()
    end)
    self:OnClick("Friendly", function() self:Create(LeagueType.LT_ROOM, MatchType.MT_NORMAL) end)
    self:OnClick("Ranked", function()
        if Club.AskToUse("UIQualifyingNewer") then self:Create(LeagueType.LT_QUALIFYING, MatchType.MT_NORMAL) end
    end)
    self:OnClick("Swap", function()
        self:Ask(MsgID.RoomActionReqID, {type = "RAT_CHANGE_POS"}, MsgID.RoomActionRespID)
    end)
    self:OnClick("Start", function() self:Request("StartMatch") end)
    self:OnClick("Search/Cancel", function()
        self:Tell("CancelMatch")
        self:ShowSearch(false)
    end)

    -- After a reconnection, requests the room again if no response has arrived. The request or the response may have
    -- been lost with the connection. If the second request fails, too, the service for rooms must be in trouble. A
    -- third one would only cause the next reconnection.
    self:Listen(News.enteredGame, function()
        if self.askedAgainAt and not self.id then return Rooms.GoHome(Text("LOGIN_SERVER_BUSY")) end
        self.askedAgainAt = not self.id and Time.realtime
        if self.askedAgainAt then self:Create(self.league, self.matchType, self.startsAtOnce) end
    end)

    -- Everybody in the room receives these messages, whoever has sent the request. The cancellation of a search may
    -- arrive before the message that the search has started, so `searches` counts both.
    self:Listen(MsgID.NotifyRoomInfoID, function(_, room)
        if self.isUndescribed or IdOf(room) == self.id then self:Show(room) end
    end)
    self.searches = 0
    self:Listen(MsgID.StartMatchRespID, function(_, answer) self:CountSearch(answer, 1) end)
    self:Listen(MsgID.CancelMatchRespID, function(_, answer)
        if answer.result ~= ErrorID.SUCCESS then self.searches = 0 end -- there was no search any more
        self:CountSearch(answer, -1)
    end)
end

-- Creates a room or, with `params.joined`, shows the room of somebody else.
function Room:OnShow(league, params)
    params = params or {}
    self.askedAgainAt = nil
    if params.joined then
        if self.stopCreating then self.stopCreating() end
        return self:Enter(params.joined)
    end
    league = league or LeagueType.LT_ROOM
    self:Show{league_type = league, match_type = MatchType.MT_NORMAL}
    self:Create(league, MatchType.MT_NORMAL, params.startsAtOnce)
end

-- Returns whether a notification that a room was closed can refer to this room. Shortly after a reconnection, it refers
-- to the previous room, which was lost with the connection.
function Room:MayBeClosed()
    return self.id and not (self.askedAgainAt and Time.realtime < self.askedAgainAt + SECONDS_FOR_OLD_NEWS)
end

-- --- requests to the platform

function Room:Request(name, request, handler)
    request = request or {}
    request.acc_id = MainPlayer.Instance.AccountID
    request.match_type, request.league_type = request.match_type or self.matchType, request.league_type or self.league
    return self:Ask(MsgID[name .. "ReqID"], request, MsgID[name .. "RespID"], handler)
end

-- Sends a request without waiting for its response, because the player continues in any case.
function Room:Tell(name)
    local request = {acc_id = MainPlayer.Instance.AccountID, match_type = self.matchType, league_type = self.league}
    Net.Send(MsgID[name .. "ReqID"], request)
end

function Room:Create(league, matchType, startsAtOnce)
    self.startsAtOnce = startsAtOnce
    self.stopCreating = self:Request("CreateRoom", {league_type = league, match_type = matchType}, function(_, answer)
        self:Enter(answer)
        if startsAtOnce then self:Request("StartMatch") end
    end)
end

-- --- displaying the room

-- Shows the room from a response, then requests the room's current state. The response may be out of date, because a
-- notification that a player has joined or left may have arrived before it.
function Room:Enter(answer)
    self:Show(answer)
    self.isUndescribed = not self.id
    Net.Send(MsgID.GetRoomInfoID, {})
end

function Room:Show(room)
    local info = room.room_info or {home_info = {}, away_info = {}}
    self.id = info.id
    self.league, self.matchType = room.league_type, room.match_type
    local isRanked = self.league == LeagueType.LT_QUALIFYING
    local isMaster = info.master_acc_id == nil or info.master_acc_id == MainPlayer.Instance.AccountID

    self:SetText("Title", Text(isRanked and "HALL_RANKED" or "HALL_ROOM"))
    self:SetText("Hint", Text(isMaster and "ROOM_HINT" or "ROOM_GUEST_HINT"))
    for _, path in ipairs{"Start", "Leagues", "Friendly", "Ranked"} do self:SetShown(path, isMaster) end
    self:SetShown("Swap", not isRanked)
    Look.Chosen(Look.Within(self, "Friendly"), not isRanked)
    Look.Chosen(Look.Within(self, "Ranked"), isRanked)

    self:ShowModes(isMaster and not isRanked and self.friendlyModes or {self.matchType})
    self:ShowSide("Home", info.home_info, true)
    self:ShowSide("Away", info.away_info, not isRanked)
end

-- Replaces the tabs only if they change. Otherwise the player's tap would be lost whenever a guest changes sides.
function Room:ShowModes(modes)
    if self.shownModes == modes and self.shownMode == self.matchType then return end
    self.shownModes, self.shownMode = modes, self.matchType
    self:Fill("Modes", "Hall/ModeTab", modes, function(tab, mode)
        tab.gameObject.name = NameOf(MatchType, mode)
        tab:SetText("Text", Look.ModeName(mode))
        Look.Chosen(tab, mode == self.matchType)
        if mode ~= self.matchType then tab:OnClick(".", function() self:Create(self.league, mode) end) end
    end)
end

function Room:ShowSide(path, members, mayInvite)
    local places = self.matchType == MatchType.MT_NORMAL and {1, 2, 3} or {1}
    self:Fill(path, "Hall/Seat", places, function(seat, place)
        seat.gameObject.name = "Seat" .. place
        if members[place] then return Look.Seat(seat, members[place]) end
        seat:SetSprite(".", "button_ink")
        seat:SetShown("Portrait", false)
        seat:SetSprite("Plus", mayInvite and "icon_plus" or "icon_person")
        seat:SetText("Name", Text(mayInvite and "ROOM_INVITE" or "ROOM_RIVAL"))
        seat:Part("Name", "Label").colour = Look.cream
        if mayInvite then seat:OnClick(".", function() TopPanelManager:Open("RoomInvite") end) end
    end)
end

function Room:CountSearch(answer, change)
    if answer.result == ErrorID.SUCCESS then self.searches = self.searches + change end
    self:ShowSearch(self.searches > 0)
end

-- Shows or hides the search for a match. Does nothing if another screen is open, because the match has then been found,
-- and the players choose their roles.
function Room:ShowSearch(isSearching)
    if TopPanelManager:Current() ~= self then return end
    self:SetShown("Search", isSearching)
    LuaHelper.GameState = isSearching and GameSystemSate.GAME_STATE_MATCHING or GameSystemSate.GAME_STATE_HOME
end

return Room
