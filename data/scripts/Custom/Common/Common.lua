-- What every screen counts on. The client requires this file when it starts.
require "common/functions"

MsgID = zarn.proto.msg.MsgID
ErrorID = zarn.proto.msg.ErrorID
LeagueType = zarn.proto.msg.LeagueType
MatchType = zarn.proto.msg.MatchType
PositionType = zarn.proto.msg.PositionType
FightStatus = zarn.proto.msg.FightStatus

Net = require "Custom/Common/Net"
News = require "Custom/Common/News"
Screen = require "Custom/Common/Screen"
TopPanelManager = require "Custom/Common/TopPanelManager"
AudioSettings = require "Custom/Common/AudioSettings"
require "Custom/Common/ShootHelper"

-- The screen that the next scene opens with, and what that is given. Native code clears it at a logout.
Scene = {targetUI = nil, subID = nil, params = nil, comesFrom = nil}

Look = require "Custom/Hall/Look"
Club = require "Custom/Hall/Club"
require "Custom/Hall/Ways"
Rooms = require "Custom/Hall/Rooms"
