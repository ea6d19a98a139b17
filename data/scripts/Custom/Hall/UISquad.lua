-- The squad of three roles, and below it all roles of the club. Dragging a card changes the squad. A tap opens a role.
local Squad = Screen()

local SHELF = 1596
local places = {"1Player", "2AI", "3AI"}

function Squad:Awake()
    self:OnClick("Back", self.GoBack)
    self:Listen(Club.rolesChanged, self.OnShow)
end

function Squad:OnShow()
    self:ShowSquad(Club.Places())
end

-- Shows a squad: a map from its positions to role ids. Empty positions are missing in the map.
function Squad:ShowSquad(squad)
    self.squad = squad
    for place, name in ipairs(places) do self:ShowPlace(Look.Within(self, "Content/Places/" .. name), squad[place]) end
    -- The squad's roles come first, in the order of the squad.
    local roles, plays = SortedValues(squad), {}
    for _, id in ipairs(roles) do plays[id] = true end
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

-- Shows a position of the squad. Without a role, it is empty, and a role can be dropped there.
function Squad:ShowPlace(card, id)
    for _, part in ipairs{"Portrait", "Name", "About"} do card:SetShown(part, id) end
    card:SetShown("Plus", not id)
    card:SetShown("Dot", id and Club.CanRaise(id))
    card:Part(".", "UIDragDropItemEvent").enabled = id ~= nil
    if not id then return card:OnClick(".", function() end) end
    local role = Look.RoleRow(id)
    card:SetText("Name", role.name)
    card:SetText("About", Look.Position(role) .. " · " .. Text("HALL_LEVEL", MainPlayer.Instance:GetRoleInfo(id).level))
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

-- Puts a role in a position of the squad. If the role already has another position, that one gets the role that
-- was here, or becomes empty. Uses the squad on the screen, because the account may not have received the previous change
-- yet.
function Squad:Put(id, place)
    local squad, wanted, request = self.squad, {}, {}
    if squad[place] == id then return end
    for other in ipairs(places) do
        wanted[other] = squad[other]
        if squad[other] == id then wanted[other] = squad[place] end
        if other == place then wanted[other] = id end
        if wanted[other] or squad[other] then table.insert(request, {role_id = wanted[other] or 0, status = other}) end
    end
    if not wanted[FightStatus.FS_MAIN] then return end -- a squad needs a captain
    -- Shows the change before the platform responds. If the platform refuses it, OnShow restores the squad of the
    -- account.
    self:ShowSquad(wanted)
    self:Ask(MsgID.ChangeFightRoleID, {info = request}, MsgID.ChangeFightRoleRespID, function(_, answer)
        Club.UpdateSquad(#answer.info > 0 and answer.info or request)
    end, self.OnShow)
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
