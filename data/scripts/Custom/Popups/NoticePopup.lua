-- Shows the servers' notice on the login screen.
local Notice = Screen()

function Notice:Awake()
    self:SetText("Window/Scroll/Message", LuaHelper.ServerCloseTips())
    self:OnClick("Window/Button", self.Close)
end

return Notice
