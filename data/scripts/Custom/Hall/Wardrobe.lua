-- Finds the clothes that fit a role, buys them, and puts them on. A slot is a part of the body. A piece may cover
-- several.
local Wardrobe = {}

local Operation = zarn.proto.msg.FashionOperationType
local SECONDS_THAT_CLOCKS_DIFFER = 60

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

-- Returns the slots after a piece is put on. Any other piece that covers one of its slots comes off completely.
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

-- Returns whether the shop shows a piece. Outside its time of sale, only players who own it see it.
local function IsOffered(offer)
    local now, ending = GameSystem.Instance.mTime, offer:getLimitTime()
    return offer:isMine() or (offer:getStartTime() <= now and (ending == 0 or now < ending))
end

function Wardrobe.OffersFor(roleId)
    local tables, offers = GameSystem.Instance, {}
    local gender = Look.RoleRow(roleId).gender
    for _, offer in ipairs(tables.FashionShopConfig.configsSort) do
        local owners = tables.FashionConfig:GetBelongRoles(offer._fashionID) or {}
        local fits = offer:getGender() == 0 or offer:getGender() == gender
        fits = fits and (#owners == 0 or tables.FashionConfig:IsBelongRole(offer._fashionID, roleId))
        if fits and IsOffered(offer) then table.insert(offers, offer) end
    end
    return offers
end

-- --- requests to the platform

-- Clothes that the player has paid for: maps the id of the goods to the role that will wear them. They may arrive
-- before the response or long after it. Once they are there, they are put on.
local paid = {}
-- Pending requests to put a piece on or take it off, by the piece's uuid.
local changes = {}
News.loggedOut:Listen(function() paid, changes = {}, {} end)

local function RequestFor(roleId, offer, isOn)
    local uuid = offer:getGood():GetUUID()
    changes[uuid] = {roleId = roleId, offer = offer, isOn = isOn}
    return {role_id = roleId, info = {{type = isOn and Operation.FOT_EQUIP or Operation.FOT_UNEQUIP, uuid = uuid}}}
end

local function PutOnPaid()
    for id, roleId in pairs(paid) do
        local offer = GameSystem.Instance.FashionShopConfig.configs[id]
        if offer:isMine() then
            paid[id] = nil
            Net.Send(MsgID.FashionOperationID, RequestFor(roleId, offer, true))
        end
    end
end
Net.Message(MsgID.UpdateGoodsID):Listen(PutOnPaid)

-- Returns the seconds until a piece expires, or 0 if the player doesn't have it.
local function TimeLeftOf(offer)
    local piece = offer:getGood()
    return piece and piece:getTimeLeft() or 0
end

-- Buys clothes, and puts on the new ones. Each line of `order` has an `offer` and the index of its `duration`. If the
-- player already has a piece, its duration is extended.
function Wardrobe.Buy(screen, roleId, order, onPaid)
    local wishes, newPieces, timesLeft = {}, {}, {}
    for place, line in ipairs(order) do
        local id = line.offer._fashionID
        timesLeft[place] = TimeLeftOf(line.offer)
        wishes[place] = {pos = id, type = line.duration, num = 1}
        if not line.offer:isMine() then table.insert(newPieces, id) end
    end
    local account = MainPlayer.Instance
    local request = {
        store_id = zarn.proto.msg.StoreType.ST_FASHION,
        info = wishes,
        role_id = roleId,
        -- What the player has, by which a platform can check that both agree.
        gold = account.Gold,
        diamond_free = account.DiamondFree,
        coupons = account.DiamondBuy,
    }
    -- The platform delivers all pieces or none. But one of them may also have come as a gift or from an earlier order,
    -- so all are checked.
    local function hasArrived()
        for place, line in ipairs(order) do
            if TimeLeftOf(line.offer) <= timesLeft[place] + SECONDS_THAT_CLOCKS_DIFFER then return false end
        end
        return true
    end
    screen:Order(MsgID.BuyStoreGoodsID, request, MsgID.BuyStoreGoodsRespID, hasArrived, function()
        for _, id in ipairs(newPieces) do paid[id] = roleId end
        PutOnPaid()
        onPaid()
    end)
end

-- Puts a piece on if `isOn`, or else takes it off.
function Wardrobe.Change(screen, roleId, offer, isOn)
    screen:Ask(MsgID.FashionOperationID, RequestFor(roleId, offer, isOn), MsgID.FashionOperationRespID)
end

-- Records in the account that a piece was put on or taken off. Only one role can wear it, so it comes off all others.
local function Record(change)
    local account = MainPlayer.Instance
    for _, id in ipairs(account:GetRoleIDList()) do
        local role = account:GetRoleInfo(id)
        local dress = change.isOn and id == change.roleId and Wardrobe.PutOn or Wardrobe.TakenOff
        role.fashion_slot_info = dress(role.fashion_slot_info, change.offer)
        account:SetRoleInfo(role)
    end
end

-- The platform's response has only a result for each piece, so the account is changed here.
Net.Message(MsgID.FashionOperationRespID):Listen(function(answer)
    for _, result in ipairs(answer.resp_info) do
        local change = changes[result.uuid]
        changes[result.uuid] = nil
        if Net.Succeeded(result) and change then Record(change) end
    end
    Club.rolesChanged:Raise()
end)

return Wardrobe
