-- The hall's start-up script. The client requires it as soon as its Lua state is ready, and calls the globals below by
-- name.
require 'Custom/Common/Kit'
Wire = require 'Custom/Common/Wire'

Scene = { targetUI = nil, subID = nil, params = { reStart = false } }
AudioSettings = { musicMute = false, soundMute = false, roleSoundMute = false }
CurSectionID = 0
Popups = {}                      -- every message box that was shown, in order
Time = Time or {}
Time.SetFixedDelta = Time.SetFixedDelta or function(self, seconds) self.fixedDelta = seconds end

Calls = {}                       -- how often the client called each entry, for the test to read
local function called(name, ...)
    Calls[name] = (Calls[name] or 0) + 1
    Report("entry " .. name, true, "called with " .. select("#", ...) .. " arguments")
end

function mem_report() called("mem_report") return collectgarbage("count") end
function GMMsg(words) called("GMMsg", words) expect("GMMsg begins with a blank", " ", function() return words:sub(1, 1) end) end

-- Screens ------------------------------------------------------------------------------------------------------------
TopPanelManager = { open = {}, order = {} }

function TopPanelManager:ShowPanel(name, parameter, options)
    called("TopPanelManager.ShowPanel", name, parameter, options)
    self:ClosePanel(name)
    local base = value(LuaUIManager.RootBasePanel)
    if base == nil then
        LuaUIManager.CreateUIRoot(false)
        base = value(LuaUIManager.RootBasePanel)
    end
    Opening = { name = name, parameter = parameter, options = options }
    local panel = CommonFunction.InstantiateObject("Prefab/GUI/" .. name, base.transform)
    Report("open " .. name, panel ~= nil, "template Prefab/GUI/" .. name)
    if panel ~= nil then
        LuaUIManager.BringPanelForward(panel)
        self.open[name] = panel
        self.order[#self.order + 1] = name
    end
    return panel
end

function TopPanelManager:ClosePanel(name)
    local panel = self.open[name]
    self.open[name] = nil
    if panel ~= nil and not CommonFunction.IsEngineObjectNil(panel) then
        local script = component(panel, "LuaComponent")
        if script ~= nil then script:OnClose() end
        destroy(panel)
    end
end

function jumpToUI(where, sub, params)
    called("jumpToUI", where, sub, params)
    if type(where) == "string" then TopPanelManager:ShowPanel(where, num(sub) or 0, params)
    elseif type(params) == "table" and params.nextShowUI then TopPanelManager:ShowPanel(params.nextShowUI, 0, params)
    else TopPanelManager:ShowPanel("UIHall", 0, nil) end
end

function jumpToFristMatch() called("jumpToFristMatch") end
function showScreamRule() called("showScreamRule") end

-- Entering and leaving -------------------------------------------------------------------------------------------------
function LuaEnterGame()
    called("LuaEnterGame")
    LuaHelper.GameState = GameSystemSateManager and GameSystemSateManager.GameSystemSate.GAME_STATE_HOME or 4
    expect("LuaEnterGame: game state", 4, function() return LuaHelper.GameState end, "GAME_STATE_HOME is 4")
    MainPlayer.Instance:AddDataChangedDelegate(function(kind) DataChanged = num(kind) end, "ForeignHall")
    TopPanelManager:ShowPanel("UIHall", 0, nil)
end

function Logout()
    called("Logout")
    for name in pairs(TopPanelManager.open) do TopPanelManager:ClosePanel(name) end
end

function OnLevelWasLoaded(index) called("OnLevelWasLoaded", index) LastLevel = index end

-- Messages that the client hands over ------------------------------------------------------------------------------------
local function bodyHandler(name)
    return function(body)
        called(name, body)
        expect(name .. ": body", true, function() return type(body) == "string" and Wire.decode(body) ~= nil end, "the body as a byte text")
    end
end

GameProcessUtil = {
    OnNotifyGameStart = function()
        called("GameProcessUtil.OnNotifyGameStart")
        after(3, DuringMatch)
    end,
    ReturnFromMatchOrUISelectRole = function(matchType, leagueType, flag)
        called("GameProcessUtil.ReturnFromMatchOrUISelectRole", matchType, leagueType, flag)
        TopPanelManager:ShowPanel("UIHall", 0, nil)
    end,
}
for _, name in ipairs { "HandleMatchInfo", "SelectFightRoleHandle", "OnMatchOver", "HandleNotifyEntryPrepareResp", "JoinRecuit", "JoinGameProcess" } do
    GameProcessUtil[name] = bodyHandler("GameProcessUtil." .. name)
end

RoomByTypeCtrl = {
    DestroyRoomHander = bodyHandler("RoomByTypeCtrl.DestroyRoomHander"),
    CloseRoom = function() called("RoomByTypeCtrl.CloseRoom") end,
    CheckShowSpeaker = function(leagueType, matchType) called("RoomByTypeCtrl.CheckShowSpeaker", leagueType, matchType) return false end,
    CheckShowNomalSpeaker = function(leagueType, matchType, members)
        called("RoomByTypeCtrl.CheckShowNomalSpeaker", leagueType, matchType, members)
        return (num(members) or 0) > 1
    end,
}

UpdateRedDotHandler = {
    dots = {},
    MessageHandler = function(category) UpdateRedDotHandler.dots[category] = true called("UpdateRedDotHandler.MessageHandler", category) end,
    OperateSkillTip = function(operation, kind) called("UpdateRedDotHandler.OperateSkillTip", operation, kind) end,
}

FirstBoxAwardManager = {
    MessageHandler = function(info)
        called("FirstBoxAwardManager.MessageHandler", info)
        expect("first-win box message", true, function() return info.last_time ~= nil and info.win_count ~= nil and info.award_win_count ~= nil and info.awards ~= nil end,
            "a table with last_time, win_count, award_win_count and awards")
    end,
}
OpsqManager = {
    AccountFrozen = function(info)
        called("OpsqManager.AccountFrozen", info)
        CommonFunction.ShowPopupMsg(tostring(info.reason) .. " " .. tostring(info.duration), nil, nil, nil, "", "")
    end,
}
AntiAddiction = { CloseMsg = function() called("AntiAddiction.CloseMsg") end }
SGInfoCtrl = { InitActivatedInfo = function(buffer) called("SGInfoCtrl.InitActivatedInfo", buffer) SGInfoCtrl.body = buffer end }
MyCorpsCtrl = { info = { contribution = 0 }, UpdateMyContribution = function() called("MyCorpsCtrl.UpdateMyContribution") end }

-- Starts practice as the practice court's button does. The client then calls GameProcessUtil.OnNotifyGameStart.
function StartPractice(id)
    local msg = zarn.proto.msg
    expect("start practice " .. id, ANY, function()
        GameSystem.Instance.mClient:CreatePractiseGame(msg.MatchType.MT_SPECALTRIN, msg.LeagueType.LT_PRACTISE, id, 0)
    end)
end

-- Tests what a hall's scripts may do even during a match.
function DuringMatch()
    local client = GameSystem.Instance.mClient
    run("During a match", {
        { "slower", 0.5, function() client.timeScale = 0.5 return client.timeScale end },
        { "paused", ANY, function() client.pause = true client.pause = false return client.mPauseTimes end },
        { "an absurd speed", ANY, function() client.timeScale = 1e9 end, "no frame may take for ever" },
        { "a box above the match", SOME, function() return CommonFunction.ShowPopupMsg("A friend is online.", nil, nil, nil, "", "") end },
        { "a lost match counts", function(v) return type(v) == "boolean" end, function() return NewRoleManager.Instance:CheckShowStrategyEffect(false) end },
        { "overtime's music", ANY, function() AudioManager.Instance:PlayerOverTimeBGM() end },
        { "the list's tables", ANY, function() collectgarbage() return size(GameSystem.Instance.ladderConfig.levels) end },
    })
    Scheduler.Instance:AddUnscaleTimer(0.2, false, function() client.timeScale = 1 end)
end

-- All screens, in the order in which RunAll() runs them.
Screens = { "UIHall", "UITables", "UIRecords", "UIRoles", "UIFashion", "UIBadge", "UITask", "UIFriend", "UIMail", "UIShop", "UIPass",
    "UIRank", "UISign", "UICareer", "UISquad", "UIGuide", "UIWidgets", "UIAccount", "UILogins", "UISound", "UITools", "UISystem",
    "UIParts", "UIClubhouse", "UIHoldings" }

-- Runs a screen. If it has no template of its own, it uses the base panel.
function RunScreen(name)
    local panel = TopPanelManager:ShowPanel(name, 0, nil)
    if panel ~= nil then return panel end
    local ui = dofile_screen(name)
    ui.gameObject = value(LuaUIManager.RootBasePanel)
    ui.transform = ui.gameObject.transform
    ui:Start()
end

-- Returns a new table of the screen's script, as the client creates one for each component.
function dofile_screen(name)
    package.loaded["Custom/UI/" .. name] = nil
    return require("Custom/UI/" .. name)
end

function RunAll()
    for _, name in ipairs(Screens) do
        expect("run " .. name, ANY, function() RunScreen(name) end)
    end
end
