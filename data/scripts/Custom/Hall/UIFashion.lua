-- The clothing shop and the wardrobe in one. A tap tries a piece on. The button buys it, puts it on or takes it off.
local Wardrobe = require "Custom/Hall/Wardrobe"
local Fashion = Screen()

local ADVERTS = 1 -- the category of the adverts in this shop

-- Returns what an advert's award pack contains: a row of the goods table, and the amount.
local function PrizeOf(pack)
    local award = GameSystem.Instance.AwardPackConfigData:GetAwardPackByID(pack).awards[1]
    return GameSystem.Instance.GoodsConfigData:GetgoodsAttrConfig(award.award_id), award.award_value
end

function Fashion:Awake()
    self.list = self:Part("Offers", "ScrollViewAsyncLoadItem")
    self.list.OnFillItemData = function(row, cell)
        self.cells[row + 1] = self:View(cell)
        self:ShowOffer(row + 1)
    end
    self:OnClick("Back", self.GoBack)
    self:OnClick("Previous", function() self:ShowRole(self.page - 1) end)
    self:OnClick("Next", function() self:ShowRole(self.page + 1) end)
    self:OnClick("Recharge", function() self:OpenPopup("RechargePopup") end)
    self:OnClick("Advert", self.WatchAdvert)
    self:Listen(Club.rolesChanged, self.EndTrying)
    self:Listen(MainPlayer.Instance.onDataChanged, self:OnceAFrame(function() self:Dress(self.slots) end))
    self:Listen(MainPlayer.Instance.onMidNightCome, self.ShowButtons) -- the player can watch the adverts again
end

function Fashion:OnShow()
    self.roles = MainPlayer.Instance:GetRoleIDList()
    local first = 1
    for page, id in ipairs(self.roles) do
        if id == MainPlayer.Instance.CaptainID then first = page end
    end
    self:ShowRole(first)
end

-- Native code calls this before it removes a borrowed role.
Fashion.OnClose = Fashion.GoBack

function Fashion:ShowRole(page)
    self.page = (page - 1) % #self.roles + 1
    self.role = self.roles[self.page]
    self.offers, self.cells, self.chosen = Wardrobe.OffersFor(self.role), {}, nil
    self:SetText("Role", (Look.Person(self.role)))
    self:Part("Pages", "UIDragPageNum"):SetPage(self.page - 1, #self.roles)
    self.list:Refresh(#self.offers)
    self:EndTrying()
end

function Fashion:Worn()
    local role = MainPlayer.Instance:GetRoleInfo(self.role)
    return role and role.fashion_slot_info or {} -- a borrowed role may have just left
end

-- --- trying on

function Fashion:EndTrying()
    self:Dress(self:Worn())
end

function Fashion:Try(offer)
    local id = offer._fashionID
    if self.chosen == offer and not Wardrobe.Has(self:Worn(), id) then
        self.slots = Wardrobe.TakenOff(self.slots, offer)
        self.chosen = self:Wishes()[1]
        return self:Dress(self.slots)
    end
    self.chosen = offer
    self:Dress(Wardrobe.PutOn(self.slots, offer))
end

-- Shows the figure in the clothes of `slots`, without changing the account.
function Fashion:Dress(slots)
    self.slots = slots
    Look.Model(self, "Model", self.role, slots)
    for place in pairs(self.cells) do self:ShowOffer(place) end
    self:ShowButtons()
end

-- Returns the clothes that the player is trying on and doesn't own.
function Fashion:Wishes()
    local wishes = {}
    for _, offer in ipairs(self.offers) do
        if Wardrobe.Has(self.slots, offer._fashionID) and not offer:isMine() then table.insert(wishes, offer) end
    end
    return wishes
end

-- --- showing clothes and buttons

function Fashion:ShowOffer(place)
    local cell, offer = self.cells[place], self.offers[place]
    local id, isMine = offer._fashionID, offer:isMine()
    cell.gameObject.name = "Offer" .. id
    cell:SetSprite(".", Wardrobe.Has(self.slots, id) and "button_sun" or "button_cream")
    cell:SetSprite("Icon", offer:getSpriteName())
    cell:SetText("Name", offer:getName())
    local left = isMine and offer:getTimeLeftStr() or ""
    cell:SetText("Owned", left)
    if cell.left and cell.left ~= left then Look.Pop(cell, "Owned") end -- just bought or extended
    cell.left = left
    cell:SetShown("Worn", Wardrobe.Has(self:Worn(), id))
    cell:SetShown("Price", not isMine)
    cell:SetShown("Term", not isMine)
    if not isMine then
        local price, currency = offer:getActuallyCost(0)
        Look.Price(Look.Within(cell, "Price"), currency, price)
        local days = offer:getActualDayDur()[1]
        cell:SetText("Term", days > 0 and Text("UI_FASHION_BUY_DAY", days) or Text("UI_FASHION_FORVER_DURING"))
    end
    cell:OnClick(".", function() self:Try(offer) end)
end

function Fashion:SetButton(path, words, action)
    self:SetShown(path, words)
    if not words then return end
    self:SetText(path .. "/Text", words)
    self:OnClick(path, action)
end

function Fashion:ShowButtons()
    local offer, wishes = self.chosen, self:Wishes()
    local advert = GameSystem.Instance.AdConfigData:GetAdDataByCategoryAndSub_category(ADVERTS, MainPlayer.Instance:GetNextAd(ADVERTS))
    self:SetShown("Advert", advert)
    if advert then self:SetSprite("Advert/Icon", PrizeOf(advert.awardpack).icon) end
    self:SetShown("Hint", not offer and #wishes < 2)

    if offer and offer:isMine() then
        local isWorn = Wardrobe.Has(self:Worn(), offer._fashionID)
        self:SetButton("Act", Text(isWorn and "FASHION_TAKE_OFF" or "FASHION_WEAR"), function()
            Wardrobe.Change(self, self.role, offer, not isWorn)
        end)
    else
        self:SetButton("Act", offer and Text("FASHION_BUY"), self.AskDuration)
    end

    if #wishes > 1 then
        self:SetButton("More", Text("FASHION_BUY_ALL", #wishes), self.OpenBasket)
    else
        self:SetButton("More", offer and offer:isMine() and not offer:isForver() and Text("FASHION_RENEW"), self.AskDuration)
    end
end

-- --- buying

-- Returns the player's claim to a piece, which determines its price. 2: he owns it; 1: it has expired; 0: he has never
-- had it, or the platform has removed it.
local function Claim(offer)
    return (offer:isMine() and 1 or 0) + (offer:isInDate() and 1 or 0)
end

-- Colours the prices, as the list of clothes does.
local function MarkPrices(popup, offer)
    for place, row in ipairs(popup:Part("gridSelectTimes").children) do
        local price, currency = offer:getActuallyCost(place - 1)
        popup:View(row):Part("Property/Num", "Label").colour = Look.PriceColour(currency, price)
    end
end

function Fashion:AskDuration()
    local popup, offer = self:OpenPopup("FashionBuy"), self.chosen
    local form, claim = popup:Part(".", "FashionBuy"), Claim(offer)
    self.popup, form.ConfigItem = popup, offer
    MarkPrices(popup, offer)
    popup:Listen(MainPlayer.Instance.onDataChanged, function() MarkPrices(popup, offer) end)
    local function showsOldPrices()
        if Claim(offer) >= claim then return false end
        popup:Close()
        self:AskDuration()
        return true
    end
    popup:Every(0.5, showsOldPrices)
    form._onBuySelectOne = function()
        if not showsOldPrices() then self:Buy{{offer = offer, duration = form._select}} end
    end
end

function Fashion:OpenBasket()
    self.popup = self:OpenPopup("FashionBasket")
    self.popup:Show(self:Wishes(), function(order) self:Buy(order) end)
end

-- Buys an order, then closes the popup. If the platform refuses, the popup stays open for another choice.
function Fashion:Buy(order)
    Wardrobe.Buy(self, self.role, order, function()
        if IsAlive(self.popup.gameObject) then self.popup:Close() end
    end)
end

function Fashion:WatchAdvert()
    require("Custom/Common/Services").WatchAdvert(ADVERTS, function(pack)
        local goods, count = PrizeOf(pack)
        Look.Tip(Text("FASHION_ADVERT_PAID", goods.name, count))
        if IsAlive(self.gameObject) then self:Dress(self.slots) end
    end)
end

return Fashion
