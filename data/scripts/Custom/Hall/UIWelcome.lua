-- A new player chooses his captain, and names his club.
local Welcome = Screen()

function Welcome:Awake()
    self:OnClick("Back", function() GameSystem.Instance.mNetworkManager:ReturnToLogin() end)
    self:OnClick("Form/Suggest", self.SuggestName)
    self:OnClick("Form/Start", self.SendName)
    self:Listen(self:Field().onSubmit, self.SendName)
    -- After a reconnection, continues if the account has a captain. In that case, the platform has accepted the
    -- player's choice, but its response was lost with the connection.
    self:Listen(News.enteredGame, function()
        if MainPlayer.Instance.MasterID ~= 0 then self:GoOn() end
    end)
end

function Welcome:GiveUp() end

function Welcome:OnShow()
    local ids = {}
    for _, offer in ipairs(SortedValues(GameSystem.Instance.RoleShopConfig.configs)) do
        if offer.isCreateRole == 1 then table.insert(ids, offer.role_id) end
    end
    Look.RoleChoice(self, "Form/Roles", ids, self.ShowRole)(ids[1])
end

function Welcome:ShowRole(id)
    self.role = Look.RoleRow(id)
    self:SetText("Form/Role", self.role.name .. " · " .. Look.Position(self.role))
    self:SetText("Form/About", Text(self.role.intro))
    Look.Model(self, "Model", id)
end

function Welcome:Field()
    return self:Part("Form/Name", "Input")
end

-- Suggests a name, and selects it in the field. So the player can type his own name without clearing the field first.
function Welcome:SuggestName()
    self:Field().value = GameSystem.Instance.nameConfig:GetName()
    self:Field():Select()
    self:Field():SelectAll()
end

function Welcome:SendName()
    local name = self:Field().value:match("^%s*(.-)%s*$")
    if name == "" then return Look.Tip(Text("WELCOME_NAME_MISSING")) end
    self:Ask(MsgID.CreateTeamID, {name = name}, MsgID.CreateTeamRespID, function()
        MainPlayer.Instance.Name = name
        self:SendCaptain()
    end, function() self:Field():Select() end)
end

function Welcome:SendCaptain()
    local request = {name = MainPlayer.Instance.Name, position = self.role.position}
    self:Ask(MsgID.CreateCaptainID, request, MsgID.CreateStepInRespID, self.Enter)
end

function Welcome:Enter(created)
    local account = MainPlayer.Instance
    account.MasterID, account.CaptainID = created.role.id, created.role.id
    self:GoOn()
end

function Welcome:GoOn()
    -- Disables the "Start" button. Another tap would send the name again while the hall loads.
    self:OnClick("Form/Start", function() end)
    LuaUIManager.JumpToUI(GlobalConst.SCENE_HALL)
end

return Welcome
