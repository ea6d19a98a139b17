-- A message with one or two buttons. Native code sets their labels and handlers after SetMessage, and may change them
-- while the box is open. So the script doesn't read them until it needs them.
local Box = Screen()

-- An invitation may appear just when the player taps something else. That tap must not answer it.
local SECONDS_TO_NOTICE = 0.4

function Box:Awake()
    self.okPlace = self:Part("Window/OK").transform.position
    self:OnClick("Window/OK", function(_, button) self:Answer(self.onOKClick, button) end)
    self:OnClick("Window/Cancel", function(_, button) self:Answer(self.onCancelClick, button) end)
    self:OnClick("Window/Close", self.Close)
end

function Box:SetMessage(message)
    self.message = message
    self:SetText("Window/Message", message)
    -- The box stays invisible until its buttons are ready.
    if not self.started then self:Part(".", "Panel").alpha = 0 end
    self.isNew = true
end

function Box:SetCanClose(canClose)
    self:SetShown("Window/Close", canClose)
end

function Box:lateUpdate()
    if not self.isNew then return end
    self.isNew = false
    local isQuestion = self.onCancelClick ~= nil or (self.cancelLabel or "") ~= ""
    self:SetShown("Window/Cancel", isQuestion)
    self:Part("Window/OK").transform.position = isQuestion and self.okPlace or Vector3(0, self.okPlace.y)
    self:SetLabel("Window/OK/Text", self.okLabel)
    self:SetLabel("Window/Cancel/Text", self.cancelLabel)
    local host = self.acc_id and Rooms.hosts[self.acc_id] -- only an invitation has an account id
    if host then self:SetText("Window/Title", Text("POPUP_TITLE_INVITATION_FROM", Look.Name(host))) end
    self:Part(".", "Panel").alpha = 1
    -- Native code shows an invitation again if another one arrives while the box is open.
    if self.acc_id ~= self.announced then
        self.announced = self.acc_id
        Look.Chime()
        self:SetTappable(false)
        self:After(SECONDS_TO_NOTICE, function() self:SetTappable(true) end)
    end
end

function Box:SetTappable(isTappable)
    for _, button in ipairs{"OK", "Cancel"} do
        self:Part("Window/" .. button, "BoxCollider").enabled = isTappable
    end
end

function Box:SetLabel(path, label)
    if label and label ~= "" then self:SetText(path, label) end
end

-- Closes the box before calling the handler, which may open the next box.
function Box:Answer(handler, button)
    self:Close()
    if handler then handler(button) end
end

return Box
