-- A role of the club: his skills and attributes, and buttons that raise his level and quality.
local Detail = Screen()

local RADIUS, FULL_SPOKE = 150, 520
local RAYS_ALPHA, SECONDS_TO_LIGHT_UP, SECONDS_TO_FADE = 0.44, 0.15, 1.65

-- The spokes of the radar chart, anticlockwise from the upper right: the key of each one's text, and the ids of the
-- attributes whose mean it shows.
local spokes = {
    {"ROLE_SHOOTING", {1, 2, 3}},
    {"ROLE_FINISHING", {25, 26}},
    {"ROLE_PASSING", {9, 10}},
    {"ROLE_DEFENCE", {11, 13, 18}},
    {"ROLE_BOARDS", {15, 16, 19}},
    {"ROLE_SPEED", {17}},
}

local function WordsForMissing(goods, count)
    local words, ways = Text("ROLE_MISSING", Look.GoodsRow(goods).name, count), Club.WaysTo(goods)
    return #ways == 0 and words or words .. "\n" .. Text("ROLE_MISSING_FROM", Listed(ways))
end

function Detail:Show(id, onClosed)
    local role = Look.RoleRow(id)
    self.id, self.means, self.firstMeans = id, {}, {}
    self:SetText("Title", role.name)
    self:SetText("Card/Position", Look.Position(role))
    self:SetText("Card/About", Text(role.intro))
    Look.Model(self, "Model", id)
    self:ShowSkills(role)
    self:ShowGrowth()

    local function leave()
        self:Close()
        onClosed()
    end
    self:OnClick("Back", leave)
    self:Listen(Club.rolesChanged, function()
        if not MainPlayer.Instance:HasRole(id) then return leave() end -- a borrowed role has left the club
        self:ShowGrowth()
    end)
    self:Listen(MainPlayer.Instance.onDataChanged, self:OnceAFrame(function()
        if MainPlayer.Instance:HasRole(id) then self:ShowGrowth() end -- the prices depend on his money and materials
    end))
    self:OnClick("Card/Level/Raise", function()
        local price = Club.PriceOfLevel(id) or {}
        local request = {role_id = id, goods_list = Club.ItemsOf(price)}
        self:Raise("Level", price, MsgID.EnhanceLevelReqID, request, MsgID.EnhanceLevelRespID)
    end)
    self:OnClick("Card/Quality/Raise", function()
        local price = Club.PriceOfQuality(id) or {}
        self:Raise("Quality", price, MsgID.ImproveQualityReqID, {role_id = id}, MsgID.ImproveQualityRespID)
    end)
    Club.OfferGuide("RoleDetail")
end

function Detail:Raise(step, price, message, request, answer)
    local goods, missing = Club.Missing(price)
    if goods then return Look.Explain(WordsForMissing(goods, missing)) end
    local function Height()
        local role = MainPlayer.Instance:GetRoleInfo(self.id)
        return role and role[step:lower()] or 0 -- 0 if a borrowed role has left
    end
    local height = Height()
    local function hasArrived() return Height() > height end
    self:Order(message, request, answer, hasArrived, function()
        AudioManager.Instance:PlaySound(AudioManager.Instance:GetClip("UI/getStar"))
        Look.Pop(self, "Card/" .. step .. "/Name")
        self:Part("Model/Figure", "ModelShowItem"):SetAnimationSeqReset(true) -- he greets again
        self:Celebrate()
    end)
end

-- Lights up the rays behind the figure, and then lets them fade. Starts from their current brightness, so that they
-- don't flicker if the player trains the role several times in succession.
function Detail:Celebrate()
    local rays = self:Part("Rays")
    rays:SetActive(true)
    TweenAlpha.Begin(rays, SECONDS_TO_LIGHT_UP, RAYS_ALPHA).onFinished = function()
        TweenAlpha.Begin(rays, SECONDS_TO_FADE, 0).onFinished = function() rays:SetActive(false) end
    end
end

-- Hides the rays. Otherwise they would go on fading when the player comes back from another screen.
function Detail:OnDisable()
    self:SetShown("Rays", false)
end

function Detail:ShowGrowth()
    local record = MainPlayer.Instance:GetRoleInfo(self.id)
    self:ShowStep("Card/Level", Text("HALL_LEVEL", record.level), Club.PriceOfLevel(self.id))
    self:ShowStep("Card/Quality", Text("ROLE_QUALITY", record.quality + 1), Club.PriceOfQuality(self.id))
    self:ShowRadar(record)
end

function Detail:ShowStep(path, name, price)
    self:SetText(path .. "/Name", name)
    self:SetShown(path .. "/Raise", price)
    self:SetShown(path .. "/Highest", not price)
    self:Fill(path .. "/Price", "Hall/Amount", price or {}, function(view, part) Look.Price(view, part.id, part.value) end)
end

function Detail:ShowSkills(role)
    local moves = {}
    for _, id in ipairs(role.training_skill_show) do
        local skill = GameSystem.Instance.SkillConfig:GetSkill(id)
        if skill then moves[#moves + 1] = skill.name end
    end
    self:SetText("Card/Skills", Text("ROLE_SKILLS", role.goodAt, #moves > 0 and Listed(moves) or "–"))
end

function Detail:ShowRadar(record)
    local values, radii, roster = {}, {}, GameSystem.Instance.RoleBaseConfigData2
    for _, attribute in ipairs(record.ext_attrs) do values[attribute.id] = attribute.value end
    for place, spoke in ipairs(spokes) do
        local sum = 0
        -- An attribute that the platform doesn't send has its value from the roster.
        for _, id in ipairs(spoke[2]) do sum = sum + (values[id] or roster:GetAttrValue(self.id, id)) end
        local mean = math.floor(sum / #spoke[2])
        radii[place] = RADIUS * math.min(mean / FULL_SPOKE, 1)
        -- Remembers the value from when the screen was opened, to show the gain since then.
        self.firstMeans[place] = self.firstMeans[place] or mean
        local gain = mean - self.firstMeans[place]
        local gained = gain > 0 and string.format(" [A65C00]+%d[-]", gain) or ""
        self:SetText("Card/Web/" .. place, string.format("%s\n[177D74]%d[-]%s", Text(spoke[1]), mean, gained))
        if self.means[place] and self.means[place] ~= mean then Look.Pop(self, "Card/Web/" .. place) end
        self.means[place] = mean
    end
    self:Part("Card/Web/Radar", "RadarItem"):drawRadar(radii)
end

return Detail
