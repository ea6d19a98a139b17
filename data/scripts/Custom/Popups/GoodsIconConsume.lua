-- Goods in a row that native code fills.
local Icon = Screen()

function Icon:SetData(id, count)
    Look.Goods(self, id, count)
end

return Icon
