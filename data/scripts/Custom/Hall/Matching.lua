-- The search for players, which the screen of a room shows from "Play" until they choose their roles. The platform may
-- ask everybody whom it has found to confirm the match. If somebody doesn't, some platforms let the others search on,
-- and others end the search for all.
local Matching = {}
Matching.__index = Matching

local SECONDS_UNTIL_MATCH = 10 -- after the confirmation
local SECONDS_FOR_OLD_NEWS = 3

-- The responses to a request for a search that mean that the room is searching.
local isSearching = {
    [ErrorID.SUCCESS] = true,
    [ErrorID.ALREADY_MATCHED] = true,
    [ErrorID.ALREADY_START_MATCHING] = true,
}

-- Creates the search of a room's screen.
function Matching.In(room)
    local search = setmetatable({room = room, isOn = false, cancelledAt = -SECONDS_FOR_OLD_NEWS}, Matching)
    room:OnClick("Start", function() search:AskToStart() end)
    room:OnClick("Search/Cancel", function() search:Cancel() end)
    -- Everybody in the room may receive these messages, whoever has sent the request.
    for name, handler in pairs{
        StartMatchResp = search.OnStarted,
        CancelMatchResp = search.OnCancelled,
        NotifyMatchingConfirm = search.OnFound,
        MatchingConfirmOver = search.OnConfirmed,
    } do
        room:Listen(MsgID[name .. "ID"], function(_, news) handler(search, news) end)
    end
    -- A request to cancel the search may have been lost with the connection. So may the news that a question has ended.
    room:Listen(News.enteredGame, function()
        search.mustCancel, search.isCancelling = search.mustCancel or search.isCancelling, false
        if search.question then search.question.mayBeOver = true end
    end)
    return search
end

-- Shows or hides the search. Does nothing if another screen is open, because the match has then been found, and the
-- players choose their roles.
function Matching:Show(isOn)
    if TopPanelManager:Current() ~= self.room then return end
    self.isOn = isOn or false
    self.isConfirmed = self.isOn and self.isConfirmed
    self.room:SetShown("Search", isOn)
    LuaHelper.GameState = isOn and GameSystemSate.GAME_STATE_MATCHING or GameSystemSate.GAME_STATE_HOME
end

-- --- what the player does

-- Starts the search. If somebody may still be reading his invitation, the host first decides whether to wait for him.
function Matching:AskToStart()
    local guests = Rooms.RecentGuests() -- not updated, or the question would close when the invitations become older
    self.room:Confirm(function()
        local missing = {}
        for id, guest in pairs(guests) do
            -- If the player gets a new room after a reconnection, nobody is invited to it.
            local isInvited = Rooms.invited[id] and not self.room.people[id]
            if isInvited then table.insert(missing, Look.Name(guest.name)) end
        end
        table.sort(missing)
        return #missing > 0 and not self.room:IsFull() and Text("ROOM_GUESTS_MISSING", Listed(missing))
    end, function() self:Start() end)
end

-- Shows no wait spinner if the player may have no room, because some platforms then don't answer.
function Matching:Start()
    local doubt = self.room.doubt
    if not doubt or not doubt.exit then CommonFunction.ShowWaitUI() end
    self.cancelledAt, self.mustCancel = -SECONDS_FOR_OLD_NEWS, false
    self.room:Tell("StartMatch")
end

function Matching:Cancel()
    self.isCancelling, self.cancelledAt = true, Time.realtime
    self.room:Tell("CancelMatch")
    self:Show(false)
end

-- Call this before the player leaves the room. Only its host ends the search for the others.
function Matching:Leave()
    if self.isOn and self.room.isMaster then self.room:Tell("CancelMatch") end
    self:Show(false)
end

-- --- what the platform reports

-- Hides the search, and asks for the room, because the platform may have forgotten that its guests are ready.
function Matching:End()
    self:Show(false)
    self.room:Refresh()
end

function Matching:OnStarted(answer)
    CommonFunction.StopWaitUI()
    if TopPanelManager:Current() ~= self.room then return end -- the response to a second tap
    local isConfirmed = self.isConfirmed or self.question and self.question.isAccepted
    if isConfirmed and answer.result == ErrorID.ALREADY_GAMING then -- the platform still prepares the match
        return self:ExpectMatch(SECONDS_UNTIL_MATCH)
    end
    if not isSearching[answer.result] then
        self:Show(false)
        return Net.Succeeded(answer)
    end
    -- A search has begun since the question, or goes on without those who didn't confirm.
    if answer.result == ErrorID.SUCCESS and self.question and self.question.mayBeOver then self:EndQuestion() end
    -- The cancellation of a search may arrive before the message that it has started. Or the player has cancelled the
    -- search before all his requests for it were answered.
    local isOld = Time.realtime < self.cancelledAt + SECONDS_FOR_OLD_NEWS
    if not self.isCancelling then self.cancelledAt = -SECONDS_FOR_OLD_NEWS end
    if not isOld and not self.mustCancel then self:Show(true) end
end

function Matching:OnCancelled(answer)
    local isOwn = self.isCancelling
    self.isCancelling = false
    if isOwn then
        self.cancelledAt = -SECONDS_FOR_OLD_NEWS
        -- The platform may refuse because it has just found a match. So this asks for the room later. Otherwise the
        -- search would appear again for a moment.
        if answer.result ~= ErrorID.SUCCESS then return self.room:After(SECONDS_FOR_OLD_NEWS, self.room.Refresh) end
        return self.room:Refresh() -- he may have begun the next search already
    end
    if answer.result ~= ErrorID.SUCCESS then
        self:EndQuestion() -- the search has ended while he had no connection
    elseif not self.isOn then
        self.cancelledAt = Time.realtime
    end
    self:End()
end

-- Asks the player to confirm the match.
function Matching:OnFound(match)
    if TopPanelManager:Current() ~= self.room then return end
    self:Show(true)
    -- The platform may repeat its question, for example after a reconnection.
    if not self.question or not IsAlive(self.question.gameObject) then Look.Chime() end
    self:CloseQuestion()
    self.question = self.room:OpenPopup("MatchConfirm")
    self.question:SetData(match, function() self:Cancel() end)
    self:ExpectMatch(match.confirm_time + SECONDS_UNTIL_MATCH)
end

function Matching:OnConfirmed(news)
    local isReady = self.question and self.question.isReady or {}
    self:CloseQuestion()
    if not self.isOn then return self:End() end -- the player has declined
    self:ExpectMatch(SECONDS_UNTIL_MATCH)

    local isMissing = {}
    for _, id in ipairs(news.acc_id) do isMissing[id] = not isReady[id] or nil end
    for _, id in ipairs(news.offline_acc_id) do isMissing[id] = true end -- even if he has confirmed
    if next(isMissing) then Look.Tip(Text("ROOM_NOT_READY")) end
    for id in pairs(self.room.people) do
        if isMissing[id] then return self:End() end
    end
end

function Matching:CloseQuestion()
    if self.question then self.isConfirmed = self.question.isAccepted end
    if self.question and IsAlive(self.question.gameObject) then self.question:Close() end
    self.question = nil
end

-- Closes a question that has ended without a match while the player had no connection. If it is still open on his
-- screen, he reads why, unless he has declined himself.
function Matching:EndQuestion()
    local isOpen = self.question and IsAlive(self.question.gameObject)
    self:CloseQuestion()
    self.isConfirmed = false
    if isOpen and not self.mustCancel then Look.Tip(Text("ROOM_NOT_READY")) end
end

-- Continues the search if there is no match after this time.
function Matching:ExpectMatch(seconds)
    if self.stopExpecting then self.stopExpecting() end
    self.stopExpecting = self.room:After(seconds, function()
        -- Some platforms send nothing about the question after a reconnection. If he has accepted, they may still
        -- prepare the match.
        local hasMissedEnd = self.question and self.question.mayBeOver and not self.question.isAccepted
        if hasMissedEnd then self:EndQuestion() else self:CloseQuestion() end
        self:Resume()
    end)
end

-- Repeats the player's last request. The platform may have ended his search without a message, or the request may be
-- lost. If the room is still searching, the platform's response says so.
function Matching:Resume()
    if TopPanelManager:Current() ~= self.room then return end
    if self.mustCancel then
        self.mustCancel = false
        self:Cancel()
    elseif self.isOn and self.room.isMaster then
        self:Start()
    end
end

return Matching
