-- Offers the diamonds that the phone's store sells. Their prices arrive some time after they are requested.
local Recharge = Screen()

function Recharge:Awake()
    self:OnClick("Window/Close", self.Close)
    self.unpriced = {} -- the views that don't show a price yet, by the offer's id
    self:Fill("Window/Offers", "Hall/RechargeOffer", SortedValues(GameSystem.Instance.VipPrivilegeConfig.recharges), function(view, offer, place)
        self.unpriced[offer.id] = view
        view.gameObject.name = "Offer" .. offer.id
        for _ = 1, place do view:Add("Pile", "Hall/Diamond") end
        view:Part("Pile", "Grid"):LayOut()
        view:SetText("Count", "×" .. offer.diamond + offer.ext_diamond)
        view:SetText("Name", Text(offer.name))
        view:OnClick("Pay", function() MainPlayer.Instance:Pay(offer.id) end)
    end)
    self.diamonds = Club.CountOf(GlobalConst.DIAMOND_ID)
    self:Listen(MainPlayer.Instance.onDataChanged, self.ShowDiamonds)
    self:Listen(News.enteredGame, self.ShowDiamonds)
    -- The number of diamonds that were paid for, but haven't arrived yet. The wait spinner is shown until they arrive,
    -- so that the player doesn't pay again.
    self.owed = 0
    self:Listen(MsgID.CheckRechargeInfoRspID, function(_, answer)
        self.owed = self.owed + (answer.rechargeChange or 0)
        if self.owed > 0 then CommonFunction.ShowWaitUI() end
    end)
    MainPlayer.Instance:getItemsInfo()
    self:ShowPrices()
    self:Every(0.5, self.ShowPrices)
end

-- Shows the prices that have arrived since the last call. If all offers are free, a line above them says so.
function Recharge:ShowPrices()
    for id, view in pairs(self.unpriced) do
        local price = MainPlayer.Instance:getPayItemPrice(id) or ""
        view:SetText("Pay/Text", price ~= "" and Text(price) or Text("FASHION_BUY"))
        if price ~= "" then
            self.unpriced[id] = nil
            self.isFree = self.isFree ~= false and price == "Free"
        end
    end
    self:SetShown("Window/Free", self.isFree and not next(self.unpriced))
end

-- Opens a second popup that shows new diamonds. They may arrive long after the payment, and the purse, where the player
-- would see them, is covered.
function Recharge:ShowDiamonds()
    local gain = Club.CountOf(GlobalConst.DIAMOND_ID) - self.diamonds
    self.diamonds = self.diamonds + gain
    if gain <= 0 then return end
    if self.owed > 0 then CommonFunction.StopWaitUI() end -- otherwise the spinner belongs to another payment
    self.owed = self.owed - gain
    local popup = self:OpenPopup("GoodsAcquirePopup")
    popup:SetText("Window/Title", Text("LOTTERY_WON"))
    popup:SetGoodsData(GlobalConst.DIAMOND_ID, gain)
end

return Recharge
