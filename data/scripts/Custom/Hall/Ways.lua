-- Leads the player into the hall, between its screens, and into his first match. After the login, native code decides
-- where he belongs, and loads the scene or calls jumpToFristMatch(). It also reports when a match is over.
local GUIDE_DELAY = 0.1 -- seconds during which another screen may still open on top
local FIRST_MATCH = 20001

-- The screen from which the player starts a match of each league, and to which he returns.
local screenOfLeague = {
    [LeagueType.LT_PRACTISE] = "UIPracticeCourt",
    [LeagueType.LT_CAREER] = "UICareer",
    [LeagueType.LT_QUALIFYING] = "UIQualifyingNewer",
}
local isInGame = false

local function IsInScene(name)
    return CommonFunction.GetLoadLevelName() == name
end

-- Returns the result of a drill whose last objective has just been counted, or nil.
local function DrillOutcome()
    local host = World.Instance:Find("PractiseBehaviour")
    local drill = host and host:GetComponent("PractiseBehaviour")
    if not drill or not drill.isFinishing or #drill.states == 0 then return nil end
    return {id = drill.practise.ID, states = drill.states, count = drill.num_complete}
end

-- Opens a screen, given by its name or by its league. During a match, ends the match and opens the screen in the hall.
function jumpToUI(target, subID, params)
    local name = params and params.nextShowUI or screenOfLeague[target] or type(target) == "string" and target or "UIHall"
    if name == "UIHall" and Scene.comesFrom then name = Scene.comesFrom end
    Scene.comesFrom = nil
    if name == "UICareer" then subID = subID or Scene.replayedChapter end
    if not (params and params.joined) then Rooms.Leave() end -- the platform may have kept the room during its match
    if IsInScene(GlobalConst.SCENE_HALL) and LuaHelper.GameState < GameSystemSate.GAME_STATE_LOAD_MATCH then
        LuaHelper.GameState = GameSystemSate.GAME_STATE_HOME
        TopPanelManager:ShowPanel("UIHall")
        if name ~= "UIHall" then TopPanelManager:ShowPanel(name, subID, params) end
        return
    end
    if name == "UIPracticeCourt" then params = {outcome = DrillOutcome()} end
    if isInGame and name ~= "UIHall" then Scene.targetUI, Scene.subID, Scene.params = name, subID, params end
    GameSystem.Instance.mClient:Reset()
    LuaUIManager.JumpToUI(GlobalConst.SCENE_HALL)
end

-- Starts the tutorial, which leads on to the scene "Welcome".
function jumpToFristMatch()
    GameSystem.Instance.mClient:CreatePractiseGame(MatchType.MT_NEWPLAYER, LeagueType.LT_PRACTISE, FIRST_MATCH, 0)
end

GameProcessUtil = {}

function GameProcessUtil.ReturnFromMatchOrUISelectRole(_, league)
    jumpToUI(league)
end

function GameProcessUtil.OnNotifyGameStart()
    LuaHelper.GameState = GameSystemSate.GAME_STATE_MATCHING
end

function showScreamRule()
    -- The dial has a mark at the scream score that protects the player's grade. Only the lowest grade has no such mark,
    -- because players can't drop below it.
    local isMarked = GameSystem.Instance.qualifyingNewerConfig:GetProtectScreamScore(Club.Grade().sub_section) > 0
    CommonFunction.ShowPopupMsg(Text("RANKED_SCREAM_RULE") .. (isMarked and "\n" .. Text("RANKED_SCREAM_SAFE") or ""))
end

News.enteredGame:Listen(function() isInGame = true end)
News.loggedOut:Listen(function() isInGame, Scene.comesFrom, Scene.replayedChapter = false, nil, nil end)

News.sceneLoaded:Listen(function()
    if not isInGame then return TopPanelManager:CloseAll() end
    if IsInScene(GlobalConst.SCENE_WELCOME) then
        TopPanelManager:CloseAll()
        TopPanelManager:ShowPanel("UIWelcome")
    elseif IsInScene(GlobalConst.SCENE_HALL) then
        TopPanelManager:CloseAll()
        TopPanelManager:ShowPanel("UIHall")
    end
end)

LuaHelper.RegistOnGameSystemSateChange(function(_, state)
    if state == GameSystemSate.GAME_STATE_LOAD_MATCH then TopPanelManager:CloseAll() end
end)

News.screenShown:Listen(function(name)
    local screen = TopPanelManager:Current()
    if not isInGame then return end
    screen:After(GUIDE_DELAY, function()
        if TopPanelManager:Current() ~= screen then return end
        Club.OfferGuide(name)
        Awards.Claim()
        LuaHelper.AppointMatchOverTips() -- reminds the player of friends to whom he has promised the next match
    end)
end)

-- --- the reminder while the game is in the background

local ENERGY_REMINDER, DELAYED = 2, 5 -- the reminder's id and type in the table "Push"
local restedAt = 0

-- When the game goes to the background, schedules a reminder for when the club's energy will be full. The phone can't
-- cancel a reminder, so no second one is scheduled for the same time.
World.Instance.paused:Add(function(isPaused)
    local account, tables = MainPlayer.Instance, GameSystem.Instance
    if not isPaused or not isInGame then return end
    local pause = tables.CommonConfig:GetUInt("gHpRestoreTime")
    local seconds = (tables.TeamLevelConfigData:GetMaxHP(account.Level) - account.Hp) * pause
    local at = tonumber(GameSystem.Instance.mTime) + seconds
    if seconds <= 0 or at < restedAt + pause then return end
    restedAt = at
    CommonFunction.SetPushInfo(ENERGY_REMINDER, DELAYED, 0, 0, seconds, Text("PUSH_ENERGY"))
end)
