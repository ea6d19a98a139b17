-- What the phone's store sells. Its prices come a moment after they are asked for.
local Recharge = Screen()

function Recharge:Awake()
    self:OnClick("Window/Close", self.Close)
    self.offers = {}
    self:Fill("Window/Offers", "Hall/RechargeOffer", SortedValues(GameSystem.Instance.VipPrivilegeConfig.recharges), function(view, offer, place)
        self.offers[offer.id] = view
        view.gameObject.name = "Offer" .. offer.id
        for _ = 1, place do view:Add("Pile", "Hall/Diamond") end
        view:Part("Pile", "Grid"):LayOut()
        view:SetText("Count", "×" .. offer.diamond + offer.ext_diamond)
        view:SetText("Name", Text(offer.name))
        view:OnClick("Pay", function() MainPlayer.Instance:Pay(offer.id) end)
    end)
    MainPlayer.Instance:getItemsInfo()
    self:ShowPrices()
    self:Every(0.5, self.ShowPrices)
end

function Recharge:ShowPrices()
    for id, view in pairs(self.offers) do
        local price = MainPlayer.Instance:getPayItemPrice(id) or ""
        view:SetText("Pay/Text", price ~= "" and Text(price) or Text("FASHION_BUY"))
    end
end

return Recharge
