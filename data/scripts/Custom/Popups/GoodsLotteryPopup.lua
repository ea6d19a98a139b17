-- Shows a draw of the lottery, and then its prize.
local Popup = Screen()

local RARE = 3 -- the lowest quality of goods for which the draw shows a special effect

function Popup:Show(icon, prize)
    local crate = self:Part("Slot/Crate")
    self:SetSprite("Slot/Crate", icon)
    Look.Goods(Look.Within(self, "Won/Prize"), prize.id, prize.value)
    self:SetText("Won/Purpose", Look.GoodsRow(prize.id).purpose)
    if Look.GoodsRow(prize.id).quality >= RARE then crate.name = "s" end

    local function reveal()
        crate:SetActive(false)
        self:SetShown("Won", true)
    end
    GameSystem.Instance.LotteryConfig:RegistEffectCallBack(reveal, self.gameObject)
    self:Listen(EventListener.Get(self.gameObject).onClick, function()
        -- The slot also contains the ball, which would otherwise fly on and burst on the prize.
        if crate.activeSelf then self:SetShown("Slot", false) end
        reveal()
    end)
    self:OnClick("Won/OK", self.Close)
end

return Popup
