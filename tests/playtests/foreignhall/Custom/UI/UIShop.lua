-- Stores, the player's items, payments, the lottery, and gold for diamonds.
local Shop = screen("UIShop")

function Shop:Show()
    local me, game = MainPlayer.Instance, GameSystem.Instance
    local category = zarn.proto.msg.GoodsCategory
    local goods = game.GoodsConfigData
    local id = first(goods:GetGoodsDicByCategory(category.GC_CONSUME))
    run("Bag", {
        { "all goods", function(n) return n >= 0 end, function() return size(me.AllGoodsList) end },
        { "tabs", function(v) return v end, function() return me.NewGoodsTabData ~= nil and me.NewGiftTabData ~= nil and me.NewBadgeTabData ~= nil end },
        { "gifts", true, function() return num(me.NewGiftCount) == size(me.NewGiftTabData) end },
        { "an item's row", SOME, function() return goods:GetgoodsAttrConfig(id).name end },
        { "no row", NONE, function() return goods:GetgoodsAttrConfig(987654) end },
        { "made of others?", false, function() return goods:CanComposite(id) end },
        { "of what?", NONE, function() return goods:GetComposite(id) end },
        { "a recipe", ANY, function() return game.GoodsComposeNewConfigData:GetBaseConfig(id) end },
        { "what opening gives", ANY, function() return goods:GetGoodsUseConfig(id) end },
        { "an item comes", 3, function()
            local proto = make(zarn.proto.msg.GoodsProto)
            proto.uuid, proto.id, proto.category, proto.num = "g1", id, category.GC_CONSUME, 3
            local one = make(Goods)
            one:Init(proto)
            me:AddGoods(one)
            return me:GetGoods(category.GC_CONSUME, "g1"):GetNum()
        end },
        { "found in any category", SOME, function() return me:GetGoods(category.GC_TOTAL, "g1") end },
        { "counted", function(n) return num(n) >= 3 end, function() return me:GetGoodsCount(id) end },
        { "by its id", SOME, function() return me:GetConsumeByID(id) end },
        { "all the other ways", ANY, function() return { me:GetFashionByID(1), me:GetTrainingByID(1), me:GetMaterialByID(1), me:GetBadgesGoodByID(1) } end },
        { "icon frames", function(t) return type(t) == "table" end, function() return me:GetIconFrames() end },
        { "an item goes", NONE, function() me:DelGoods(category.GC_CONSUME, "g1") return me:GetGoods(category.GC_CONSUME, "g1") end },
        { "exchanged", 2, function()
            me:AddExChangeStoreRecord(1, 900, 2)
            for record in each(me:GetExchangeStoreRecord(1)) do if num(record.id) == 900 then return record.value end end
        end },
    })
    run("Shop", {
        { "goods of a store", ANY, function() return size(game.StoreGoodsConfigData:GetStoreGoodsDataList(8)) end },
        { "no goods", NONE, function() return game.StoreGoodsConfigData:GetStoreGoodsData(8, 987654) end },
        { "price of a refresh", true, function()
            local store, prices = first(game.StoreGoodsConfigData.StoreRefreshConsumeDatas)
            return game.StoreGoodsConfigData:GetConsume(store, 987654).consume == prices[#prices].consume
        end, "the last price holds on" },
        { "an offer of today", true, function() local offer = me.SaleInfo.goods_list[1] return me:getSellGoodsInfoByID(offer.id).id == offer.id end },
        { "no offer of today", NONE, function() return me:getSellGoodsInfoByID(987654) end },
        { "experience goods, bought five times", 5, function()
            local chest = first(me.VipExpGoodsBuyInfo)
            me:SetVipExpGoodsBuyTimes(chest, 5)
            return me.VipExpGoodsBuyInfo[chest]
        end },
        { "experience goods that aren't", ANY, function() me:SetVipExpGoodsBuyTimes(987654, 1) end, "an unknown item is logged" },
        { "gold for diamonds", 1, function() return game.BaseDataBuyConfigData:GetBuyGoldDataByTimes(1).times end },
        { "how often", function(n) return num(n) ~= nil end, function() return game.BaseDataBuyConfigData:GetBuyGoldMaxTimes() end },
        { "stamina can't be bought", NONE, function() return game.BaseDataBuyConfigData:GetBuyHpDataByTimes(1) end },
        { "buy", ANY, function()
            Wire.ask("UIShop", 1796, 1797, { { 1, 8 }, { 2, { { 1, 1 }, { 3, 1 } } }, { 3, num(me.Gold) }, { 4, num(me.DiamondFree) }, { 5, num(me.DiamondBuy) }, { 6, 0 } }, function(answer) Shop.result = answer[2] end)
        end },
        { "open", ANY, function() Wire.ask("UIShop", 1792, 1793, { { 1, 8 } }, function(answer) return #answer[2] == 1 end) end },
        { "confirm", ANY, function() me.BuyItemId = "1" me.BuyItemNum = 1 me.BuyItemCost = 10 me:ConfirmBuy() me:ConfirmCommonBuy("item", 1, 10) end },
        { "a pack's awards", ANY, function()
            local pack = first(game.AwardPackConfigData.awardPackConfig)
            return pack and size(game.AwardPackConfigData:GetAwardPackDatasByID(pack))
        end },
        { "a list of awards for the scripts", ANY, function()
            local pack = first(game.AwardPackConfigData.awardPackConfig)
            return pack and CommonFunction.GetListByType(3, game.AwardPackConfigData:GetAwardPackDatasByID(pack))
        end },
    })
    local vip = game.VipPrivilegeConfig
    local offer = first(vip.recharges)
    run("Recharge", {
        { "a level of experience", 1, function() return vip:GetVipLevel(vip:GetVipData(1).consume) end },
        { "sign-ins more", true, function() return vip:GetAppendSignTimes(1) == vip:GetVipData(1).append_sign end },
        { "privileges", true, function() return #vip:GetExclusive(1) == #vip:GetVipData(1).vipExclusives end },
        { "of the week", true, function() return vip:GetWeeklyAward(1).id == vip:GetVipData(1).weeklyAward end },
        { "no such level", { 0, 0 }, function() return { vip:GetAppendSignTimes(99), size(vip:GetWeeklyAward(99)) } end },
        { "a price", function(s) return type(s) == "string" end, function() return me:getPayItemPrice(offer or 1) end },
        { "prices of the store", ANY, function() me:getItemsInfo() me:consumeItems() end },
        { "first recharge", 1, function() me:SetFirstRechargeState(1) return me.VipInfo.first_recharge end },
        { "pay", ANY, function() me:Pay(offer or 1) end },
        { "pay with an answer", ANY, function() return SDKStaticManager.Pay(offer or 1, function(text) Shop.paid = text end) end },
        { "what came back", true, function() local back = me.rechargeList[1] return me:GetRechargeInfoById(back.id).award_times == back.award_times end },
        { "what didn't", NONE, function() return me:GetRechargeInfoById(987654) end },
        { "a gift's code", ANY, function() me:SendGiftExchangeCode("code", "", "") end },
    })
    local lottery = game.LotteryConfig
    run("Lottery", {
        { "a draw", true, function()
            local draw = lottery:GetLottery(1, num(me.Level))
            return draw.type == 1 and draw.level_min <= me.Level and me.Level <= draw.level_max
        end },
        { "no draw", NONE, function() return lottery:GetLottery(987654, 1) end },
        { "an effect on what has none", ANY, function()
            lottery:RegistEffectCallBack(function(n) Shop.flown = n end, self.gameObject)
            lottery:TriggerOnClick(self.gameObject)
        end, "nothing happens" },
    })
end

return Shop
