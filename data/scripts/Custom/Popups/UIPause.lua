-- Asks in a match whether to go on. Native code sets both handlers.
local Pause = Screen()

function Pause:Awake()
    self:AnswerWith("Window/Continue", "continueClicked")
    self:AnswerWith("Window/Out", "outClicked")
end

function Pause:AnswerWith(path, field)
    self:OnClick(path, function(_, button)
        local handler = self[field]
        self:Close()
        if handler then handler(button) end
    end)
end

return Pause
