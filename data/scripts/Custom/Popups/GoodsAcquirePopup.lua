-- Shows goods that the player has just received. After a drill, native code sets `jumpToPractise`, and the popup then
-- leads to the practice court.
local Popup = Screen()

function Popup:Awake()
    self.goods = {}
    self:OnClick("Window/OK", self.Leave)
end

function Popup:SetGoodsData(id, count)
    self.goods[id] = true
    Look.Goods(self:Add("Window/Goods", "Hall/Goods"), id, count)
    self:Part("Window/Goods", "Grid"):LayOut()
end

function Popup:HasGoods(id)
    return self.goods[id] == true
end

function Popup:Leave()
    self:Close()
    if self.jumpToPractise then jumpToUI(LeagueType.LT_PRACTISE) end
end

return Popup
