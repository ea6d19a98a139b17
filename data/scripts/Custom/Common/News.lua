-- What native code tells the scripts by calling a global function. Each is a Signal here, for whoever cares:
--
--     self:Listen(News.redDot, self.ShowDot)
local News = {screenShown = Signal()} -- its name

local function Told(name)
    local signal = Signal()
    News[name] = signal
    return function(...) signal:Raise(...) end
end

LuaEnterGame = Told("enteredGame") -- while the scene still loads, and again after a reconnection
Logout = Told("loggedOut")
GMMsg = Told("gmCommand") -- its text

UpdateRedDotHandler = {
    MessageHandler = Told("redDot"), -- "Sign", "Package", "Task", "Daily", "Mail", "Role", "Squad" or "RoleDetail"
    OperateSkillTip = Told("skillTip"), -- "Add", and the kind of tip
    OperateFashionTip = Told("fashionTip"),
}
FirstBoxAwardManager = {MessageHandler = Told("firstWinBox")} -- {last_time, win_count, award_win_count, awards}
SGInfoCtrl = {InitActivatedInfo = Told("skillsActivated")} -- the message's body
AntiAddiction = {CloseMsg = Told("guideBegun")}
-- Native code sets the contribution first.
MyCorpsCtrl = {info = {contribution = 0}, UpdateMyContribution = Told("contributionChanged")}

OnLevelWasLoaded = Told("sceneLoaded") -- its index

OpsqManager = {}
function OpsqManager.AccountFrozen(freeze)
    CommonFunction.ShowPopupMsg(freeze.reason)
end

return News
