-- Opens popups in front of all screens. The guides call these functions from native code.
local InterfaceForLua = {}

function InterfaceForLua:ShowPanel(name)
    self:ShowParamPanel(name)
end

function InterfaceForLua:ShowParamPanel(name, parameter)
    local popup = TopPanelManager:Open(name)
    if popup.OnShow then popup:OnShow(parameter) end
end

return InterfaceForLua
