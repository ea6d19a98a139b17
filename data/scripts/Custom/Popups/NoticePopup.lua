-- What the servers have to say before the login.
local Notice = Screen()

function Notice:Awake()
    self:SetText("Window/Scroll/Message", LuaHelper.ServerCloseTips())
    self:OnClick("Window/Button", self.Close)
end

return Notice
