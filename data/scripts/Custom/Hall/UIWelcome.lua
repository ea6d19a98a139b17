-- A new player chooses his captain, and names his club.
local Welcome = Screen()

local SECONDS_FOR_CAPTAIN = 3

-- The messages with which a platform may confirm the captain, and how each contains his id. A platform may also send
-- none of them.
local captainIn = {
    [MsgID.CreateStepInRespID] = function(news) return news.role and news.role.id end,
    [MsgID.InviteRoleRespID] = function(news) return news.main_role_id end,
    [MsgID.SetMainRoleDataRespID] = function(news) return news.main_role_id end,
    [MsgID.UpdateFightRoleID] = function(news)
        for _, member in ipairs(news.info) do
            if member.status == FightStatus.FS_MAIN then return member.role_id end
        end
    end,
}

function Welcome:Awake()
    self:OnClick("Back", function() GameSystem.Instance.mNetworkManager:ReturnToLogin() end)
    self:OnClick("Form/Suggest", self.SuggestName)
    self:OnClick("Form/Start", self.SendName)
    self:Listen(self:Field().onSubmit, self.SendName)
    for id, captainOf in pairs(captainIn) do
        self:Listen(id, function(_, news) self:TakeCaptain(news.result, captainOf(news)) end)
    end
    -- After a reconnection, the account may have the name or the captain whose confirmation was lost with the
    -- connection.
    self:Listen(News.enteredGame, function()
        self:StopWaiting()
        self:ShowName()
        if MainPlayer.Instance.MasterID ~= 0 then self:GoOn() end
    end)
end

function Welcome:GiveUp() end

-- Returns which of `count` captains the player sees first. The account's number decides, because friends who start
-- together and don't choose would otherwise have the same captain. The number may have 64 bits, which is too large for
-- a Lua number. So this function reads it digit by digit.
local function FirstChoice(count)
    local rest = 0
    for digit in PlatNetwork.Instance:getAccountID():gmatch("%d") do rest = (rest * 10 + digit) % count end
    return (rest - 1) % count + 1
end

function Welcome:OnShow()
    local ids = {}
    for _, offer in ipairs(SortedValues(GameSystem.Instance.RoleShopConfig.configs)) do
        if offer.isCreateRole == 1 then table.insert(ids, offer.role_id) end
    end
    Look.RoleChoice(self, "Form/Roles", ids, self.ShowRole)(ids[FirstChoice(#ids)])
    self:ShowName()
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

-- If the platform has already accepted a name, shows it in the field.
function Welcome:ShowName()
    local name = MainPlayer.Instance.Name
    if name ~= "" then self:Field().value = name end
end

function Welcome:SendName()
    local name = self:Field().value:match("^%s*(.-)%s*$")
    if name == "" then return Look.Tip(Text("WELCOME_NAME_MISSING")) end
    -- The statistics show how long the player takes from here to the hall's first guide.
    SDKManager.UmengSdk.Instance:setBeginTime("clickCreateName", -1)
    -- A platform may refuse a name that the account already has.
    if name == MainPlayer.Instance.Name then return self:SendCaptain() end
    self:Ask(MsgID.CreateTeamID, {name = name}, MsgID.CreateTeamRespID, function()
        MainPlayer.Instance.Name = name
        self:SendCaptain()
    end, function()
        self:ShowName()
        self:Field():Select()
    end)
end

-- Sends the player's choice. If no message confirms it, enters the platform again, because its response then contains
-- the captain.
function Welcome:SendCaptain()
    self.hasChosenAgain = self.hasChosen
    self.hasChosen = true
    Net.Send(MsgID.CreateCaptainID, {name = MainPlayer.Instance.Name, position = self.role.position})
    CommonFunction.ShowWaitUI()
    self.stopTimer = self:After(SECONDS_FOR_CAPTAIN, self.EnterAgain)
end

function Welcome:EnterAgain()
    self:StopWaiting()
    GameSystem.Instance.mNetworkManager:ReconnectToPS()
end

function Welcome:StopWaiting()
    if not self.stopTimer then return end
    self.stopTimer()
    self.stopTimer = nil
    CommonFunction.StopWaitUI()
end

function Welcome:TakeCaptain(result, id)
    if (result or ErrorID.SUCCESS) ~= ErrorID.SUCCESS then
        -- A slow platform may have carried out the player's first choice meanwhile, and refuses any other.
        if self.stopTimer and self.hasChosenAgain then return self:EnterAgain() end
        return self:StopWaiting()
    end
    local account = MainPlayer.Instance
    if not self.hasChosen or not id or not account:HasRole(id) then return end
    account.MasterID, account.CaptainID = id, id
    local squad = {{role_id = id, status = FightStatus.FS_MAIN}}
    if #account.SquadInfo == 0 then account.SquadInfo = squad else account:SetFightRole(squad) end
    self:GoOn()
end

function Welcome:GoOn()
    if self.isLeaving then return end
    self.isLeaving = true
    self:StopWaiting()
    -- Disables the "Start" button. Another tap would send the name again while the hall loads.
    self:OnClick("Form/Start", function() end)
    LuaUIManager.JumpToUI(GlobalConst.SCENE_HALL)
end

return Welcome
