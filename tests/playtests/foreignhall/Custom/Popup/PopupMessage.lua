-- The script of every message box. The client sets onOKClick, onCancelClick, okLabel and cancelLabel, and calls
-- SetMessage.
local Popup = {}

function Popup:SetMessage(message, isLong)
    self.message, self.isLong = message, isLong
    Popups[#Popups + 1] = self
    pcall(function() text(part(self, "Message"), message) end)
end

function Popup:SetCanClose(can) self.canClose = can end

function Popup:onButtons(hit)
    local name = hit.name
    if name:find("OK") then self:Press("onOKClick", hit) elseif name:find("Cancel") then self:Press("onCancelClick", hit) end
end

-- Presses a button. A test may call this, too: popup:Press("onOKClick").
function Popup:Press(which, object)
    local click = self[which]
    local own = self.gameObject
    if click ~= nil then click(object or own) end
    destroy(own)
end

function Popup:OnClose() end

return Popup
