-- Handles the platform's notifications about rooms and matches: joining, choosing roles, and cancellation. Native code
-- calls the global functions below with these notifications, whatever screen is open.
local Rooms = {lastGuest = ""}
News.loggedOut:Listen(function() Rooms.lastGuest = "" end)

local function Told(id, handler)
    return function(body) handler(protobuf.decode(id, body)) end
end

function Rooms.GoHome(reason)
    if LuaHelper.GameState >= GameSystemSate.GAME_STATE_LOAD_MATCH then return end
    -- Opens the hall's main screen only if the hall is loaded. If another scene is loaded, the player may be logging in
    -- again, and will get to the hall anyway.
    if CommonFunction.GetLoadLevelName() == GlobalConst.SCENE_HALL then jumpToUI("UIHall") end
    Look.Tip(reason)
end

-- Requests a match of the career or a drill. There is no room to show, because the match begins immediately.
function Rooms.AskForMatch(screen, request)
    request.acc_id = MainPlayer.Instance.AccountID
    screen:Ask(MsgID.CreateRoomReqID, request, MsgID.CreateRoomRespID)
end

-- The names of the players who have sent an invitation, by account id. Native code shows the invitation, and passes
-- only the id to its box.
Rooms.hosts = {}
Net.Message(MsgID.RoomActionRespID):Listen(function(news)
    if news.user_info then Rooms.hosts[news.user_info.acc_id] = news.user_info.name end
end)

Rooms.roleChosen, Rooms.preparing = Signal(), Signal()

-- Shows the room that the player has joined. Does nothing if the players are already choosing their roles or playing,
-- because the response may be late.
GameProcessUtil.JoinGameProcess = Told(MsgID.JoinRoomRespID, function(joined)
    if LuaHelper.GameState < GameSystemSate.GAME_STATE_SELECT_ROLE then jumpToUI("UIRoom", nil, {joined = joined}) end
end)
GameProcessUtil.JoinRecuit = GameProcessUtil.JoinGameProcess
GameProcessUtil.HandleMatchInfo = Told(MsgID.NotifyMatchInfoID, function(match)
    TopPanelManager:ShowPanel("UISelectRole", nil, match)
end)
GameProcessUtil.SelectFightRoleHandle = Told(MsgID.NotifySelectFightRoleID, function(choice)
    if Net.Succeeded(choice) then Rooms.roleChosen:Raise(choice) end
end)
GameProcessUtil.HandleNotifyEntryPrepareResp = Told(MsgID.NotifyEntryPrePareID, function(entry) Rooms.preparing:Raise(entry) end)
GameProcessUtil.OnMatchOver = function() Rooms.GoHome(Text("ROOM_CALLED_OFF")) end

RoomByTypeCtrl = {}
RoomByTypeCtrl.DestroyRoomHander = Told(MsgID.DestroyRoomID, function(news)
    local screen = TopPanelManager:Current()
    if screen and screen.MayBeClosed and not screen:MayBeClosed() then return end
    Rooms.GoHome(CommonFunction.GetErrorMessage(news.result))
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
