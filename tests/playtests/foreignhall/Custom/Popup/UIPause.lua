-- The pause dialog. The client sets outClicked and continueClicked.
local Pause = {}

function Pause:onButtons(hit)
    local click = hit.name:find("Out") and self.outClicked or self.continueClicked
    if click ~= nil then click(hit) end
    destroy(self.gameObject)
end

return Pause
