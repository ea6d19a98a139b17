-- A short message that fades by itself.
local Tip = Screen()

function Tip:SetMessage(message)
    self:SetText("Info", message)
end

return Tip
