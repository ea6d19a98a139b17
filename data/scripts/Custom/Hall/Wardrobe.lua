-- Clothes: which fit a role, buying them, and putting them on. A slot is a part of the body; a piece may cover several.
local Wardrobe = {}

local Operation = zarn.proto.msg.FashionOperationType

local function Without(slots, isGone)
    local left = {}
    for _, slot in ipairs(slots) do left[#left + 1] = not isGone[slot.goods_id] and slot or nil end
    return left
end

function Wardrobe.Has(slots, id)
    for _, slot in ipairs(slots) do
        if slot.goods_id == id then return true end
    end
    return false
end

function Wardrobe.TakenOff(slots, offer)
    return Without(slots, {[offer._fashionID] = true})
end

-- Whatever covers one of the piece's parts comes off whole.
function Wardrobe.PutOn(slots, offer)
    local parts, isGone = offer:getFashionType(), {}
    for _, slot in ipairs(slots) do
        for _, part in ipairs(parts) do isGone[slot.goods_id] = isGone[slot.goods_id] or slot.id == part end
    end
    local dressed, piece = Without(slots, isGone), offer:getGood()
    for _, part in ipairs(parts) do
        table.insert(dressed, {id = part, goods_id = offer._fashionID, fashion_uuid = piece and piece:GetUUID() or ""})
    end
    return dressed
end

function Wardrobe.OffersFor(roleId)
    local tables, offers = GameSystem.Instance, {}
    local gender = Look.RoleRow(roleId).gender
    for _, offer in ipairs(tables.FashionShopConfig.configsSort) do
        local owners = tables.FashionConfig:GetBelongRoles(offer._fashionID) or {}
        local fits = offer:getGender() == 0 or offer:getGender() == gender
        if fits and (#owners == 0 or tables.FashionConfig:IsBelongRole(offer._fashionID, roleId)) then table.insert(offers, offer) end
    end
    return offers
end

-- --- asking the platform, for a screen

-- Each line of the order has an `offer` and the place of its `duration`. When onBought gets the offers, the account has
-- them and has paid: the platform tells of that before it answers.
function Wardrobe.Buy(screen, roleId, order, onBought)
    local wishes, offers = {}, {}
    for place, line in ipairs(order) do
        wishes[place], offers[place] = {pos = line.offer._fashionID, type = line.duration, num = 1}, line.offer
    end
    local request = {store_id = zarn.proto.msg.StoreType.ST_FASHION, info = wishes, role_id = roleId}
    screen:Ask(MsgID.BuyStoreGoodsID, request, MsgID.BuyStoreGoodsRespID, function() onBought(offers) end)
end

-- A piece is on one role at most.
local function Record(roleId, offer, isOn)
    local account = MainPlayer.Instance
    for _, id in ipairs(account:GetRoleIDList()) do
        local role = account:GetRoleInfo(id)
        local change = isOn and id == roleId and Wardrobe.PutOn or Wardrobe.TakenOff
        role.fashion_slot_info = change(role.fashion_slot_info, offer)
        account:SetRoleInfo(role)
    end
end

-- Puts pieces on, or takes them off. The platform only says yes or no to each, so the account is changed here.
function Wardrobe.Change(screen, roleId, offers, isOn, onDone)
    local operations = {}
    for place, offer in ipairs(offers) do
        operations[place] = {type = isOn and Operation.FOT_EQUIP or Operation.FOT_UNEQUIP, uuid = offer:getGood():GetUUID()}
    end
    screen:Ask(MsgID.FashionOperationID, {role_id = roleId, info = operations}, MsgID.FashionOperationRespID, function(_, answer)
        for place, result in ipairs(answer.resp_info) do
            if Net.Succeeded(result) then Record(roleId, offers[place], isOn) end
        end
        onDone()
    end)
end

return Wardrobe
