-- Shows people, goods, prices and stars, in the same way on all screens of the hall. The parameter `view` is a screen,
-- or a row of a list.
local Look = {ink = "#12384A", teal = "#2BAA9E", coral = "#F2644B", sun = "#FFB52E", cream = "#FFF4E0"}

local FIRST_COMPUTER_ID = 10000
local GoodsCategory = zarn.proto.msg.GoodsCategory

function Look.Within(view, path)
    return view:View(view:Part(path))
end

-- --- people

-- Placeholders for roles and goods that this version of the game doesn't know. Servers and other players may use a
-- newer one.
local unknownRole = {name = "?", intro = "ROLE_UNKNOWN", position = PositionType.PT_NONE, training_skill_show = {}, goodAt = "?", gender = 0}
local unknownGoods = {name = "?", purpose = "", category = 0, quality = 0, stack_num = 0}

function Look.RoleRow(id)
    return GameSystem.Instance.RoleBaseConfigData2:GetConfigData(id) or unknownRole
end

-- Returns the name and the icon of a role or a computer player. An unknown one has no icon.
function Look.Person(id)
    if id >= FIRST_COMPUTER_ID then
        local npc = GameSystem.Instance.NPCConfigData:GetConfigData(id)
        return npc and Text(npc.name) or unknownRole.name, npc and npc.icon
    end
    local role = Look.RoleRow(id)
    return role.name, role.icon
end

-- Returns a person's name as it may be shown: forbidden words are masked. Requests need the name itself.
function Look.Name(name)
    return CommonFunction.FilterDirtyWordFilter(name, false)
end

function Look.Position(role)
    return Text("POSITION_" .. NameOf(PositionType, role.position))
end

-- Shows the icon "ATLAS/SPRITE" or, without one, a neutral face.
local function ShowFace(sprite, icon)
    local atlas, name = (icon or ""):match("(.*)/(.*)")
    sprite.atlas, sprite.spriteName = atlas and "Atlas/icon/" .. atlas or "Atlas/ui", name or "icon_person"
end

-- Shows a face in a Kit/Portrait.
function Look.Portrait(view, path, icon)
    ShowFace(view:Part(path .. "/Face", "Sprite"), icon)
end

-- Fills a copy of the template Hall/RoleCard with a role.
function Look.Role(card, id)
    local role = Look.RoleRow(id)
    card.gameObject.name = "Role" .. id
    card:SetText("Name", role.name)
    card:SetText("Position", (NameOf(PositionType, role.position):gsub("PT_", ""):gsub("NONE", "?")))
    Look.Portrait(card, "Portrait", role.icon)
end

-- Fills a part with role cards, of which the player selects one. Returns a function that selects a role by its id.
function Look.RoleChoice(screen, path, ids, onChosen)
    local cards = {}
    local function choose(chosen)
        for id, card in pairs(cards) do card:SetSprite(".", id == chosen and "button_sun" or "button_cream") end
        onChosen(screen, chosen)
    end
    screen:Fill(path, "Hall/RoleCard", ids, function(card, id)
        cards[id] = card
        Look.Role(card, id)
        card:OnClick(".", function() choose(id) end)
    end)
    return choose
end

-- Fills a copy of the template Hall/Seat with a member of a room.
function Look.Seat(seat, member)
    local name, icon = Look.Person(member.role_id)
    local isPerson = member.npc_flag ~= 1
    seat:SetShown("Plus", false)
    seat:SetText("Name", isPerson and Look.Name(member.user_info.name) or name)
    seat:SetText("About", isPerson and name or Text("ROOM_COMPUTER"))
    Look.Portrait(seat, "Portrait", icon)
end

-- Shows a role in the view's Hall/Model: in the clothes of `slots` or, by default, in those that he wears.
function Look.Model(view, path, id, slots)
    local model = view:Part(path .. "/Figure", "ModelShowItem")
    model.AutoDressUp, model.fashion_slot_info = slots == nil, slots
    model.ModelID = id
end

-- --- goods

function Look.GoodsRow(id)
    return GameSystem.Instance.GoodsConfigData:GetgoodsAttrConfig(id) or unknownGoods
end

function Look.IsRole(goods)
    return Look.GoodsRow(goods).category == GoodsCategory.GC_ROLE
end

local function ShowIcon(view, row)
    if row == unknownGoods then return ShowFace(view:Part("Icon", "Sprite")) end
    view:SetSprite("Icon", row.icon)
end

-- Returns the name of goods, and what they are for.
function Look.Purpose(id)
    local row = Look.GoodsRow(id)
    return row.name .. " · " .. row.purpose
end

-- Fills a copy of the template Hall/Goods. A tap on it explains the goods. `count` may be nil.
function Look.Goods(tile, id, count)
    if Look.IsRole(id) then
        local name, icon = Look.Person(id)
        ShowFace(tile:Part("Icon", "Sprite"), icon)
        tile:SetText("Name", name)
    else
        ShowIcon(tile, Look.GoodsRow(id))
        tile:SetText("Name", Look.GoodsRow(id).name)
    end
    tile:SetShown("Count", count and count > 1)
    tile:SetText("Count", "×" .. (count or 1))
    tile:OnClick(".", function() Look.Explain(Look.GoodsRow(id).name .. "\n" .. Look.GoodsRow(id).purpose) end)
end

-- Shows awards as servers send them: a list of {id, value}.
function Look.Awards(view, path, awards)
    view:Fill(path, "Hall/Goods", awards, function(tile, award) Look.Goods(tile, award.id, award.value) end)
end

-- Fills a copy of the template Hall/Amount with the icon of the goods and this text.
function Look.Amount(view, id, text)
    ShowIcon(view, Look.GoodsRow(id))
    view:SetText("Count", tostring(text))
end

-- Returns the colour of a price on a dark background: coral if the player can't pay it.
function Look.PriceColour(id, count)
    return Club.CountOf(id) < count and Look.coral or Look.cream
end

-- Fills a copy of the template Hall/Amount with a price. For goods that aren't in the purse, also shows how many the
-- player has.
function Look.Price(view, id, count)
    Look.Amount(view, id, Look.GoodsRow(id).stack_num > 0 and Club.CountOf(id) .. " / " .. count or count)
    view:Part("Count", "Label").colour = Look.PriceColour(id, count)
end

-- --- stars, tabs and short messages

-- Shows how many of three stars the player has won. The others are hollow, so that they differ not only in colour.
function Look.Stars(view, path, won)
    for star = 1, 3 do view:SetSprite(path .. "/" .. star, star <= won and "star_won" or "star_open") end
end

-- Draws attention to a part that has just changed, with a short animation of its size.
function Look.Pop(view, path)
    view:Part(path).transform.scale = Vector3(1.3, 1.3, 1)
    TweenScale.Begin(view:Part(path), 0.3, Vector3(1, 1, 1)).ease = Ease.BackOut
end

-- Shows a Kit/Tab as selected or not.
function Look.Chosen(tab, isChosen)
    tab:SetSprite(".", isChosen and "button_teal" or "button_ink")
end

-- Returns the seconds that a countdown shows until this time of `Time.clock`. It would begin with a second too many if a
-- rounding error counted as a part of a second.
function Look.SecondsUntil(time)
    return math.max(math.ceil(time - Time.clock - 0.01), 0)
end

function Look.ModeName(matchType)
    return Text("MATCH_TYPE_NAME_" .. NameOf(MatchType, matchType))
end

-- Shows a short message that fades away.
function Look.Tip(text)
    CommonFunction.ShowTip("[FFF4E0]" .. text .. "[-]")
end

-- Shows a message that the player has asked for by a tap, in a box that waits until he has read it. The box also closes
-- when another screen opens, such as the choice of roles, unless it shows another message by then.
function Look.Explain(text)
    local component = CommonFunction.ShowTip(text)
    local box = component and component.table
    if not box then return end
    box:Listen(News.screenShown, function()
        if box.message == text then box:Close() end
    end)
end

-- Plays a sound for a player who looks away while he waits for a match or for a friend.
function Look.Chime()
    local audio = AudioManager.Instance
    audio:PlaySound(audio:GetClip("UI/screamProtect"))
end

return Look
