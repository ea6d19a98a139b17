-- Requests the awards that the player has reached: for stars in a chapter, for the levels of his club, and for ranks. The
-- platform pays each award once, and only on request. A popup shows them as soon as the player is in the hall.
local Awards = {}

local SECONDS_FOR_ANSWER = 10
local SECONDS_BETWEEN_TRIES = 0.2 -- to show awards, while another popup covers the screen
local METALS = {"bronze", "silver", "gold"} -- in the order of `award_type`
local leadsToMatch = {UIRoom = true, UISelectRole = true}

local asked = {} -- the awards that were requested since the last entry, by name
local waiting    -- the award whose response is due
local won, reasons = {}, {}

local function AddWon(id, count)
    won[id] = {id = id, count = count + (won[id] and won[id].count or 0)}
end

-- Calls visit(name, id, request, reason, onPaid) for each award that is reached and not paid yet.
local function VisitReached(visit)
    local account, tables = MainPlayer.Instance, GameSystem.Instance
    for _, chapter in ipairs(Club.Chapters()) do
        local record = account:CheckChapter(chapter.id) and account:GetChapter(chapter.id)
        for kind, metal in ipairs(METALS) do
            local stars, isPaid = chapter[metal .. "_value"], "is_" .. metal .. "_awarded"
            if record and record.star_num >= stars and not record[isPaid] then
                local request = {chapter_id = chapter.id, award_type = kind}
                local reason, following = Text("AWARD_FOR_STARS", stars, Text(chapter.name)), METALS[kind + 1]
                if following then reason = Text("AWARD_FOLLOWS", reason, chapter[following .. "_value"]) end
                visit("stars" .. chapter.id .. metal, "GetChapterStarAward", request, reason, function()
                    record[isPaid] = true
                    -- The response doesn't say what the player gets.
                    return tables.AwardPackConfigData:GetAwardPackByID(chapter[metal .. "_award"]).awards
                end)
            end
        end
    end
    for level = 1, account.Level do
        -- Some platforms list the levels whose awards aren't paid, too, with the state 0.
        local isPaid = (account.playerLevelAwardInfo[level] or 0) ~= 0
        if tables.TeamLevelConfigData:GetTeamLevelDataWithReward(level) and not isPaid then
            visit("level" .. level, "GetLevelAwardReq", {level = level}, Text("AWARD_FOR_LEVEL", level), function(answer)
                local paid = account.playerLevelAwardInfo
                paid[level] = 1
                account.playerLevelAwardInfo = paid
                return answer.awards
            end)
        end
    end
    -- One request brings the awards for all ranks.
    local standing, isPaid, highest = account.QualifyingNewerInfo, {}, nil
    if not standing then return end
    for _, rank in ipairs(standing.grade_awarded_flag) do isPaid[rank] = true end
    for _, grade in ipairs(tables.qualifyingNewerConfig.grades) do
        local isReached = grade.awardpack_id ~= 0 and grade.score <= standing.max_history_score
        if isReached and not isPaid[grade.sub_section] then highest = grade end
    end
    if not highest then return end
    -- The highest rank has no steps. Each of the others has a numeral, whose picture is named after its number.
    local hasSteps = highest.score < tables.qualifyingNewerConfig.MaxScore
    local numeral = hasSteps and " " .. ("I"):rep(highest.sub_league_icon:match("%d+") or 0) or ""
    local rank = Text(highest.title) .. numeral
    visit("rank" .. highest.sub_section, "GetQualifyingNewerGradesAwardsReq", {}, Text("AWARD_FOR_RANK", rank), function(answer)
        standing.grade_awarded_flag = answer.grade_awarded_flag
        return answer.awards
    end)
end

-- Returns whether a popup covers the current screen, such as the one for the club's new level, or whether the wait
-- spinner blocks it. Once the player has asked for a match, the spinner stays until the match loads or has failed.
local function IsCovered()
    if World.Instance:Find("UIWait") then return true end
    for _, object in ipairs(LuaUIManager.RootBasePanel.children) do
        if object.active and object.tag == "Popups" then return true end
    end
    return false
end

-- Shows what the player has won, unless a guide is running: its next step might need a button below the popup. If
-- another popup covers the screen, waits until it is closed. While the player chooses his role for a match, his time is
-- limited, and in a room, that may begin at any moment. So he sees the awards on the next screen after these.
local function ShowWon()
    local isBusy = GuideSystem.Instance.curModule or GuideSystem.Instance.requestingBeingGuide
    if not next(won) or isBusy or CommonFunction.GetLoadLevelName() ~= GlobalConst.SCENE_HALL then return end
    local screen = TopPanelManager:Current()
    if not screen or leadsToMatch[screen.screenName] then return end
    if IsCovered() then return screen:After(SECONDS_BETWEEN_TRIES, ShowWon) end
    local popup, lines, purpose = TopPanelManager:Open("GoodsAcquirePopup"), {}, ""
    for _, award in ipairs(SortedValues(won)) do
        popup:SetGoodsData(award.id, award.count)
        -- Explains goods that the purse doesn't show. Money needs no explanation.
        if Look.GoodsRow(award.id).stack_num > 0 then purpose = "\n" .. Look.Purpose(award.id) end
    end
    for _, kind in ipairs{"stars", "level", "rank"} do table.insert(lines, reasons[kind]) end
    popup:SetText("Window/Reason", table.concat(lines, "  ·  ") .. purpose)
    local shown, told = won, reasons
    won, reasons = {}, {}
    -- The player may accept an invitation while this popup is open.
    popup:Listen(News.screenShown, function(_, name)
        if not leadsToMatch[name] then return end
        popup:Close()
        for _, award in pairs(shown) do AddWon(award.id, award.count) end
        for kind, reason in pairs(told) do reasons[kind] = reasons[kind] or reason end
    end)
end

-- Requests the next award. When none is left, shows those that the player has won.
function Awards.Claim()
    if waiting and Time.realtime < waiting.time + SECONDS_FOR_ANSWER then return end
    waiting = nil
    VisitReached(function(name, id, request, reason, onPaid)
        if waiting or asked[name] then return end
        asked[name] = true
        waiting = {time = Time.realtime, id = id, kind = name:match("%a+"), reason = reason, onPaid = onPaid}
        Net.Send(MsgID[id .. "ID"], request)
    end)
    local screen = TopPanelManager:Current()
    -- Waits for the end of the frame, since the same frame's messages may hide the spinner and show it again.
    if not waiting and screen then screen:After(0, ShowWon) end
end

local function OnAnswer(id)
    return function(answer)
        if not waiting or waiting.id ~= id then return end
        local award = waiting
        waiting = nil
        if answer.result == ErrorID.SUCCESS then
            for _, part in ipairs(award.onPaid(answer)) do
                AddWon(part.id or part.award_id, part.value or part.award_value)
            end
            reasons[award.kind] = award.reason -- of several levels or ranks, only the highest one is named
        end
        Awards.Claim()
    end
end

for request, answer in pairs{
    GetChapterStarAward = "GetChapterStarAwardRespID",
    GetLevelAwardReq = "GetLevelAwardRespID",
    GetQualifyingNewerGradesAwardsReq = "GetQualifyingNewerGradesAwardsRespID",
} do
    Net.Message(MsgID[answer]):Listen(OnAnswer(request))
end
-- The connection may have been lost before a response. The account then says whether the platform has paid.
News.enteredGame:Listen(function() asked, waiting = {}, nil end)
News.loggedOut:Listen(function() won, reasons = {}, {} end)

return Awards
