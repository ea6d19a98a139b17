-- The practice court: matches that don't count, and drills.
local Court = Screen()

local FIRST_MATCH, SKILL_LESSON = 20001, 20002

-- Maps the id of each drill to its sign: the background, and the icon's atlas and name. The icon is the stick or the
-- button that the drill teaches. For the drill about the rules it is a book.
local MATCH = "Atlas/Match/MatchUI"
local signs = {
    [10001] = {"pad_ink", MATCH, "Stick"}, [10002] = {"pad_teal", MATCH, "Pass"},
    [10003] = {"pad_ink", "Atlas/icon/iconGoods", "book"}, [10004] = {"pad_coral", MATCH, "Shoot"},
    [10008] = {"pad_teal", MATCH, "FreeDunk"}, [10009] = {"pad_coral", MATCH, "Block"},
    [10010] = {"pad_coral", MATCH, "Rebound"}, [SKILL_LESSON] = {"pad_teal", MATCH, "FreeDunk"},
}

local function Play(matchType, roles)
    GameSystem.Instance.mClient:CreateLocalGame(matchType, LeagueType.LT_PRACTISE, roles)
end

function Court:Awake()
    self:OnClick("Back", self.GoBack)
    self:OnClick("Team", function() Play(MatchType.MT_NORMAL, Club.Squad()) end)
    self:OnClick("Duel", function() Play(MatchType.MT_GAMEGUIDE1ON1, {MainPlayer.Instance.CaptainID}) end)
    self:OnClick("Free", function() Play(MatchType.MT_FREEPRACTICE, {MainPlayer.Instance.CaptainID}) end)
end

function Court:OnShow(_, params)
    local drills = GameSystem.Instance.PractiseConfig.configs
    drills[FIRST_MATCH] = nil
    self:Fill("Drills", "PractiseItem", SortedValues(drills), function(card, drill)
        card.gameObject.name = "Drill" .. drill.ID
        local item = card:Part(".", "PractiseItem")
        item.practise_id = drill.ID
        item.completed = MainPlayer.Instance:IsPractiseCompleted(drill.ID)
        item.onEnter = function() self:StartDrill(drill.ID) end
        local sign = signs[drill.ID]
        card:SetShown("Widget/Sign", sign)
        if not sign then return end
        card:SetSprite("Widget/Sign", sign[1])
        local icon = card:Part("Widget/Sign/Icon", "Sprite")
        icon.atlas, icon.spriteName = sign[2], sign[3]
    end)
    if params and params.outcome then self:ShowOutcome(params.outcome) end
end

function Court:ShowOutcome(outcome)
    local popup = TopPanelManager:Open("PractiseResult")
    local close = self:AtEnd(function()
        if IsAlive(popup.gameObject) then popup:Close() end
    end)
    local result = popup:Part(".", "PractiseResult")
    result.practise_id = outcome.id
    result.completed = MainPlayer.Instance:IsPractiseCompleted(outcome.id)
    result.states = outcome.states
    result.num_complete = outcome.count
    -- Hides the award of a completed drill, because another popup has already shown it.
    popup:SetShown("Window/Bonus", not result.completed)
    if result.completed then popup:Part("Window/Signals").transform.position = Vector3(0, 10) end
    result.onOK, result.onClose = close, close
    result.onRestart = function()
        close()
        self:StartDrill(outcome.id)
    end
end

function Court:StartDrill(id)
    if id == SKILL_LESSON then
        Scene.comesFrom = "UIPracticeCourt" -- otherwise this lesson leads back to the hall's main screen
        return GameSystem.Instance.mClient:CreatePractiseGame(MatchType.MT_SKILLGUIDE, LeagueType.LT_PRACTISE, id, 0)
    end
    Rooms.AskForMatch(self, {
        match_type = MatchType.MT_SPECALTRIN,
        league_type = LeagueType.LT_PRACTISE,
        practise = {specil_train_practise_id = id},
    })
end

return Court
