-- The player's energy and money, in the corner of every screen.
local Purse = Screen()

function Purse:Awake()
    self:Listen(MainPlayer.Instance.onDataChanged, self.Show)
    self:Listen(News.enteredGame, self.Show)
    self:Show()
end

function Purse:Show()
    for path, goods in pairs{Energy = GlobalConst.HP_ID, Gold = GlobalConst.GOLD_ID, Diamonds = GlobalConst.DIAMOND_ID} do
        Look.Amount(Look.Within(self, path), goods, Club.CountOf(goods))
    end
end

return Purse
