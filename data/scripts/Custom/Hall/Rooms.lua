-- From asking for a room to the match's announcement. The platform's news of it come here, whatever screen is seen.
local Rooms = {lastGuest = ""}
News.loggedOut:Listen(function() Rooms.lastGuest = "" end)

local function Told(id, handler)
    return function(body) handler(protobuf.decode(id, body)) end
end

function Rooms.GoHome(reason)
    if LuaHelper.GameState >= GameSystemSate.GAME_STATE_LOAD_MATCH then return end
    -- He may have logged in anew, and be on his way there.
    if CommonFunction.GetLoadLevelName() == GlobalConst.SCENE_HALL then jumpToUI("UIHall") end
    Look.Tip(reason)
end

-- For a career's section or a drill, whose room is the match at once.
function Rooms.AskForMatch(screen, request)
    request.acc_id = MainPlayer.Instance.AccountID
    screen:Ask(MsgID.CreateRoomReqID, request, MsgID.CreateRoomRespID)
end

Rooms.roleChosen, Rooms.preparing = Signal(), Signal()

-- It may come after the room's match has begun.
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

-- Team-mates can talk in ranked play, and in a friendly room as soon as there are several.
function RoomByTypeCtrl.CheckShowSpeaker(league, matchType)
    return league == LeagueType.LT_QUALIFYING and matchType == MatchType.MT_NORMAL
end

function RoomByTypeCtrl.CheckShowNomalSpeaker(league, _, teamSize)
    return league == LeagueType.LT_ROOM and teamSize > 1
end

return Rooms
