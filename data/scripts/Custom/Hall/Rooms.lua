-- Handles the platform's notifications about rooms and matches: joining, choosing roles, and cancellation. Native code
-- calls the global functions below with these notifications, whatever screen is open.
local Rooms = {}

local SECONDS_FOR_INVITATION = 30
local SECONDS_FOR_ANSWER = 4 -- less than the time after which the wait spinner causes a reconnection
local MOST_FRIENDS = 5

local function Told(id, handler)
    return function(body) handler(protobuf.decode(id, body)) end
end

function Rooms.GoHome(reason)
    if LuaHelper.GameState >= GameSystemSate.GAME_STATE_LOAD_MATCH then return end
    Rooms.Leave()
    -- Opens the hall's main screen only if the hall is loaded. If another scene is loaded, the player may be logging in
    -- again, and will get to the hall anyway.
    if CommonFunction.GetLoadLevelName() == GlobalConst.SCENE_HALL then jumpToUI("UIHall") end
    Look.Tip(reason)
end

-- Returns the id of the room that a message describes, or nil if there is none. Some platforms then send an empty id.
function Rooms.IdOf(message)
    local id = message.room_info and message.room_info.id
    return id ~= "" and id or nil
end

-- --- the player's seat

-- The room in which the platform has a seat for the player: {id, match_type, league_type}, or nil. It may keep the seat
-- during the match and afterwards, and gives him no other room until he has left this one.
Rooms.seat = nil
local mayHaveSeat = true -- whether the platform may have kept a seat from before the last login
News.loggedOut:Listen(function()
    Rooms.seat, Rooms.leaving, Rooms.invited, Rooms.hostedMode, mayHaveSeat = nil, nil, {}, nil, true
end)

local function SendExit(seat)
    Net.Send(MsgID.ExitRoomReqID, {
        acc_id = MainPlayer.Instance.AccountID,
        match_type = seat.match_type,
        league_type = seat.league_type,
        room_id = seat.id,
    })
end

-- Gives up the player's seat, if he has one. He doesn't wait for the response, because he continues in any case.
function Rooms.Leave()
    local seat = Rooms.seat
    Rooms.invited, Rooms.hostedMode = {}, nil
    if not seat then return end
    Rooms.seat, Rooms.leaving = nil, seat
    SendExit(seat)
end

-- A platform may refuse this while others still play the match that the player has left. So he gives up the seat again
-- before he gets the next one, but only once. It may also refuse this because the room has just got another id. So the
-- client asks for the room.
Net.Message(MsgID.ExitRoomRespID):Listen(function(answer)
    local seat = Rooms.leaving
    Rooms.leaving = nil
    if answer.result == ErrorID.SUCCESS or not seat or seat.isRefused or Rooms.seat then return end
    seat.isRefused = true
    Rooms.seat = seat
    Net.Send(MsgID.GetRoomInfoID, {})
end)

-- Returns whether the player is waiting for an answer, or chooses his role. The platform may then describe a room that
-- he has asked for since, so he must not leave it. He gives up an earlier seat before his next match.
local function IsBusy()
    return LuaHelper.GameState ~= GameSystemSate.GAME_STATE_HOME or World.Instance:Find("UIWait") ~= nil
end

-- Gives up the refused seat under the room's new id.
Net.Message(MsgID.NotifyRoomInfoID):Listen(function(room)
    local id, seat = Rooms.IdOf(room), Rooms.seat
    if not id or not seat or not seat.isRefused or id == seat.id then return end
    Rooms.seat = {id = id, match_type = room.match_type, league_type = room.league_type}
    if not IsBusy() then Rooms.Leave() end
end)

-- Requests a match of the career or a drill. There is no room to show, because the match begins immediately.
function Rooms.AskForMatch(screen, request)
    Rooms.Leave()
    if Rooms.leaving then Rooms.leaving.isReplaced = true end
    request.acc_id = MainPlayer.Instance.AccountID
    screen:Ask(MsgID.CreateRoomReqID, request, MsgID.CreateRoomRespID, function(_, answer)
        local room = answer.room_info
        Rooms.seat = room and {id = room.id, match_type = answer.match_type, league_type = answer.league_type}
    end)
end

-- Shows the room that the player has joined. Does nothing if the players are already choosing their roles or playing,
-- because the response may be late.
local function ShowRoom(joined)
    if LuaHelper.GameState < GameSystemSate.GAME_STATE_SELECT_ROLE then jumpToUI("UIRoom", nil, {joined = joined}) end
end

-- Returns whether the screen UIRoom can show this room. It shows friendly and ranked ones.
function Rooms.MayShow(room)
    return room.league_type == LeagueType.LT_ROOM or room.league_type == LeagueType.LT_QUALIFYING
end

-- Leads the player from this screen to a room in which the platform has kept his seat, and returns true. If he is on
-- another screen by now, or if UIRoom can't show the room, only notes the seat, so that he gives it up before his next
-- match.
local function ReturnTo(room, screen)
    local mayShow = Rooms.MayShow(room) and TopPanelManager:Current() == screen
    if mayShow then
        ShowRoom(room)
    elseif not Rooms.seat then
        Rooms.seat = {id = room.room_info.id, match_type = room.match_type, league_type = room.league_type}
    end
    return mayShow
end

-- Leads the player back to his room, if the platform has kept his seat while he logged in again. The hall's main screen
-- calls this whenever it is shown, but the platform is only asked after a login. It is asked again if the connection is
-- lost before its answer.
function Rooms.ReturnToSeat(hall)
    if not mayHaveSeat then return end
    mayHaveSeat = false
    local function Ask() Net.Send(MsgID.GetRoomInfoID, {}) end
    local stops = {}
    local function Stop()
        for _, stop in ipairs(stops) do stop() end
    end
    stops[1] = hall:Listen(MsgID.NotifyRoomInfoID, function(_, room)
        Stop()
        if Rooms.IdOf(room) then ReturnTo(room, hall) end
    end)
    stops[2] = hall:Listen(News.enteredGame, Ask)
    -- From then on, the platform describes the rooms that he enters and leaves.
    hall:Listen(News.screenShown, function(_, name)
        if name == "UIRoom" then Stop() end
    end)
    Ask()
end

-- Asks the platform for the player's room, and shows the wait spinner until the answer arrives. Then calls
-- handler(room), or handler() if there is no answer in time. Without a connection, it waits on, and the caller must ask
-- again after the reconnection. Returns a function that ends the wait.
local function Find(screen, handler)
    local stops = {}
    local ending = screen:AtEnd(function()
        for _, stop in ipairs(stops) do stop() end
        CommonFunction.StopWaitUI()
    end)
    local function End(room)
        ending()
        handler(room)
    end
    stops[1] = screen:Listen(MsgID.NotifyRoomInfoID, function(_, room) End(room) end)
    stops[2] = screen:After(SECONDS_FOR_ANSWER, function()
        if Net.IsOnPlatform() then End() end
    end)
    -- If the platform has led the player to the choice of roles, the spinner would cover it.
    stops[3] = screen:Listen(News.screenShown, function()
        if TopPanelManager:Current() ~= screen then CommonFunction.StopWaitUI() end
    end)
    CommonFunction.ShowWaitUI()
    Net.Send(MsgID.GetRoomInfoID, {})
    return ending
end

-- After a reconnection, repeats a request to leave that hasn't been answered. But if the player has asked for another
-- match since, the platform may have carried out both requests, and would take him out of that match. So he only gives
-- up the seat if the platform says that he still has it, or else before the next match.
local function RepeatExit(seat)
    Rooms.leaving = nil
    if Rooms.seat and not Rooms.seat.isReplaced then return end -- he has another seat
    Rooms.seat = seat
    if not seat.isReplaced then return Rooms.Leave() end
    Net.Send(MsgID.GetRoomInfoID, {})
end
Net.Message(MsgID.NotifyRoomInfoID):Listen(function(room)
    local seat = Rooms.seat
    local isLost = seat and seat.isReplaced and not seat.isRefused -- the request to leave
    if isLost and Rooms.IdOf(room) == seat.id and not IsBusy() then Rooms.Leave() end
end)

-- An accepted invitation whose response was lost with the connection: {id, before: the room in which the player was}.
-- Both are the same room if he has left it, and was invited again.
local joining
News.loggedOut:Listen(function() joining = nil end)

-- Native code calls this after the reconnection, before LuaEnterGame. If it returns false, the player reads that the
-- invitation has expired.
function GameProcessUtil.OnJoinLost(id)
    joining = TopPanelManager:Current() and {id = id, before = Rooms.seat or Rooms.leaving or {}}
    return joining ~= nil
end

-- Leads the player to his new seat, if the platform has carried out the request to join. If not, tells him, unless the
-- platform has led him to another screen meanwhile: the match may begin at any time.
local function FindJoinedRoom(screen)
    local before, wanted = joining.before, joining.id
    screen:AtEnd(function() joining = nil end)
    if joining.stop then joining.stop() end
    joining.stop = Find(screen, function(room)
        joining = nil
        local id = room and Rooms.IdOf(room)
        if id and id == before.id and id ~= wanted then
            RepeatExit(before)
        elseif id and ReturnTo(room, screen) then
            return
        end
        if TopPanelManager:Current() ~= screen then return end
        CommonFunction.ShowTip(Text("STR_INVITE_OUT_DUE_CANNOT_JOIN_ROOM"))
    end)
end

News.enteredGame:Listen(function()
    local screen = TopPanelManager:Current()
    if joining and screen then
        FindJoinedRoom(screen)
    elseif Rooms.leaving then
        RepeatExit(Rooms.leaving)
    end
end)

-- --- actions in a room

-- The names of the players who have sent an invitation, by account id. Native code shows the invitation, and passes
-- only the id to its box.
Rooms.hosts = {}

-- Maps each type of action to the Signal that is raised with the responses to it.
local answered = {}

-- Returns a Signal for the responses to a type of action. RoomActionResp also reports what others do, and a response
-- may lack its type.
function Rooms.AnswerTo(actionType)
    answered[actionType] = answered[actionType] or Signal()
    return answered[actionType]
end

Net.Message(MsgID.RoomActionRespID):Listen(function(news)
    if news.user_info then Rooms.hosts[news.user_info.acc_id] = news.user_info.name end
    for actionType, signal in pairs(answered) do
        if news.type == actionType or news.type == RoomActionType.RAT_INVALID then signal:Raise(news) end
    end
end)

-- Sends a request for an action in the player's room. `details` has the fields that belong to its type.
function Rooms.Act(actionType, details)
    Net.Send(MsgID.RoomActionReqID, Rooms.Action(actionType, details))
end

-- Returns the request for an action, for Screen:Ask.
function Rooms.Action(actionType, details)
    local seat, request = Rooms.seat or {}, details or {}
    request.type, request.room_id = actionType, seat.id
    request.match_type = request.match_type or seat.match_type
    request.league_type = request.league_type or seat.league_type
    return request
end

-- When the player has invited whom to his room: {name, time, hadSeat} by account id. `hadSeat` says whether the guest
-- sat in the player's previous room.
Rooms.invited = {}

-- Returns those who may still be reading their invitation: a part of Rooms.invited.
function Rooms.RecentGuests()
    local guests = {}
    for id, guest in pairs(Rooms.invited) do
        if Time.realtime < guest.time + SECONDS_FOR_INVITATION then guests[id] = guest end
    end
    return guests
end

-- --- playing on with the same friends

-- The mode of the match that the player plays as the host of others, or nil. After the result, he gets a new room for
-- this mode.
Rooms.hostedMode = nil

-- Returns the key under which the device keeps the names of the player's friends, one per line. It doesn't keep their
-- account ids, because these belong to other people on other servers.
local function FriendsKey()
    return MainPlayer.Instance.AccountID .. "_FRIENDS"
end

-- Returns the names of the player's friends: those with whom he has played, or whom he has invited. There are at most
-- five. The latest ones are at the end of the list.
function Rooms.Friends()
    local names = {}
    for name in Preferences.Instance:GetText(FriendsKey()):gmatch("[^\n]+") do table.insert(names, name) end
    while #names > MOST_FRIENDS do table.remove(names, 1) end
    return names
end

local function SetFriends(names)
    Preferences.Instance:SetText(FriendsKey(), table.concat(names, "\n"))
end

-- Notes whom the player has just invited.
function Rooms.AddGuest(guest)
    Rooms.invited[guest.acc_id] = {name = guest.name, time = Time.realtime}
    local names = {}
    for _, name in ipairs(Rooms.Friends()) do
        if name ~= guest.name then table.insert(names, name) end
    end
    table.insert(names, guest.name)
    SetFriends(names)
end

-- Notes who was in the room when its match began. The player's other friends are forgotten, unless the room had too few
-- seats for them.
local function NoteCompany(room)
    local company = {}
    for _, person in ipairs(room:Others()) do
        if person.acc_id ~= "" then table.insert(company, person.name) end -- otherwise it may be the player himself
    end
    Rooms.hostedMode = #company > 0 and room.isMaster and room.matchType or nil
    if #company == 0 then return end
    table.sort(company)
    local absent = room:Missing(Rooms.Friends())
    local names = #absent > room:FreeSeats() and absent or {}
    for _, name in ipairs(company) do table.insert(names, name) end
    SetFriends(names)
end

-- --- notifications

Rooms.roleChosen, Rooms.preparing = Signal(), Signal()

GameProcessUtil.JoinGameProcess = Told(MsgID.JoinRoomRespID, ShowRoom)
GameProcessUtil.JoinRecuit = GameProcessUtil.JoinGameProcess
GameProcessUtil.HandleMatchInfo = Told(MsgID.NotifyMatchInfoID, function(match)
    local before = TopPanelManager:Current()
    TopPanelManager:ShowPanel("UISelectRole", nil, match)
    -- After a reconnection, the platform may send the same match again. UIRoom isn't open then.
    if not before or before.screenName ~= "UIRoom" then return end
    NoteCompany(before)
    -- The host has tapped "Play" himself. In a ranked match, everybody has just confirmed it.
    if match.league_type == LeagueType.LT_ROOM and not before.isMaster then Look.Chime() end
end)
GameProcessUtil.SelectFightRoleHandle = Told(MsgID.NotifySelectFightRoleID, function(choice)
    Rooms.roleChosen:Raise(choice)
end)
GameProcessUtil.HandleNotifyEntryPrepareResp = Told(MsgID.NotifyEntryPrePareID, function(entry) Rooms.preparing:Raise(entry) end)
GameProcessUtil.OnMatchOver = function() Rooms.GoHome(Text("ROOM_CALLED_OFF")) end

-- Only screens that show the room, or the match that follows, have the function OnRoomClosed(reason). On all others,
-- the player continues: the platform may close a room long after its match. UIRoom first asks whether he still has his
-- seat.
RoomByTypeCtrl = {}
RoomByTypeCtrl.DestroyRoomHander = Told(MsgID.DestroyRoomID, function(news)
    local screen = TopPanelManager:Current()
    if not screen or not screen.OnRoomClosed then
        Rooms.seat = nil
        return
    end
    local hasReason = news.result ~= ErrorID.SUCCESS
    screen:OnRoomClosed(hasReason and CommonFunction.GetErrorMessage(news.result) or Text("ROOM_CALLED_OFF"))
end)

function RoomByTypeCtrl.CloseRoom()
    TopPanelManager:CloseAll()
end

-- These two functions return whether team-mates can talk to each other: in ranked 3-on-3 matches, and in friendly
-- matches with more than one player in a team.
function RoomByTypeCtrl.CheckShowSpeaker(league, matchType)
    return league == LeagueType.LT_QUALIFYING and matchType == MatchType.MT_NORMAL
end

function RoomByTypeCtrl.CheckShowNomalSpeaker(league, _, teamSize)
    return league == LeagueType.LT_ROOM and teamSize > 1
end

return Rooms
