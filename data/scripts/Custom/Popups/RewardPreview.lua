-- Shows the goods that the player can win in the career's next section. Guides open this popup.
local Preview = Screen()

function Preview:Awake()
    local _, section = Club.NextSection()
    self:SetText("Window/About", Text("HALL_CAREER_NEXT", Text(section.name)))
    self:Fill("Window/Goods", "Hall/Goods", Club.PrizesOf(section), function(tile, id) Look.Goods(tile, id) end)
    self:OnClick("Window/OK", self.Close)
end

return Preview
