-- Opens the popups that the tutorial asks for, over whatever is seen.
local InterfaceForLua = {}

function InterfaceForLua:ShowPanel(name)
    self:ShowParamPanel(name)
end

function InterfaceForLua:ShowParamPanel(name, parameter)
    local popup = TopPanelManager:Open(name)
    if popup.OnShow then popup:OnShow(parameter) end
end

return InterfaceForLua
