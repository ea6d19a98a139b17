-- The client calls these functions when a guide opens a popup.
local Interface = {}

function Interface.ShowPanel(data, name)
    Report("InterfaceForLua.ShowPanel", data ~= nil, tostring(name))
    TopPanelManager:ShowPanel(name, 0, nil)
end

function Interface.ShowParamPanel(data, name, parameter)
    Report("InterfaceForLua.ShowParamPanel", data ~= nil, tostring(name) .. ", " .. tostring(parameter))
    TopPanelManager:ShowPanel(name, num(parameter) or 0, { text = parameter })
end

return Interface
