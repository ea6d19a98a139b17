-- Notifications from native code, which calls the global functions below. Each call raises a Signal, to which any
-- script can listen:
--
--     self:Listen(News.redDot, self.ShowDot)
local News = {screenShown = Signal()} -- raised by TopPanelManager, with the name of the screen

local function Told(name)
    local signal = Signal()
    News[name] = signal
    return function(...) signal:Raise(...) end
end

LuaEnterGame = Told("enteredGame") -- called while the scene still loads, and again after a reconnection
Logout = Told("loggedOut")
GMMsg = Told("gmCommand") -- argument: the text of the command

UpdateRedDotHandler = {
    MessageHandler = Told("redDot"), -- "Sign", "Package", "Task", "Daily", "Mail", "Role", "Squad" or "RoleDetail"
    OperateSkillTip = Told("skillTip"), -- arguments: "Add", and the type of skill (1 to 6)
    OperateFashionTip = Told("fashionTip"),
}
FirstBoxAwardManager = {MessageHandler = Told("firstWinBox")} -- {last_time, win_count, award_win_count, awards}
SGInfoCtrl = {InitActivatedInfo = Told("skillsActivated")} -- argument: the message's body
AntiAddiction = {CloseMsg = Told("guideBegun")}
-- Native code sets `contribution` before it calls UpdateMyContribution.
MyCorpsCtrl = {info = {contribution = 0}, UpdateMyContribution = Told("contributionChanged")}

OnLevelWasLoaded = Told("sceneLoaded") -- argument: the index of the scene

OpsqManager = {}
function OpsqManager.AccountFrozen(freeze)
    CommonFunction.ShowPopupMsg(freeze.reason)
end

return News
