-- Matches that count for nothing, and the drills.
local Court = Screen()

local FIRST_MATCH, SKILL_LESSON = 20001, 20002

local function Play(matchType, roles)
    GameSystem.Instance.mClient:CreateLocalGame(matchType, LeagueType.LT_PRACTISE, roles)
end

function Court:Awake()
    self:OnClick("Back", self.GoBack)
    self:OnClick("Team", function() Play(MatchType.MT_NORMAL, Club.Squad()) end)
    self:OnClick("Duel", function() Play(MatchType.MT_GAMEGUIDE1ON1, {MainPlayer.Instance.CaptainID}) end)
    self:OnClick("Free", function() Play(MatchType.MT_FREEPRACTICE, {MainPlayer.Instance.CaptainID}) end)
end

function Court:OnShow()
    local drills = PractiseConfig and GameSystem.Instance.PractiseConfig.configs or {}
    drills[FIRST_MATCH] = nil
    self:Fill("Drills", "Hall/DrillCard", SortedValues(drills), function(card, drill)
        card.gameObject.name = "Drill" .. drill.ID
        card:SetText("Name", drill.title)
        card:SetText("About", drill.intro)
        card:SetShown("Done", MainPlayer.Instance:IsPractiseCompleted(drill.ID))
        card:OnClick(".", function() self:StartDrill(drill.ID) end)
    end)
end

function Court:StartDrill(id)
    if id == SKILL_LESSON then
        return GameSystem.Instance.mClient:CreatePractiseGame(MatchType.MT_SKILLGUIDE, LeagueType.LT_PRACTISE, id, 0)
    end
    Rooms.AskForMatch(self, {
        match_type = MatchType.MT_SPECALTRIN,
        league_type = LeagueType.LT_PRACTISE,
        practise = {specil_train_practise_id = id},
    })
end

return Court
