-- The squad of three roles, and below it all roles of the club. Dragging a card changes the squad. A tap opens a role.
local Squad = Screen()

local SHELF = 1596
local places = {"1Player", "2AI", "3AI"}

function Squad:Awake()
    self:OnClick("Back", self.GoBack)
    self:Listen(Club.rolesChanged, self.OnShow)
end

function Squad:OnShow()
    self:ShowSquad(Club.Squad())
end

function Squad:ShowSquad(squad)
    self.squad = squad
    for place, name in ipairs(places) do
        self:SetShown("Content/Places/" .. name, squad[place])
        if squad[place] then self:ShowPlace(Look.Within(self, "Content/Places/" .. name), squad[place]) end
    end
    -- The squad's roles come first, in the order of the squad.
    local roles, plays = {}, {}
    for place, id in ipairs(squad) do roles[place], plays[id] = id, true end
    for _, id in ipairs(MainPlayer.Instance:GetRoleIDList()) do
        if not plays[id] then table.insert(roles, id) end
    end
    self:SizeBench(#roles)
    self:Fill("Content/Bench", "Hall/BenchCard", roles, function(card, id)
        Look.Role(card, id)
        card:SetSprite(".", plays[id] and "button_sun" or "button_cream")
        self:Handle(card, id)
    end)
end

-- The fewer cards there are, the larger they become.
function Squad:SizeBench(count)
    local grid = self:Part("Content/Bench", "Grid")
    grid.cellWidth = math.max(133, math.min(152, SHELF / count))
    local width = count * grid.cellWidth
    local scale = math.min(1.3, SHELF / width)
    grid.transform.scale = Vector3(scale, scale, 1)
    self:Part("Content/Shelf", "Sprite").width = math.max(1280, scale * width + 4)
end

function Squad:ShowPlace(card, id)
    local role = Look.RoleRow(id)
    card:SetText("Name", role.name)
    card:SetText("About", Look.Position(role) .. " · " .. Text("HALL_LEVEL", MainPlayer.Instance:GetRoleInfo(id).level))
    card:SetShown("Dot", Club.CanRaise(id))
    Look.Portrait(card, "Portrait", role.icon)
    self:Handle(card, id)
end

function Squad:Handle(card, id)
    card:OnClick(".", function() self:OpenRole(id) end)
    card:Part(".", "UIDragDropItemEvent").OnDragDrop = function(surface)
        for place, name in ipairs(places) do
            if surface and surface.name == name then self:Put(id, place) end
        end
    end
end

-- Puts a role in a position of the squad. If the role already has another position, the two roles swap. Uses the squad
-- on the screen, because the account may not have received the previous change yet.
function Squad:Put(id, place)
    local squad, wanted, request = self.squad, {}, {}
    if squad[place] == id then return end
    for other, member in ipairs(squad) do
        wanted[other] = other == place and id or member == id and squad[place] or member
        request[other] = {role_id = wanted[other], status = other}
    end
    -- Shows the change before the platform responds. If the platform refuses it, OnShow restores the squad of the
    -- account.
    self:ShowSquad(wanted)
    self:Ask(MsgID.ChangeFightRoleID, {info = request}, MsgID.ChangeFightRoleRespID, nil, self.OnShow)
end

-- Opens a role's details. Hides this screen's content, which would otherwise show through the role's figure.
function Squad:OpenRole(id)
    self:SetShown("Content", false)
    self:Add(".", "RoleDetail"):Show(id, function()
        self:SetShown("Content", true)
        self:OnShow()
    end)
end

return Squad
