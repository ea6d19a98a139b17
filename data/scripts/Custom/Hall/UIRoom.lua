-- A room where people meet before a match. Its host chooses the league and the mode, and his guests stay in it.
local Room = Screen()

local HOME, AWAY = zarn.proto.msg.TeamType.TT_HOME, zarn.proto.msg.TeamType.TT_AWAY
local SECONDS_UNTIL_CHANGE = 3 -- some platforms report a change before they make it
local SECONDS_FOR_ANSWER = 7 -- some platforms don't answer people without a room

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

local function SeatsPerSide(matchType)
    return matchType == MatchType.MT_NORMAL and 3 or 1
end

-- Returns how many people fit into a room. The rivals in a ranked match come from another room.
local function SeatsFor(league, matchType)
    return (league == LeagueType.LT_QUALIFYING and 1 or 2) * SeatsPerSide(matchType)
end

function Room:Awake()
    self.friendlyModes, self.people = FriendlyModes(), {}
    self:OnClick("Back", function()
        self:Confirm(function() return #self:Others() > 0 and Text("ROOM_CLOSE") end, function() self:Leave() end)
    end)
    self:OnClick("Friendly", function() self:Change(LeagueType.LT_ROOM, MatchType.MT_NORMAL) end)
    self:OnClick("Ranked", function()
        if Club.AskToUse("UIQualifyingNewer") then self:Change(LeagueType.LT_QUALIFYING, MatchType.MT_NORMAL) end
    end)
    self:OnClick("Swap", self.ChangeSide)
    self.askers = {} -- rivals who want to change places with the player, in the order in which they have asked
    self:Every(0.1, self.ShowQuestions)
    self.search = Matching.In(self)
    self:Listen(News.enteredGame, self.OnReconnected)

    -- Subscribes before Create does, so that Create can ask for its new room.
    self:Listen(MsgID.CreateRoomRespID, function() self.isWaiting, self.left = false, nil end)
    -- Everybody in the room receives these messages, whoever has caused them.
    self:Listen(MsgID.NotifyRoomInfoID, self.OnDescribed)
    self:Listen(MsgID.NotifyRoomUserID, self.Refresh)
    self:Listen(MsgID.NotifyRoomUserExitID, function(_, news)
        if news.exit_acc_id == MainPlayer.Instance.AccountID then return self:OnRoomClosed(Text("ROOM_LEFT")) end
        self:Refresh()
    end)
    self:Listen(MsgID.RoomActionRespID, self.OnAction)
    self.changed = Signal()
    self:Listen(Rooms.AnswerTo(RoomActionType.RAT_CHANGE_ROOM), function(_, answer)
        self.changed:Raise{isRefused = answer.result ~= ErrorID.SUCCESS}
    end)
end

-- Creates a room for `params.matchType` or, with `params.joined`, shows the room of somebody else.
function Room:OnShow(league, params)
    params = params or {}
    if params.joined then return self:Enter(params.joined) end
    league = league or LeagueType.LT_ROOM
    local matchType = params.matchType or MatchType.MT_NORMAL
    self.isMaster = true
    local host = {role_id = MainPlayer.Instance.CaptainID, user_info = {name = MainPlayer.Instance.Name}}
    self:Show{league_type = league, match_type = matchType, room_info = {home_info = {host}, away_info = {}}}
    self:Create(league, matchType, params.startsAtOnce)
end

function Room:Leave()
    self.search:Leave()
    Rooms.Leave()
    self:GoBack()
end

-- --- requests to the platform

function Room:Request(name, request, handler, onRefusalRead)
    request = request or {}
    request.acc_id = MainPlayer.Instance.AccountID
    request.match_type, request.league_type = request.match_type or self.matchType, request.league_type or self.league
    return self:Ask(MsgID[name .. "ReqID"], request, MsgID[name .. "RespID"], handler, onRefusalRead)
end

-- Sends a request without waiting for its response, because the player continues in any case.
function Room:Tell(name)
    local request = {acc_id = MainPlayer.Instance.AccountID, match_type = self.matchType, league_type = self.league}
    Net.Send(MsgID[name .. "ReqID"], request)
end

-- Leaves the player's room, if he has one, and requests a new one. Then invites these people: a map from account ids
-- to {name, hadSeat}.
function Room:Create(league, matchType, startsAtOnce, guests)
    Rooms.Leave()
    self.id, self.doubt, self.isWaiting, self.left = nil, nil, true, Rooms.leaving
    self.isMaster, self.league, self.matchType = true, league, matchType
    self.search:Show(startsAtOnce)
    Rooms.seat = {match_type = matchType, league_type = league}
    local isRanked = league == LeagueType.LT_QUALIFYING
    self:Request("CreateRoom", {qualifying = isRanked and {} or nil}, function(_, answer)
        self:Enter(answer)
        if guests then self:InviteAgain(guests) end
        self.search:Resume()
    end, function() self:Doubt(self.Leave, true) end) -- the platform may have kept an earlier room for him
end

-- --- the player's room
--
-- Only the platform knows which room the player has. Its messages may be late, come twice, or be about an earlier
-- room. So the screen believes none of them. They only make it ask for the room. Four fields hold its state:
--
--     id         the room that it shows
--     doubt      set while the player may have another room, or none: {exit, isSearchLost}
--     isWaiting  set from the request for a new room until its response. Until then, messages are about earlier rooms
--     left       the seat that he has given up for a new room, until the platform confirms either

-- Asks for the player's room.
function Room:Refresh()
    if not self.isWaiting then Net.Send(MsgID.GetRoomInfoID, {}) end
end

-- Asks for the player's room, because he may have another one. If he has none, exit(self) is called, if given. If he
-- has one, and `isSearchLost` is true, his search for players goes on there.
function Room:Doubt(exit, isSearchLost)
    if self.isWaiting then return end
    local doubt = self.doubt or {}
    if exit and not doubt.exit then
        self:After(SECONDS_FOR_ANSWER, function()
            -- Without a connection, the screen asks again after the reconnection.
            if self.doubt == doubt and Net.IsOnPlatform() then self:TakeExit() end
        end)
    end
    doubt.exit, doubt.isSearchLost = exit or doubt.exit, isSearchLost or doubt.isSearchLost
    self.doubt = doubt
    self:Refresh()
end

-- Ends the doubt with its exit. While the platform leads the player back to a match, the exit isn't taken, because a new
-- room would take him out of that match.
function Room:TakeExit()
    local exit = self.doubt.exit
    self.doubt, self.left = nil, nil
    if TopPanelManager:Current() == self and not MainPlayer.Instance.inPvpJoining then exit(self) end
end

-- Handles a description of the player's room. It may be old, too. So another room than the shown one is only shown if
-- there is a doubt.
function Room:OnDescribed(room)
    if self.isWaiting then return end
    local id, doubt, left = Rooms.IdOf(room), self.doubt, self.left
    self.left = nil
    -- The connection was lost with both requests: to leave that room, and for a new one. So he repeats them, unless he
    -- would part from others.
    if id and left and id == left.id and #self:Others() == 0 then
        Rooms.seat = left
        return self:TakeExit()
    end
    if not id then
        if not doubt or not doubt.exit then return self:OnMissing() end
        Rooms.seat = nil
        return self:TakeExit()
    end
    local isOther = id ~= self.id
    if not doubt then
        if not isOther then self:Show(room) elseif Rooms.MayShow(room) then self:Doubt() end
        return
    end

    if doubt.isSearchLost and room.league_type ~= self.league then self.search:Show(false) end
    if isOther then
        self:Enter(room)
    else
        self.doubt = nil
        self:Show(room)
        self:After(SECONDS_UNTIL_CHANGE, self.Refresh)
    end
    if doubt.isSearchLost then self.search:Resume() end
end

-- Handles the unexpected answer that the player has no room. Some platforms don't report that a room was closed because
-- its host has left. Others report a new room before they make it. So the screen asks again later, unless it shows
-- another room by then, or a search or a match has begun.
function Room:OnMissing()
    local id = self.id
    self:After(SECONDS_UNTIL_CHANGE, function()
        if self.id ~= id or LuaHelper.GameState ~= GameSystemSate.GAME_STATE_HOME then return end
        self:Doubt(function() Rooms.GoHome(Text("ROOM_LEFT")) end)
    end)
end

-- Shows another room, and asks for its current state, because the player may have left it, and people may have joined
-- or left. So a doubt continues until the platform describes the same room again.
function Room:Enter(room)
    local doubt = self.doubt
    self.doubt, self.hasAskedAgain = nil, false
    self:Show(room)
    if doubt then self:Doubt(doubt.exit) else self:Refresh() end
end

-- The platform may have kept the player's seat. If not, or if the request for the room was lost, he gets a new room,
-- and continues his search. But if he had company, he goes home: nobody could invite the others if each of them had a
-- room of his own.
function Room:OnReconnected()
    if TopPanelManager:Current() ~= self then return end
    self.readyFor, self.doubt, self.isWaiting = nil, nil, false
    self:Doubt(function()
        if #self:Others() > 0 then return Rooms.GoHome(Text("PARTTEN_OFFLINE")) end
        -- If a second request for the same room fails, too, the service for rooms must be in trouble. A third one would
        -- only cause the next reconnection.
        if self.hasAskedAgain then return Rooms.GoHome(Text("LOGIN_SERVER_BUSY")) end
        self.hasAskedAgain = true
        self:Create(self.league, self.matchType, self.search.isOn)
    end, true)
end

-- The platform reports that it has closed the room, or removed the player. It may take some seconds to do so.
function Room:OnRoomClosed(reason)
    local function Ask() self:Doubt(function() Rooms.GoHome(reason) end) end
    Ask()
    for times = 1, 3 do self:After(times * SECONDS_UNTIL_CHANGE, Ask) end
end

local movesSeats = {
    [RoomActionType.RAT_CHANGE_POS] = true,
    [RoomActionType.RAT_NOTIFY_CHANGE_POS] = true,
    [RoomActionType.RAT_NOTIFY_CONFIRM_CHANGE_POS] = true,
}

function Room:OnAction(news)
    local seats = news.user_info and news.pos_action
    local isForMe = seats and seats.dest_acc_id == MainPlayer.Instance.AccountID
    if news.type == RoomActionType.RAT_NOTIFY_KICK then
        self:OnRoomClosed(Text("ROOM_LEFT"))
    elseif news.type == RoomActionType.RAT_NOTIFY_CHANGE_POS and isForMe then
        self:OnAsked(news)
    elseif news.type == RoomActionType.RAT_NOTIFY_CANCEL_CHANGE_POS and isForMe then
        Look.Tip(Text("ROOM_SWAP_REFUSED", Look.Name(news.user_info.name)))
    elseif news.type == RoomActionType.RAT_CHANGE_ROOM and news.result == ErrorID.SUCCESS then
        self:Doubt() -- on some platforms, the room gets another id
    elseif movesSeats[news.type] then
        self:Refresh()
    end
end

-- --- displaying the room

function Room:Show(room)
    local info = room.room_info or {home_info = {}, away_info = {}}
    local before = self.people[MainPlayer.Instance.AccountID] or {}
    self.id, self.sides, self.people = Rooms.IdOf(room), {[HOME] = info.home_info, [AWAY] = info.away_info}, {}
    for side, members in pairs(self.sides) do
        for _, member in ipairs(members) do
            local user = member.user_info
            if user and user.acc_id then -- until the platform answers, the host is only shown
                self.people[user.acc_id] = {
                    acc_id = user.acc_id, name = user.name, side = side, pos = member.pos, state = member.state,
                }
            end
        end
    end
    self.league, self.matchType = room.league_type, room.match_type
    if self.id then Rooms.seat = {id = self.id, match_type = self.matchType, league_type = self.league} end
    local isRanked = self.league == LeagueType.LT_QUALIFYING
    -- If the platform doesn't name the host, the player is the host of the rooms that he has opened.
    local master = info.master_acc_id or ""
    if master ~= "" then self.isMaster = master == MainPlayer.Instance.AccountID end
    local isMaster = self.isMaster

    self:SetText("Title", Text(isRanked and "HALL_RANKED" or "HALL_ROOM"))
    self:SetText("Hint", Text(isMaster and "ROOM_HINT" or "ROOM_GUEST_HINT"))
    self:SetShown("Hint", not isMaster or #info.home_info + #info.away_info < 2 * SeatsPerSide(self.matchType))
    for _, path in ipairs{"Start", "Leagues", "Friendly", "Ranked"} do self:SetShown(path, isMaster) end
    self:SetShown("Swap", not isRanked)
    Look.Chosen(Look.Within(self, "Friendly"), not isRanked)
    Look.Chosen(Look.Within(self, "Ranked"), isRanked)
    self:SetShown("Ranked/Lock", not Club.MayUse("UIQualifyingNewer"))

    self:ShowRules()
    self:ShowModes(isMaster and not isRanked and self.friendlyModes or {self.matchType})
    self:ShowSide("Home", HOME, true)
    self:ShowSide("Away", AWAY, not isRanked)
    if self.id and not isMaster then self:GetReady(before.state) end
end

-- Tells the platform that this guest is ready, because it may not start the match before: once for each kind of match,
-- and again if it forgets this. Then his state is what it was before the report: `unreadyState`, which differs between
-- platforms. `stateBefore` is his state in the previous description of the room.
function Room:GetReady(stateBefore)
    local kind = string.format("%s %d %d", self.id, self.league, self.matchType)
    local state = (self.people[MainPlayer.Instance.AccountID] or {}).state
    local wasReady = self.unreadyState and stateBefore ~= self.unreadyState
    if self.readyFor == kind and not (wasReady and state == self.unreadyState) then return end
    if not wasReady then self.unreadyState = state end
    self.readyFor = kind
    Rooms.Act("RAT_READY")
end

-- Shows the rules of a special mode between the two seats. Players know those of the normal match from the tutorial.
function Room:ShowRules()
    local key = "MATCH_RULE_" .. NameOf(MatchType, self.matchType)
    local rules = Text(key)
    local hasRules = self.matchType ~= MatchType.MT_NORMAL and rules ~= key
    self:SetShown("Versus", not hasRules)
    self:SetShown("Rules", hasRules)
    self:SetText("Rules", rules)
end

function Room:ShowModes(modes)
    self:Renew("Modes", "Hall/ModeTab", modes, function(mode)
        return string.format("%d %s", mode, mode == self.matchType)
    end, function(tab, mode)
        tab.gameObject.name = NameOf(MatchType, mode)
        tab:SetText("Text", Look.ModeName(mode))
        Look.Chosen(tab, mode == self.matchType)
        if mode ~= self.matchType then tab:OnClick(".", function() self:Change(self.league, mode) end) end
    end)
end

function Room:ShowSide(path, side, mayInvite)
    local places, members, own = {}, self.sides[side], self.people[MainPlayer.Instance.AccountID]
    for place = 1, SeatsPerSide(self.matchType) do places[place] = place end
    -- Returns the rival with whom the player can change places by a tap on this seat, or nil.
    local function RivalAt(place)
        local user = members[place] and members[place].user_info
        return own and side ~= own.side and user and self.people[user.acc_id] or nil
    end
    self:Renew(path, "Hall/Seat", places, function(place)
        local member, rival = members[place], RivalAt(place) or {}
        if not member then return tostring(mayInvite) end
        local name = member.user_info and member.user_info.name
        return string.format("%s %s %s %s %s", member.role_id, member.npc_flag, rival.acc_id, rival.pos, name)
    end, function(seat, place)
        seat.gameObject.name = "Seat" .. place
        local member, rival = members[place], RivalAt(place)
        if rival then
            seat:OnClick(".", function()
                self:AskForSeat(rival, function() Look.Tip(Text("ROOM_SWAP_ASKED", Look.Name(rival.name))) end)
            end)
        end
        if member then return Look.Seat(seat, member) end
        seat:SetSprite(".", "button_ink")
        seat:SetShown("Portrait", false)
        seat:SetSprite("Plus", mayInvite and "icon_plus" or "icon_person")
        seat:SetText("Name", Text(mayInvite and "ROOM_INVITE" or "ROOM_RIVAL"))
        seat:Part("Name", "Label").colour = Look.cream
        if mayInvite then seat:OnClick(".", function() TopPanelManager:Open("RoomInvite"):SetData(self) end) end
    end)
end

-- --- changing the room

-- Returns the other people in the room.
function Room:Others()
    local others = {}
    for id, person in pairs(self.people) do
        if id ~= MainPlayer.Instance.AccountID then table.insert(others, person) end
    end
    return others
end

function Room:FreeSeats()
    return SeatsFor(self.league, self.matchType) - #self:Others() - 1
end

function Room:IsFull()
    return self:FreeSeats() <= 0
end

-- Returns those of these names whose owners aren't in the room. Ignores case, as the search for a name does: the player
-- may now have a name that was a friend's.
function Room:Missing(names)
    local isHere, missing = {}, {}
    for _, person in pairs(self.people) do isHere[person.name:lower()] = true end
    for _, name in ipairs(names) do
        if not isHere[name:lower()] then table.insert(missing, name) end
    end
    return missing
end

-- Changes the league or the mode. If the platform can change a room, the guests stay, and invitations remain valid.
-- Otherwise the player opens another room, and invites his guests again. A platform may keep their seats in the old one,
-- and would then give them no other, so he takes them out of it first.
function Room:Change(league, matchType)
    if league == self.league and matchType == self.matchType then return end
    local others, guests = self:Others(), Rooms.RecentGuests()
    if #others >= SeatsFor(league, matchType) then return CommonFunction.ShowErrorMsg(ErrorID.ROOM_FULL) end
    for _, person in ipairs(others) do guests[person.acc_id] = {name = person.name, hadSeat = true} end
    if not next(guests) and not next(Rooms.invited) then return self:Create(league, matchType) end
    local request = Rooms.Action("RAT_CHANGE_ROOM", {match_type = matchType, league_type = league})
    self:Ask(MsgID.RoomActionReqID, request, self.changed, function(_, answer)
        if not answer.isRefused then return self:Doubt() end
        if TopPanelManager:Current() ~= self then return end
        for _, person in ipairs(others) do
            Rooms.Act("RAT_KICK", {kick_action = {team_side = person.side, pos = person.pos}})
        end
        self:Create(league, matchType, false, guests)
    end)
end

-- Invites people to the player's new room. A platform may refuse this for those who sat in the old one, because it
-- needs some seconds to remove them. So they are invited once more. If that is refused, too, the player reads why.
function Room:InviteAgain(guests, isSecondTime)
    local invited, asked, answers = Rooms.invited, {}, {}
    local stop = self:Listen(Rooms.AnswerTo(RoomActionType.RAT_INVITE), function(_, answer)
        if isSecondTime then return Net.Succeeded(answer) end
        table.insert(answers, answer)
    end)
    self:After(SECONDS_UNTIL_CHANGE, function()
        stop()
        if Rooms.invited ~= invited or TopPanelManager:Current() ~= self then return end -- he has left the room
        local refused = {}
        for place, id in ipairs(asked) do
            -- Responses to earlier requests may come first, and lack their type.
            local answer = answers[#answers - #asked + place]
            local isInRoom = answer and answer.result == ErrorID.FRIEND_IN_ROOM
            if isInRoom and guests[id].hadSeat and not self.people[id] then refused[id] = guests[id] end
        end
        if next(refused) then self:InviteAgain(refused, true) end
    end)
    for id, guest in pairs(guests) do
        table.insert(asked, id)
        invited[id] = {name = guest.name, hadSeat = guest.hadSeat, time = Time.realtime}
        Rooms.Act("RAT_INVITE", {user_info = {acc_id = id, name = guest.name}})
    end
end

-- Returns a free position on a side, or nil. Platforms number the positions from 0 or from 1.
function Room:FreePosition(side)
    local own, count = self.people[MainPlayer.Instance.AccountID].pos, SeatsPerSide(self.matchType)
    local members, isTaken, first = self.sides[side], {}, own == 0 and 0 or 1
    if #members >= count then return nil end
    for _, member in ipairs(members) do
        isTaken[member.pos] = true
        if member.pos == 0 then first = 0 end
    end
    if not isTaken[own] then return own end
    for position = first, first + count - 1 do
        if not isTaken[position] then return position end
    end
end

-- Returns the part of a request that names the player's seat, and the one that he wants: {side, pos} or, if a rival sits
-- there, also {acc_id}.
function Room:Exchange(seat)
    local own = self.people[MainPlayer.Instance.AccountID]
    return {pos_action = {
        source_acc_id = own.acc_id,
        source_side = own.side,
        source_pos = own.pos,
        dest_acc_id = seat.acc_id,
        dest_side = seat.side,
        dest_pos = seat.pos,
    }}
end

function Room:AskForSeat(seat, handler)
    local request = Rooms.Action("RAT_CHANGE_POS", self:Exchange(seat))
    self:Ask(MsgID.RoomActionReqID, request, Rooms.AnswerTo(RoomActionType.RAT_CHANGE_POS), handler)
end

function Room:ChangeSide()
    local own = self.people[MainPlayer.Instance.AccountID]
    if not own then return end
    local side = own.side == HOME and AWAY or HOME
    local position = self:FreePosition(side)
    if not position then return Look.Tip(Text("ROOM_SWAP_FULL")) end
    self:AskForSeat{side = side, pos = position}
end

-- A rival has asked the player to change places with him. The platform may report this twice.
function Room:OnAsked(news)
    local id, asker = news.user_info.acc_id, nil
    for _, earlier in ipairs(self.askers) do
        if earlier.acc_id == id then asker = earlier end
    end
    if not asker then
        asker = {acc_id = id, name = news.user_info.name}
        table.insert(self.askers, asker)
    end
    asker.side, asker.pos = news.pos_action.source_side, news.pos_action.source_pos
end

-- Shows the questions of rivals, one after the other. A question ends when the two are no longer on different sides. It
-- also ends when another screen opens, because it must not cover the choice of roles.
function Room:ShowQuestions()
    local own = self.people[MainPlayer.Instance.AccountID]
    for place = #self.askers, 1, -1 do
        local asker = self.askers[place]
        local person = self.people[asker.acc_id]
        local isRival = own and person and person.side ~= own.side
        -- The question may arrive before the news of the asker's seat. So it only ends if he has been a rival.
        local isOver = TopPanelManager:Current() ~= self or asker.wasRival and not isRival
        asker.wasRival = isRival
        if isOver or asker.close and not IsAlive(asker.box) then
            if asker.close then asker.close() end
            table.remove(self.askers, place)
        end
    end
    local first = self.askers[1]
    if first and not first.close then self:ShowQuestion(first) end
end

-- The player agrees by asking for the rival's place. This takes him to the side of all others who have asked, so he
-- declines their questions.
function Room:ShowQuestion(asker)
    local function Decline(rival) Rooms.Act("RAT_CANCEL_CHANGE_POS", self:Exchange(rival)) end
    local function Agree()
        for place = 2, #self.askers do Decline(self.askers[place]) end
        self.askers = {}
        Rooms.Act("RAT_CHANGE_POS", self:Exchange(asker))
    end
    local function Refuse()
        Decline(asker)
        table.remove(self.askers, 1)
        self:ShowQuestions()
    end
    local question = Text("ROOM_SWAP_QUESTION", Look.Name(asker.name))
    local accept, refuse = Text("STR_ACCEPT"), Text("STR_REFUSE")
    asker.box, asker.close = self:OpenQuestion("SeatQuestion", question, Agree, Refuse, accept, refuse)
end

-- Opens a question that stays open when other messages arrive. Returns its box, and a function that closes it.
function Room:OpenQuestion(name, question, onAgreed, onRefused, accept, refuse)
    if question:sub(1, 1) == "[" then question = " " .. question end -- otherwise it would be a tip without buttons
    local box = CommonFunction.ShowPopupMsg(question, nil, onAgreed, onRefused, accept, refuse, false)
    if box then box.gameObject.name = name end -- otherwise the next message would replace it
    return box, self:AtEnd(function()
        if IsAlive(box) then box.table:Close() end
    end)
end

-- Carries out what the player has tapped. But if he is the host, and getQuestion() returns a question, he must agree
-- first. The question follows the room: it changes with getQuestion(), and closes when there is nothing left to ask.
function Room:Confirm(getQuestion, action)
    local function Question()
        -- Some platforms give people no account id. Then the room can't tell who is there.
        local isKnown = self.people[MainPlayer.Instance.AccountID]
        local mayAsk = self.isMaster and isKnown and not self.search.isOn and TopPanelManager:Current() == self
        return mayAsk and getQuestion() or nil
    end
    local question = Question()
    if not question then return action() end
    -- Tips such as "Invited!" would cover the question.
    for _, popup in ipairs(LuaUIManager.RootBasePanel.children) do
        if popup:GetComponent("TipWithTween") then popup:Destroy() end
    end
    local box, close = self:OpenQuestion("HostQuestion", question, action, function() end)
    local stop
    stop = self:Every(0.1, function()
        local before = question
        question = IsAlive(box) and Question()
        if not question then
            stop()
            close()
        elseif question ~= before then
            box.table:SetMessage(question)
        end
    end)
end

return Room
