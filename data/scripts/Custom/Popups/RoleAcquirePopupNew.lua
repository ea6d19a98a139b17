-- Shows a role that has joined the club. If there are several, each popup opens the next one. Native code may set
-- `onClose`, and also `noHide` if `onClose` destroys the popup.
local Popup = Screen()

function Popup:Awake()
    self:OnClick("Window/OK", self.Leave)
end

function Popup:SetData(id)
    local role = Look.RoleRow(id)
    self:SetText("Window/Name", role.name)
    self:SetText("Window/Position", Look.Position(role))
    self:SetText("Window/About", Text(role.intro))
    Look.Model(self, "Model", id)
end

function Popup:SetNextPanel(object)
    self.nextPanel = object
end

function Popup:Leave()
    if self.nextPanel then self.nextPanel:SetActive(true) end
    if not self.noHide then self:Close() end
    if self.onClose then self.onClose() end
end
Popup.GiveUp = Popup.Leave -- otherwise `onClose` would never be called

return Popup
