-- The clothing shop: offers, prices, and clothes that players can make.
local Fashion = screen("UIFashion")

function Fashion:Show()
    local shop, maker = GameSystem.Instance.FashionShopConfig, GameSystem.Instance.FashionMakerConfig
    local id, offer = first(shop.configs)
    if not expect("Fashion: an offer", SOME, function() return offer end) or offer == nil then return end
    run("Fashion", {
        { "by its id", true, function() return num(shop:GetConfig(id)._fashionID) == num(id) end },
        { "no offer", NONE, function() return shop:GetConfig(987654) end },
        { "no offer to make", NONE, function() return shop:GetMakeConfig(987654) end },
        { "sorted", true, function()
            local last
            for one in each(shop.configsSort) do
                if last and num(one._sortValue) > last then return false end
                last = num(one._sortValue)
            end
            return true
        end, "larger sort values first" },
        { "those on sale", function(n) return n >= 0 end, function() return size(shop:GetFashionSortBySomatotype(shop.configsSort, 1)) end },
        { "offers that are bought", 0, function()
            local mine = 0
            for one in each(shop.configsSort) do if one:isMine() and one:getGood() == nil then mine = mine + 1 end end
            return mine
        end, "whoever holds an item has it" },
        { "price", function(n) return num(n) ~= nil end, function() return (offer:getActuallyCost(0)) end },
        { "cost type", function(n) return num(n) ~= nil end, function() local _, kind = offer:getActuallyCost(0) return kind end, "it also hands back the cost type" },
        { "days", function(n) return n >= 0 end, function() return size(offer:getActualDayDur()) end },
        { "minutes", function(n) return n >= 0 end, function() return size(offer:getActualTimeDur()) end },
        { "whose, what, how", ANY, function() return { num(offer:getGender()), num(offer:getSomatotype()), size(offer:getFashionType()) } end },
        { "the same without the offer", true, function() return num(FashionShopConfigItem.getGender(id)) == num(offer:getGender()) end, "also static, by the item's id" },
        { "name and picture", SOME, function() return offer:getName() and offer:getSpriteName() and offer:getAtlas() end },
        { "worn, valid, for ever, used", function(v) return v end, function()
            for _, f in ipairs { "isMine", "isDressOn", "isInDate", "isForver", "isUsed" } do
                if type(offer[f](offer)) ~= "boolean" then return false end
            end
            return true
        end },
        { "times", ANY, function() return { offer:getLimitTime(), offer:getStartTime(), offer:getStartDiscount(), offer:getEndDiscount() } end },
        { "time left", ANY, function() return offer:isMine() and offer:getTimeLeftStr() end },
        { "made heads", function(n) return n >= 0 end, function() return size(shop:GetMakeFashionListByCategory(1)) end },
        { "no category", 0, function() return size(shop:GetMakeFashionListByCategory(7)) end },
        { "seen", false, function() shop:SetReadTagByCategory(1) return shop:HasMakeFashionRedot(false, 1) end, "all of the category are marked" },
        { "what it takes to make", function(t) return type(t) == "table" end, function() return maker:GetStuffByID(id) end },
        { "what it costs", function(t) return type(t) == "table" end, function() return maker:GetMakeCostByID(id) end },
        { "to take apart", function(t) return type(t) == "table" end, function() return maker:GetDecomposeCostByID(id) end },
        { "its reward", function(n) return num(n) ~= nil end, function() return maker:GetDecomposeAwardByID(id) end },
        { "clothes of the match", ANY, function()
            local clothes = GameSystem.Instance.FashionConfig
            return { clothes:GetConfig(id) ~= nil, clothes:IsBelongRole(id, 1), size(clothes:GetBelongRoles(id)), clothes:GetDisplayAnimationPose(id, 1), clothes:GetGoalAnimationPose(id, 1), clothes:GetGoalAnimationAudioName(id, 1) }
        end },
        { "a shape", ANY, function() return GameSystem.Instance.FashionConfig:GetShap(1) end },
        { "an attribute by chance", ANY, function() return GameSystem.Instance.FashionConfig:GetRandomFashionAttr() end },
    })
end

return Fashion
