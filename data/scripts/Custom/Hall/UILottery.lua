-- Two lotteries, with what each may bring.
local Lottery = Screen()

function Lottery:Awake()
    self:OnClick("Back", self.GoBack)
    self:Listen(MainPlayer.Instance.onDataChanged, self.OnShow)
    self:Listen(News.enteredGame, self.OnShow)
end

function Lottery:OnShow()
    self:Fill("Draws", "Hall/Draw", Club.draws, function(card, kind)
        local row = Club.RowOfDraw(kind)
        card.gameObject.name = "Draw" .. kind.type
        card:SetSprite("Icon", kind.icon)
        card:SetText("Name", Text(kind.name))
        card:Fill("Prizes", "Hall/Goods", Club.PrizesOfDraw(kind), function(tile, id) Look.Goods(tile, id) end)
        Look.Price(Look.Within(card, "Price"), row.consume_id, row.consume_num_single)
        card:OnClick("Go", function() self:Draw(kind) end)
    end)
end

function Lottery:Draw(kind)
    self:Order(MsgID.BuyLotteryReqID, {type = kind.type, count = 1}, MsgID.BuyLotteryRespID, function(_, answer, gains)
        local prize = (answer and answer.prizes or gains)[1]
        if prize then TopPanelManager:Open("GoodsLotteryPopup"):Show(kind.icon, prize) end
    end)
end

return Lottery
