-- Lists the clothes that the player is trying on, so that he can buy them together.
local Basket = Screen()

-- Fills the list with `offers`. When the player taps the button to buy, calls onBuy(order) with the pieces that he has
-- selected, in the form that Wardrobe.Buy expects.
function Basket:Show(offers, onBuy)
    local window = self:Part("Window", "Sprite")
    window.height = window.height + #offers * self:Part("Window/Rows", "Grid").cellHeight
    self.rows = {}
    self:Fill("Window/Rows", "Fashion_OBB_item", offers, function(view, offer, place)
        local row = view:Part(".", "Fashion_OBB_item")
        self.rows[place] = row
        row.ConfigItem = offer
        row._onItemChangeDelegate = function() self:ShowTotal() end
        row._onDropDownDelegate = function() self:CloseOtherLists(row) end
        row:updateDropDown()
    end)
    self:OnClick("Window/Close", self.Close)
    self:OnClick("Window/Foot/Buy", function() onBuy(self:Lines()) end)
    self:ShowTotal()
end

function Basket:CloseOtherLists(open)
    for _, row in ipairs(self.rows) do
        if row ~= open then row:closeDropDown() end
    end
end

function Basket:Lines()
    local order = {}
    for _, row in ipairs(self.rows) do
        if row._isSelect then table.insert(order, {offer = row.ConfigItem, duration = row._selectIndex}) end
    end
    return order
end

function Basket:ShowTotal()
    local sums = {}
    for _, line in ipairs(self:Lines()) do
        local price, currency = line.offer:getActuallyCost(line.duration)
        sums[currency] = {id = currency, value = price + (sums[currency] and sums[currency].value or 0)}
    end
    self:Fill("Window/Foot/Total", "Hall/Amount", SortedValues(sums), function(view, sum) Look.Price(view, sum.id, sum.value) end)
    self:SetShown("Window/Foot/Buy", next(sums))
end

return Basket
