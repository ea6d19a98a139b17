-- What several screens ask about the player's account.
local Club = {}

-- Raised after any news of his roles: the squad, what they can do, what they wear. What shows them listens here and not
-- for answers, since the platform may tell of a change long before or after it answers whoever has asked for it.
Club.rolesChanged = Signal()
for _, name in ipairs{"InviteRoleResp", "EnhanceLevelResp", "ImproveQualityResp", "NotifyFreeRoleTimeout"} do
    Net.Message(MsgID[name .. "ID"]):Listen(function() Club.rolesChanged:Raise() end)
end
News.enteredGame:Listen(function() Club.rolesChanged:Raise() end)

-- The account itself only changes places that it knows, and a newcomer's squad has none.
Net.Message(MsgID.UpdateFightRoleID):Listen(function(news)
    local account, squad = MainPlayer.Instance, {}
    for _, members in ipairs{account.SquadInfo, news.info} do
        for _, member in ipairs(members) do squad[member.status] = member end
    end
    account.SquadInfo = SortedValues(squad)
    local captain = squad[FightStatus.FS_MAIN]
    if captain then account.CaptainID = captain.role_id end
    Club.rolesChanged:Raise()
end)

-- The role ids of his squad; the captain's is the first. Somebody may be named before he has joined the club.
function Club.Squad()
    local places, ids = MainPlayer.Instance.SquadInfo, {}
    table.sort(places, function(a, b) return a.status < b.status end)
    for _, member in ipairs(places) do
        if MainPlayer.Instance:HasRole(member.role_id) then table.insert(ids, member.role_id) end
    end
    return ids
end

-- By goods: how much the player has last seen in his purse.
Club.seenAmounts = {}
News.loggedOut:Listen(function() Club.seenAmounts = {} end)

function Club.CountOf(goods)
    local account = MainPlayer.Instance
    if goods == GlobalConst.HP_ID then return account.Hp end
    if goods == GlobalConst.DIAMOND_ID then return account.DiamondFree + account.DiamondBuy end
    return account:GetGoodsCount(goods)
end

-- What a role's next level costs, as pairs of id and value; nothing at the highest.
function Club.PriceOfLevel(id)
    local level, levels = MainPlayer.Instance:GetRoleInfo(id).level, GameSystem.Instance.RoleLevelConfigData.configs
    if not levels[level + 1] then return nil end
    local price = {}
    for place, item in ipairs(levels[level].listItem) do price[place] = {id = item.goodId, value = item.count} end
    return price
end

-- The same for his next quality.
function Club.PriceOfQuality(id)
    local steps, price = {}, {}
    for step in GameSystem.Instance.CommonConfig:GetString("gQualityPrices"):gmatch("[^|]+") do table.insert(steps, step) end
    local step = steps[MainPlayer.Instance:GetRoleInfo(id).quality + 1]
    if not step then return nil end
    for goods, count in step:gmatch("(%d+):(%d+)") do table.insert(price, {id = tonumber(goods), value = tonumber(count)}) end
    return price
end

-- The first part of a price that he can't pay, and how much of it he lacks; nothing when he has all.
function Club.Missing(price)
    for _, part in ipairs(price) do
        local missing = part.value - Club.CountOf(part.id)
        if missing > 0 then return part.id, missing end
    end
end

function Club.CanRaise(id)
    local price = Club.PriceOfLevel(id)
    return price ~= nil and not Club.Missing(price)
end

-- The first chapter and section that he hasn't won; when he has won all, the last ones and `true`.
function Club.NextSection()
    local lastChapter, lastSection
    for _, chapter in ipairs(Club.Chapters()) do
        for _, section in ipairs(Club.SectionsOf(chapter)) do
            if not MainPlayer.Instance:CheckSectionComplete(chapter.id, section.id) then return chapter, section end
            lastChapter, lastSection = chapter, section
        end
    end
    return lastChapter, lastSection, true
end

function Club.Chapters()
    return SortedValues(GameSystem.Instance.CareerConfigData.chapterConfig)
end

function Club.SectionsOf(chapter)
    local career, sections = GameSystem.Instance.CareerConfigData, {}
    local id = chapter.first_section_id
    while id and id ~= 0 do
        table.insert(sections, career:GetSectionData(id))
        id = tonumber(sections[#sections].next_section_id)
    end
    return sections
end

-- What each star of a section asks for.
function Club.GoalsOf(section)
    local goals = {}
    for place, star in ipairs{"one", "two", "three"} do
        goals[place] = GameSystem.Instance.CareerConfigData:GetStarConditionString(section[star .. "_star_id"], section[star .. "_star_value"])
    end
    return goals
end

-- What the rivals say, a line each: a section names the talk before its match, and the one after a win.
function Club.TalkOf(plot)
    local lines = {}
    for place, line in ipairs(GameSystem.Instance.CareerConfigData.plotConfig[plot] or {}) do
        lines[place] = '"' .. Text(line.content) .. '"'
    end
    return lines
end

-- The role who joins the club when that section is won; none when he has already.
function Club.GiftOf(section)
    if section.role_gift ~= 0 and not MainPlayer.Instance:HasRole(section.role_gift) then return section.role_gift end
end

-- The ids of the goods that a section may bring.
function Club.PrizesOf(section)
    local prizes = GameSystem.Instance.CareerConfigData:GetSectionAllGoodsList(section.id)
    prizes[#prizes + 1] = Club.GiftOf(section)
    return prizes
end

-- The lotteries.
Club.draws = {{type = 1, name = "GOODS_CRATE", icon = "crate"}, {type = 2, name = "GOODS_CHEST", icon = "chest"}}

function Club.RowOfDraw(draw)
    return GameSystem.Instance.LotteryConfig:GetLottery(draw.type, MainPlayer.Instance.Level)
end

-- The ids of the goods that it may bring. Clothes that he has for good are no prize any more.
function Club.PrizesOfDraw(draw)
    local pack = GameSystem.Instance.AwardPackConfigData:GetAwardPackByID(Club.RowOfDraw(draw).normal_award_pack)
    local clothes, prizes = GameSystem.Instance.FashionShopConfig.configs, {}
    for _, award in ipairs(pack.awards) do
        local piece = clothes[award.award_id]
        if not (piece and piece:isForver()) then table.insert(prizes, award.award_id) end
    end
    return prizes
end

local function Contains(list, value)
    for _, each in ipairs(list) do
        if each == value then return true end
    end
    return false
end

-- Where such goods can be won: in the career, from some chapter on, and in a lottery.
function Club.WaysTo(goods)
    local ways, isDrawn = {}, false
    for _, chapter in ipairs(Club.Chapters()) do
        local prizes = GameSystem.Instance.CareerConfigData:GetSectionAllGoodsList(chapter.first_section_id)
        if #ways == 0 and Contains(prizes, goods) then
            ways[1] = string.format("%s (%s)", Text("HALL_CAREER"), Text(chapter.name))
        end
    end
    for _, draw in ipairs(Club.draws) do isDrawn = isDrawn or Contains(Club.PrizesOfDraw(draw), goods) end
    if isDrawn then table.insert(ways, Text("HALL_LOTTERY")) end
    return ways
end

function Club.Grade()
    return GameSystem.Instance.qualifyingNewerConfig:GetGrade(MainPlayer.Instance.QualifyingNewerScore)
end

function Club.MayUse(feature)
    return GameSystem.Instance.FunctionConditionConfig:ValidateFunc(feature)
end

-- The same, and tells him why not.
function Club.AskToUse(feature)
    if Club.MayUse(feature) then return true end
    Look.Tip(GameSystem.Instance.FunctionConditionConfig:GetLockTip(feature))
    return false
end

-- Of a feature that waits for a level.
function Club.LevelFor(feature)
    return GameSystem.Instance.FunctionConditionConfig:GetFuncCondition(feature).conditionParams[1]
end

-- A guide may begin on the screen of that name.
function Club.OfferGuide(screenName)
    GuideSystem.Instance:ReqBeginGuide(screenName)
end

return Club
