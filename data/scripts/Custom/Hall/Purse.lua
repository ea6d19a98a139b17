-- The player's energy and money, in the corner of most screens. When an amount grows, the gain appears below it for a
-- moment.
local Purse = Screen()

local LOADING = 0.3 -- seconds during which another screen may still cover the purse
local amounts = {Energy = GlobalConst.HP_ID, Gold = GlobalConst.GOLD_ID, Diamonds = GlobalConst.DIAMOND_ID}

function Purse:Awake()
    self:Listen(MainPlayer.Instance.onDataChanged, self.Show)
    self:Listen(News.enteredGame, self.Show)
    self:Show()
end

function Purse:OnEnable()
    self.stopWaiting = self:After(LOADING, function()
        self.isSeen = true
        self:Show()
    end)
end

function Purse:OnDisable()
    self.isSeen = false
    self.stopWaiting()
end

function Purse:Show()
    for path, goods in pairs(amounts) do
        local count = Club.CountOf(goods)
        Look.Amount(Look.Within(self, path), goods, count)
        if self.isSeen then
            local gain = count - (Club.seenAmounts[goods] or count)
            Club.seenAmounts[goods] = count
            if gain > 0 then self:ShowGain(path, gain) end
        end
    end
end

function Purse:ShowGain(path, gain)
    local label = self:Part(path .. "/Gain", "Label")
    label.text, label.alpha = "+" .. gain, 1
    TweenAlpha.Begin(label.gameObject, 0.5, 0) -- starts after the delay that the template defines
    Look.Pop(self, path)
end

return Purse
