-- Ranked play: the player's grade, his scream score (the crowd's noise, which grows with good play and can save or add
-- a star), and his season so far.
local Ranked = Screen()

local SECONDS_OF_STARS = 10 -- after this time, the player may leave the new season's screen before its last star

-- Fills a list with facts. Each fact is {key of its name, value}.
local function ShowFacts(view, path, facts)
    view:Fill(path, "Hall/Fact", facts, function(line, fact)
        line:SetText("Name", Text(fact[1]))
        line:SetText("Value", tostring(fact[2]))
    end)
end

function Ranked:Awake()
    self:OnClick("Back", self.GoBack)
    self:Listen(MsgID.QualifyingNewerSeasonStatsRespID, function(_, answer)
        if TopPanelManager:Current() == self then self:BeginSeason(answer.season_stats) end
    end)
    for _, news in ipairs{MsgID.RefreshQualifyingNewerInfoID, News.enteredGame} do self:Listen(news, self.ShowStanding) end
    self:OnClick("Party", function() TopPanelManager:ShowPanel("UIRoom", LeagueType.LT_QUALIFYING) end)
    self:OnClick("Play", function() TopPanelManager:ShowPanel("UIRoom", LeagueType.LT_QUALIFYING, {startsAtOnce = true}) end)
end

function Ranked:OnShow()
    self:ShowStanding()
    local lastSeason = MainPlayer.Instance.NewSeasonStatsInfo
    if lastSeason then self:BeginSeason(lastSeason) end
end

function Ranked:ShowStanding()
    local standing = MainPlayer.Instance.QualifyingNewerInfo
    self:ShowGrade()
    self:SetText("Grade/Season", Text("RANKED_SEASON", standing.season))
    ShowFacts(self, "Record/Facts", {
        {"RANKED_MATCHES", standing.race_times},
        {"RANKED_WINS", standing.win_times},
        {"RANKED_STREAK", standing.max_winning_streak},
        {"RANKED_BEST", standing.mvp_times},
    })
    self:Part("Scream/Dial", "UIScreamScorePanel"):Refresh()
end

-- Shows the grade and its stars. In the highest grade, which has no steps, the number of stars replaces the numeral.
function Ranked:ShowGrade()
    local grade, grades = Club.Grade(), GameSystem.Instance.qualifyingNewerConfig
    local beyond = MainPlayer.Instance.QualifyingNewerScore - grades.MaxScore
    local count = beyond >= 0 and " ×" .. math.floor(beyond / grade.upgrade_score) + 1 or ""
    self:SetSprite("Grade/Icon", grade.icon_small)
    self:SetSprite("Grade/Numeral", grade.sub_league_icon)
    self:SetShown("Grade/Numeral", beyond < 0)
    self:SetText("Grade/Name", Text(grade.title) .. count)

    local colours = {}
    for star = 1, grades:GetMaxStarNum(grade.section) do colours[star] = star <= grade.star and Look.sun or "#4F6F7E" end
    self:Fill("Grade/Stars", "Hall/GradeStar", colours, function(star, colour) star:Part(".", "Sprite").colour = colour end)
end

function Ranked:BeginSeason(last)
    if self.season and IsAlive(self.season.gameObject) then return end -- each reconnection brings the response again
    local best = GameSystem.Instance.qualifyingNewerConfig:GetGrade(last.max_grades_score)
    local season = self:OpenPopup("UINewSeason")
    self.season = season
    ShowFacts(season, "Last/Facts", {
        {"RANKED_MATCHES", last.race_times},
        {"RANKED_WINS", last.win_times},
        {"RANKED_BEST_GRADE", Text(best.title)},
    })
    season:After(SECONDS_OF_STARS, function() season:SetShown("Middle/Middle/ButtonOK", true) end)
end

return Ranked
