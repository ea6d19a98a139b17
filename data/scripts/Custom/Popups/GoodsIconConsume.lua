-- An item in a row of goods, which native code fills.
local Icon = Screen()

function Icon:SetData(id, count)
    Look.Goods(self, id, count)
end

return Icon
