-- The two lotteries, and the prizes of each.
local Lottery = Screen()

function Lottery:Awake()
    self:OnClick("Back", self.GoBack)
    self:Listen(MainPlayer.Instance.onDataChanged, self:OnceAFrame(function() self:OnShow() end))
    self:Listen(News.enteredGame, self.OnShow)
end

function Lottery:OnShow()
    self:Renew("Draws", "Hall/Draw", Club.draws, function(kind)
        return table.concat(Club.PrizesOfDraw(kind), " ")
    end, function(card, kind)
        card.gameObject.name = "Draw" .. kind.type
        card:SetSprite("Icon", kind.icon)
        card:SetText("Name", Text(kind.name))
        card:Fill("Prizes", "Hall/Goods", Club.PrizesOfDraw(kind), function(tile, id) Look.Goods(tile, id) end)
        card:OnClick("Go", function() self:Draw(kind) end)
    end)
    for _, kind in ipairs(Club.draws) do
        local row = Club.RowOfDraw(kind)
        Look.Price(Look.Within(self, "Draws/Draw" .. kind.type .. "/Price"), row.consume_id, row.consume_num_single)
    end
end

-- Counts how many of each prize the player has. Returns a function that compares these counts with the current ones,
-- and returns what he has won. That function is needed if the platform's response is lost.
local function PrizeOf(kind)
    local counts = {}
    for _, id in ipairs(Club.PrizesOfDraw(kind)) do counts[id] = Club.CountOf(id) end
    return function()
        local prize
        for id, count in pairs(counts) do
            -- The prizes included no clothes that he owned permanently. So if he owns this piece permanently now, he
            -- has won it, even if its count hasn't changed.
            local piece = GameSystem.Instance.FashionShopConfig.configs[id]
            local gain = piece and piece:isForver() and 1 or Club.CountOf(id) - count
            -- Energy also regenerates over time, so any other prize takes precedence.
            if gain > 0 and (not prize or id ~= GlobalConst.HP_ID) then prize = {id = id, value = gain} end
        end
        return prize
    end
end

function Lottery:Draw(kind)
    local prize, currency = PrizeOf(kind), Club.RowOfDraw(kind).consume_id
    local money, account, total = Club.CountOf(currency), MainPlayer.Instance, "total_times" .. kind.type
    -- A copy, because the account only counts a draw that the platform has carried out.
    local counted = {}
    for name, value in pairs(account.LotteryInfo or {}) do counted[name] = value end
    counted[total] = (counted[total] or 0) + 1
    -- Returns whether the platform has carried out this draw, that is, whether its count of the player's draws has
    -- grown. If that count is missing or was reset, checks whether the player has less money and a new prize. This is
    -- less certain, because both can also change for other reasons.
    --
    -- The count arrives only when the client enters the platform. So later calls also check money and prizes, and
    -- compare them with those at the entry.
    local isLater = false
    local function hasArrived()
        local count = (account.LotteryInfo or {})[total] or 0
        if count >= counted[total] then return true end
        local isUncounted = count == 0 or count < counted[total] - 1
        if (isLater or isUncounted) and Club.CountOf(currency) < money and prize() then return true end
        if not isLater then money, prize, isLater = Club.CountOf(currency), PrizeOf(kind), true end
        return false
    end
    self:Order(MsgID.BuyLotteryReqID, {type = kind.type, count = 1}, MsgID.BuyLotteryRespID, hasArrived, function(_, answer)
        if answer or isLater then account.LotteryInfo = counted end
        local won = answer and answer.prizes[1] or prize()
        if won then TopPanelManager:Open("GoodsLotteryPopup"):Show(kind.icon, won) end
    end)
end

return Lottery
