-- Two lotteries, with what each may bring.
local Lottery = Screen()

local kinds = {{type = 1, name = "GOODS_CRATE", icon = "crate"}, {type = 2, name = "GOODS_CHEST", icon = "chest"}}

-- Clothes that he has for good are no prize any more.
local function PrizesOf(pack)
    local clothes, prizes = GameSystem.Instance.FashionShopConfig.configs, {}
    for _, award in ipairs(GameSystem.Instance.AwardPackConfigData:GetAwardPackByID(pack).awards) do
        local piece = clothes[award.award_id]
        if not (piece and piece:isForver()) then table.insert(prizes, award) end
    end
    return prizes
end

function Lottery:Awake()
    self:OnClick("Back", self.GoBack)
    self:Listen(MainPlayer.Instance.onDataChanged, self.OnShow)
end

function Lottery:OnShow()
    local tables = GameSystem.Instance
    self:Fill("Draws", "Hall/Draw", kinds, function(card, kind)
        local row = tables.LotteryConfig:GetLottery(kind.type, MainPlayer.Instance.Level)
        card.gameObject.name = "Draw" .. kind.type
        card:SetSprite("Icon", kind.icon)
        card:SetText("Name", Text(kind.name))
        card:Fill("Prizes", "Hall/Goods", PrizesOf(row.normal_award_pack), function(tile, award) Look.Goods(tile, award.award_id) end)
        Look.Price(Look.Within(card, "Price"), row.consume_id, row.consume_num_single)
        card:OnClick("Go", function() self:Draw(kind) end)
    end)
end

function Lottery:Draw(kind)
    self:Ask(MsgID.BuyLotteryReqID, {type = kind.type, count = 1}, MsgID.BuyLotteryRespID, function(_, answer)
        TopPanelManager:Open("GoodsLotteryPopup"):Show(kind.icon, answer.prizes[1])
    end)
end

return Lottery
