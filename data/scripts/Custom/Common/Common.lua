-- Defines the globals that all screens use. The client runs this file when it starts.
require "common/functions"

MsgID = zarn.proto.msg.MsgID
ErrorID = zarn.proto.msg.ErrorID
LeagueType = zarn.proto.msg.LeagueType
MatchType = zarn.proto.msg.MatchType
PositionType = zarn.proto.msg.PositionType
FightStatus = zarn.proto.msg.FightStatus
RoomActionType = zarn.proto.msg.RoomActionType

Net = require "Custom/Common/Net"
News = require "Custom/Common/News"
Screen = require "Custom/Common/Screen"
TopPanelManager = require "Custom/Common/TopPanelManager"
AudioSettings = require "Custom/Common/AudioSettings"
require "Custom/Common/ShootHelper"

-- The screen that opens after the next scene has loaded, and the arguments of its OnShow. `comesFrom` is the screen to
-- which the player returns instead of the hall. After a replay of a career match, the career shows `replayedChapter`
-- instead of the chapter with the next match. Native code clears the first three when the player logs out.
Scene = {targetUI = nil, subID = nil, params = nil, comesFrom = nil, replayedChapter = nil}

Look = require "Custom/Hall/Look"
Club = require "Custom/Hall/Club"
Awards = require "Custom/Hall/Awards"
require "Custom/Hall/Ways"
Rooms = require "Custom/Hall/Rooms"
Matching = require "Custom/Hall/Matching"
