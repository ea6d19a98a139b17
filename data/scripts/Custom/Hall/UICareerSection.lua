-- Describes a section of the career before its match: goals, awards and price. Guides read `chapterID` and `sectionID`.
local Section = Screen()

function Section:Awake()
    self:OnClick("Window/Close", self.Close)
    self:OnClick("Window/Start", self.Play)
end

function Section:Show(chapterID, row)
    local tables = GameSystem.Instance
    self.chapterID, self.sectionID = chapterID, row.id
    self.matchType = tables.GameModeConfig:GetGameMode(row.game_mode_id).matchType
    self:SetText("Window/Title", Text(row.name))
    self:SetText("Window/Mode", Look.ModeName(self.matchType))
    self:SetText("Window/About", Text(row.plot_intro))
    self:SetText("Window/Talk", table.concat(Club.TalkOf(row.plot_begin_id), "\n"))
    Look.Portrait(self, "Window/Portrait", row.icon)
    Look.Price(Look.Within(self, "Window/Cost"), GlobalConst.HP_ID, row.costing)

    self:Fill("Window/Goals", "Hall/Goal", Club.GoalsOf(row), function(line, goal) line:SetText("Text", goal) end)
    self:Fill("Window/Awards", "Hall/Goods", Club.PrizesOf(row), function(tile, id) Look.Goods(tile, id) end)
    Club.OfferGuide("UICareerSection")
end

function Section:Play()
    CurChapterID, CurSectionID = self.chapterID, self.sectionID
    local isReplay = MainPlayer.Instance:CheckSectionComplete(self.chapterID, self.sectionID)
    Scene.replayedChapter = isReplay and self.chapterID or nil
    Rooms.AskForMatch(self, {
        match_type = self.matchType,
        league_type = LeagueType.LT_CAREER,
        career = {chapter_id = self.chapterID, section_id = self.sectionID},
    })
end

return Section
