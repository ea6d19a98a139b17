-- Shows the stars and awards that a match has brought. Guides read `isWin` and `leagueType`.
local Result = Screen()

local REVIEW_AFTER_WIN = 1

function Result:Awake()
    self:OnClick("Window/Continue", self.Continue)
end

function Result:GiveUp()
    jumpToUI(self.leagueType)
end

-- Shows the stars of a career match. The server sends only their number, so the text lists all goals, without saying
-- which ones the player has reached.
function Result:ShowStars(count)
    Look.Stars(self, "Window/Stars", count)
    local section = CurSectionID and GameSystem.Instance.CareerConfigData:GetSectionData(CurSectionID)
    if not section then return end
    -- The beaten rivals speak of the next match. Once he has won that, too, they say nothing.
    local lines = self.isWin and not Club.HasGoneOn(section) and Club.TalkOf(section.plot_end_id) or {}
    local words = self.isWin and "RESULT_GOALS" or "RESULT_GOALS_LOST"
    if count < 3 then table.insert(lines, 1, Text(words, table.concat(Club.GoalsOf(section), "  ·  "))) end
    self:SetText("Window/Goals", table.concat(lines, "\n"))
end

-- Asks for the role that joins the club when this section is won, unless it is among the awards. Some platforms send it
-- only on request.
function Result:AskForRole()
    local section = CurSectionID and GameSystem.Instance.CareerConfigData:GetSectionData(CurSectionID)
    local role = section and Club.GiftOf(section)
    if not role or role == self.newRole then return end
    local request = {role_id = role, chapter = CurChapterID, section_id = CurSectionID}
    self:Ask(MsgID.InviteRoleReqID, request, MsgID.InviteRoleRespID, function() self.newRole = role end)
end

-- Returns advice for the next try at a lost career match. Only some modes have advice of their own.
local function AdviceAfterDefeat()
    local tables = GameSystem.Instance
    local section = CurSectionID and tables.CareerConfigData:GetSectionData(CurSectionID)
    local mode = section and tables.GameModeConfig:GetGameMode(section.game_mode_id)
    local key = "RESULT_ADVICE_" .. (mode and NameOf(MatchType, mode.matchType) or "")
    return Text(Text(key) ~= key and key or "RESULT_ADVICE")
end

-- Says how much experience the club still needs for its next level, except at the highest one. Also explains goods
-- among the awards.
function Result:ShowNextLevel()
    local account, needed = MainPlayer.Instance, Club.ExperienceForLevel()
    if not needed then
        self.nextLevel = nil
    elseif account.Exp < needed then -- otherwise the new level is about to arrive
        self.nextLevel = Text("RESULT_NEXT_LEVEL", needed - account.Exp, account.Level + 1)
    end
    local lines, label = {self.nextLevel}, self:Part("Window/Purpose", "Label")
    table.insert(lines, self.purpose)
    label.text, label.height = table.concat(lines, "\n"), 40 * #lines
end

-- `needsAdvice` is true if the player has lost several ranked matches in a row.
function Result:Show(answer, hasWon, isDraw, needsAdvice)
    self.isWin, self.leagueType, self.grade = hasWon, answer.league_type, answer.qualifying
    local hasAwards = #answer.awards > 0
    self:SetText("Window/Title", Text(hasAwards and "AWARD_TITLE" or self.isWin and "RESULT_WON" or "RESULT_NEXT_TIME"))
    self:SetShown("Window/Stars", answer.career)
    if answer.career then
        self:ShowStars(answer.career.star_value)
    else
        local words = self.isWin and "RESULT_WON_WORDS" or isDraw and "RESULT_DRAW_WORDS" or "RESULT_LOST_WORDS"
        self:SetText("Window/Words", Text(words))
    end
    self:SetShown("Window/Advice", not hasAwards and not self.isWin)
    if answer.career and not self.isWin and not isDraw then self:SetText("Window/Advice", AdviceAfterDefeat()) end
    if needsAdvice then
        self:SetText(hasAwards and "Window/Words" or "Window/Advice", Text("RESULT_ADVICE_MT_NORMAL"))
    end
    Look.Awards(self, "Window/Awards", answer.awards)
    local purpose, cup = nil, Text("GOODS_CUP")
    for _, award in ipairs(answer.awards) do
        if Look.IsRole(award.id) then self.newRole = award.id end
        if Look.GoodsRow(award.id).name == cup then self:SetText("Window/Title", Text("AWARD_CUP_TITLE", cup)) end
        -- Explains goods that the purse doesn't show. Money needs no explanation.
        if Look.GoodsRow(award.id).stack_num > 0 then purpose = Look.Purpose(award.id) end
    end
    -- After a lost career match with awards, "Window/Advice" is hidden. The advice then takes the place of the goals,
    -- which move below the awards.
    if hasAwards and answer.career and not self.isWin then
        local goals = self:Part("Window/Goals", "Label")
        purpose = goals.text
        goals.text, goals.colour = isDraw and Text("RESULT_DRAW_ADVICE") or AdviceAfterDefeat(), Look.ink
    end
    if purpose and not self.isWin then
        self:SetText("Window/Purpose", purpose)
    elseif hasAwards then
        self.purpose = purpose
        self:ShowNextLevel()
        self:Listen(MainPlayer.Instance.onDataChanged, self.ShowNextLevel) -- the experience may arrive late
    end
    if self.isWin and answer.career then self:AskForRole() end
    Club.OfferGuide("UIMatchResult")
end

-- Leaves this screen. If a guide has been requested from the platform, waits for the response first, because the guide
-- can begin only on this screen.
function Result:Continue()
    if not GuideSystem.Instance.requestingBeingGuide then return self:Leave() end
    CommonFunction.ShowWaitUI()
    local stopWaiting = self:AtEnd(CommonFunction.StopWaitUI)
    self:Every(0.1, function()
        if GuideSystem.Instance.requestingBeingGuide then return end
        stopWaiting()
        self:Leave()
    end)
end

function Result:Leave()
    local league, hasWon = self.leagueType, self.isWin
    self:Close()
    local function leave()
        -- The question comes last, because it would cover the new rank, and show through the new player's figure.
        if hasWon then LuaHelper.TryTriggerAppCmt(REVIEW_AFTER_WIN, MainPlayer.Instance.Level) end
        local mode = league == LeagueType.LT_ROOM and Rooms.hostedMode
        jumpToUI(league, nil, mode and {nextShowUI = "UIRoom", matchType = mode} or nil)
    end
    if self.grade then
        LuaHelper.SetClickOKCallback(TopPanelManager:Open("UIQualifyingNewerResultPanel").gameObject, leave)
    elseif self.newRole then
        local welcome = TopPanelManager:Open("RoleAcquirePopupNew")
        welcome.onClose = leave
        welcome:SetData(self.newRole)
    else
        leave()
    end
end

return Result
