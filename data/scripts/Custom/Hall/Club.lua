-- Information about the player's account that several screens need.
local Club = {}

-- Raised after any change to the player's roles: his squad, their abilities, their clothes. Screens that show roles
-- listen to this signal, not to responses. The platform may send a change long before or after its response to the
-- request.
Club.rolesChanged = Signal()

-- A platform may name no captain, or one whom the club doesn't have, such as a borrowed role that has just left. Then
-- another role becomes captain.
local function OnRolesChanged()
    local account = MainPlayer.Instance
    for _, id in ipairs{account.CaptainID, account:GetFightRole(FightStatus.FS_MAIN), account.MasterID} do
        if account:HasRole(id) then
            if id ~= account.CaptainID then account.CaptainID = id end
            break
        end
    end
    Club.rolesChanged:Raise()
end
for _, name in ipairs{"InviteRoleResp", "EnhanceLevelResp", "ImproveQualityResp", "NotifyFreeRoleTimeout"} do
    Net.Message(MsgID[name .. "ID"]):Listen(OnRolesChanged)
end
News.enteredGame:Listen(OnRolesChanged)

-- A platform may raise roles by itself, for example after a match.
local DataType = zarn.proto.msg.DataInfo.DataType
Net.Message(MsgID.UpdatePlayerDataID):Listen(function(news)
    if news.result ~= ErrorID.SUCCESS then return end
    for _, change in ipairs(news.role_data) do
        local role = MainPlayer.Instance:GetRoleInfo(change.role_id)
        for _, value in ipairs(role and change.data_list or {}) do
            if value.name == DataType.LEVEL then role.level = value.value_int end
            if value.name == DataType.EXP then role.exp = value.value_int end
        end
    end
    if #news.role_data > 0 then Club.rolesChanged:Raise() end
end)

-- Updates positions of the squad in the account. MainPlayer only changes positions that the squad already has, and a new
-- player's squad has none.
function Club.UpdateSquad(changed)
    local account, squad = MainPlayer.Instance, {}
    for _, members in ipairs{account.SquadInfo, changed} do
        for _, member in ipairs(members) do squad[member.status] = member end
    end
    account.SquadInfo = SortedValues(squad)
    local captain = squad[FightStatus.FS_MAIN]
    if captain then account.CaptainID = captain.role_id end
    Club.rolesChanged:Raise()
end
Net.Message(MsgID.UpdateFightRoleID):Listen(function(news) Club.UpdateSquad(news.info) end)

-- Maps the positions of the player's squad to the ids of its roles. Leaves out empty positions, and roles that haven't
-- joined the club yet. The captain always plays, also if the platform hasn't sent a new player's squad yet.
function Club.Places()
    local account, places = MainPlayer.Instance, {}
    for _, member in ipairs(account.SquadInfo) do
        if account:HasRole(member.role_id) then places[member.status] = member.role_id end
    end
    local main = FightStatus.FS_MAIN
    if not places[main] and account:HasRole(account.CaptainID) then places[main] = account.CaptainID end
    return places
end

-- Returns the role ids of the player's squad, the captain's first.
function Club.Squad()
    return SortedValues(Club.Places())
end

-- Maps the id of each currency to the amount that the player last saw in his purse.
Club.seenAmounts = {}
News.loggedOut:Listen(function() Club.seenAmounts = {} end)

function Club.CountOf(goods)
    local account = MainPlayer.Instance
    if goods == GlobalConst.HP_ID then return account.Hp end
    if goods == GlobalConst.DIAMOND_ID then return account.DiamondFree + account.DiamondBuy end
    return account:GetGoodsCount(goods)
end

-- Returns the experience that the club's next level costs, or nil at the highest level.
function Club.ExperienceForLevel()
    local level, levels = MainPlayer.Instance.Level, GameSystem.Instance.TeamLevelConfigData
    return levels.TeamLevelDatas[level + 1] and levels:GetMaxExp(level)
end

-- Returns the price of a role's next level as a list of {id, value}, or nil at the highest level.
function Club.PriceOfLevel(id)
    -- A platform may leave out the level of a new role.
    local level = math.max(MainPlayer.Instance:GetRoleInfo(id).level, 1)
    local levels = GameSystem.Instance.RoleLevelConfigData.configs
    if not levels[level + 1] then return nil end
    local price = {}
    for place, item in ipairs(levels[level].listItem) do price[place] = {id = item.goodId, value = item.count} end
    return price
end

-- Returns the price of a role's next quality as a list of {id, value}, or nil at the highest quality.
function Club.PriceOfQuality(id)
    local steps, price = {}, {}
    for step in GameSystem.Instance.CommonConfig:GetString("gQualityPrices"):gmatch("[^|]+") do table.insert(steps, step) end
    local step = steps[MainPlayer.Instance:GetRoleInfo(id).quality + 1]
    if not step then return nil end
    for goods, count in step:gmatch("(%d+):(%d+)") do table.insert(price, {id = tonumber(goods), value = tonumber(count)}) end
    return price
end

-- Returns the id of the first item in a price that the player can't pay, and the missing amount. Returns nothing if he
-- can pay the whole price.
function Club.Missing(price)
    for _, part in ipairs(price) do
        local missing = part.value - Club.CountOf(part.id)
        if missing > 0 then return part.id, missing end
    end
end

-- Returns the items of a price that are in the player's bag, in the form that requests need. Money isn't in the bag.
function Club.ItemsOf(price)
    local items = {}
    for _, part in ipairs(price) do
        local missing = part.value
        for _, item in ipairs(MainPlayer.Instance:GetGoodsList(zarn.proto.msg.GoodsCategory.GC_TOTAL, part.id)) do
            local count = math.min(missing, item:GetNum())
            missing = missing - count
            if count > 0 then
                table.insert(items, {uuid = item:GetUUID(), num = count, category = item:GetCategory(), id = part.id})
            end
        end
    end
    return items
end

-- Returns whether the player can pay for a role's next level or its next quality.
function Club.CanRaise(id)
    for _, priceOf in ipairs{Club.PriceOfLevel, Club.PriceOfQuality} do
        local price = priceOf(id)
        if price and not Club.Missing(price) then return true end
    end
    return false
end

-- Returns the first chapter and section that the player hasn't won. If he has won all, returns the last ones and
-- `true`.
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

-- In a faulty table, a section may be missing, or lead back to an earlier one. The list then ends there.
function Club.SectionsOf(chapter)
    local career, sections, isListed = GameSystem.Instance.CareerConfigData, {}, {}
    local id = chapter.first_section_id
    while id and id ~= 0 and not isListed[id] do
        local section = career:GetSectionData(id)
        if not section then break end
        table.insert(sections, section)
        isListed[id] = true
        id = tonumber(section.next_section_id)
    end
    return sections
end

-- Raised when the platform opens a new chapter of the career.
Club.careerChanged = Signal()
Net.Message(MsgID.AddNewChapterID):Listen(function(news)
    if not news.chapter then return end
    MainPlayer.Instance:AddChaptersData(news.chapter)
    Club.careerChanged:Raise()
end)

-- Opens everything that the player can play in the career: the first chapter, and what follows a section that he has
-- won. Some platforms list only the sections that he has played.
function Club.OpenCareer()
    local account, isOpen = MainPlayer.Instance, true
    for _, chapter in ipairs(Club.Chapters()) do
        if isOpen then account:AddChapter(chapter.id) end
        isOpen = account:CheckChapter(chapter.id)
        for _, section in ipairs(Club.SectionsOf(chapter)) do
            if isOpen then account:AddSection(chapter.id, section.id) end
            isOpen = account:CheckSectionComplete(chapter.id, section.id)
        end
    end
end

-- Returns the texts of the conditions for a section's three stars.
function Club.GoalsOf(section)
    local goals = {}
    for place, star in ipairs{"one", "two", "three"} do
        goals[place] = GameSystem.Instance.CareerConfigData:GetStarConditionString(section[star .. "_star_id"], section[star .. "_star_value"])
    end
    return goals
end

-- Returns whether the player has already won the match that follows this section, perhaps in the next chapter.
function Club.HasGoneOn(section)
    local isNext = false
    for _, chapter in ipairs(Club.Chapters()) do
        for _, each in ipairs(Club.SectionsOf(chapter)) do
            if isNext then return MainPlayer.Instance:CheckSectionComplete(chapter.id, each.id) end
            isNext = each.id == section.id
        end
    end
    return false
end

-- Returns what the rivals say, one text for each line. `plot` is the id of a dialogue; a section may have one before
-- its match, and one after a win.
function Club.TalkOf(plot)
    local lines = {}
    for place, line in ipairs(GameSystem.Instance.CareerConfigData.plotConfig[plot] or {}) do
        lines[place] = Text("TEXT_QUOTED", Text(line.content))
    end
    return lines
end

-- Returns the role that joins the club when this section is won, or nil if there is none or it has already joined.
function Club.GiftOf(section)
    if section.role_gift ~= 0 and not MainPlayer.Instance:HasRole(section.role_gift) then return section.role_gift end
end

-- Returns the ids of the goods that a player can win in a section.
function Club.PrizesOf(section)
    local prizes = GameSystem.Instance.CareerConfigData:GetSectionAllGoodsList(section.id)
    prizes[#prizes + 1] = Club.GiftOf(section)
    return prizes
end

-- The two lotteries. `type` is the lottery's id on the platform.
Club.draws = {{type = 1, name = "GOODS_CRATE", icon = "crate"}, {type = 2, name = "GOODS_CHEST", icon = "chest"}}

function Club.RowOfDraw(draw)
    return GameSystem.Instance.LotteryConfig:GetLottery(draw.type, MainPlayer.Instance.Level)
end

-- Returns the ids of the goods that a lottery can bring, except for clothes that the player owns permanently.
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

-- Returns texts that say where goods can be won: in a drill that isn't passed yet, in the career, and in the lottery. Of
-- the career's chapters, names the last one in which the player has won, because later ones pay more.
function Club.WaysTo(goods)
    local ways, isDrawn = {}, false
    for _, drill in pairs(GameSystem.Instance.PractiseConfig.configs) do
        -- Of other drills, the account doesn't know whether they are passed.
        local isOpen = drill.is_activity == 1 and not MainPlayer.Instance:IsPractiseCompleted(drill.ID)
        if isOpen and drill.awards[goods] then ways[1] = Text("HALL_PRACTICE") end
    end
    local best
    for _, chapter in ipairs(Club.Chapters()) do
        local prizes = GameSystem.Instance.CareerConfigData:GetSectionAllGoodsList(chapter.first_section_id)
        local hasWon = MainPlayer.Instance:CheckSectionComplete(chapter.id, chapter.first_section_id)
        if Contains(prizes, goods) and (hasWon or not best) then best = chapter.name end
    end
    if best then table.insert(ways, Text("TEXT_WITH_DETAIL", Text("HALL_CAREER"), Text(best))) end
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

-- Returns whether the player can use a feature. If not, shows him the reason.
function Club.AskToUse(feature)
    if Club.MayUse(feature) then return true end
    Look.Tip(GameSystem.Instance.FunctionConditionConfig:GetLockTip(feature))
    return false
end

-- Returns the level at which a feature opens. Call this only for features that depend on the level.
function Club.LevelFor(feature)
    return GameSystem.Instance.FunctionConditionConfig:GetFuncCondition(feature).conditionParams[1]
end

-- Begins a guide on this screen, if there is one for the player.
function Club.OfferGuide(screenName)
    GuideSystem.Instance:ReqBeginGuide(screenName)
end

return Club
