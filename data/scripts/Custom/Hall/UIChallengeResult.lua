-- The box score after a match. Native code creates this screen, then sets `pack` and `hasBoxScore`. `pack` is the body
-- of the platform's response. `hasBoxScore` is false in modes that count only points.
local Result = Screen()

-- The columns: the key of the heading, and a function that returns a player's value. In one-on-one modes, a player's
-- points are the `score` of his side, because each of these modes has its own value for a basket.
local columns = {
    {"MATCH_STAT_POINTS", function(line, score) return score or 2 * line.two_score + 3 * line.three_score end},
    {"MATCH_STAT_REBOUNDS", function(line) return line.rebound end},
    {"MATCH_STAT_ASSISTS", function(line) return line.assist end},
    {"MATCH_STAT_BLOCKS", function(line) return line.block end},
    {"RESULT_STEALS", function(line) return line.steal end},
}
local FAINT = "#456472" -- the colour of zeros, so that the other numbers stand out
local ours, theirs = {ground = "#CDE8DD", tile = Look.teal}, {ground = "#FBD9C6", tile = Look.coral}

local function IsAway(answer)
    for _, line in ipairs(answer.away_data) do
        if line.acc_id == MainPlayer.Instance.AccountID then return true end
    end
    return false
end

function Result:GiveUp()
    jumpToUI(self.answer and self.answer.league_type)
end

function Result:Start()
    self.answer = protobuf.decode(MsgID.ExitGameRespID, self.pack)
    local we, they = "home", "away"
    if IsAway(self.answer) then we, they = they, we end
    local hasWon = self.answer.result == ErrorID.SUCCESS
    local isLevel = self.answer.home_score == self.answer.away_score
    self:SetText("Verdict", Text(hasWon and "RESULT_WON" or isLevel and "MATCH_DRAW" or "RESULT_LOST"))
    self:Part("Verdict", "Label").colour = hasWon and Look.sun or Look.cream
    -- In a block storm, only the player's score is shown. The other score is no rival's, but the target that the player
    -- had to beat.
    local hasRival = self.answer.match_type ~= MatchType.MT_BLOCK_STORM
    local score = tostring(self.answer[we .. "_score"])
    self:SetText("Score", hasRival and score .. " : " .. self.answer[they .. "_score"] or score)

    self:FillColumns(self, "Board/Heads/", function(column) return Text(column[1]) end)
    for place in ipairs(columns) do self:Part("Board/Heads/" .. place, "Label").fontSize = 28 end
    self:AddSide(we, ours)
    if hasRival then self:AddSide(they, theirs) end
    self:Part("Board/Lines", "Grid"):LayOut()

    self:OnClick("Share", self.Share)
    self:OnClick("Continue", self.Continue)
end

function Result:FillColumns(view, path, textOf)
    local shown = self.hasBoxScore and columns or {[#columns] = columns[1]}
    for place = 1, #columns do
        local text = shown[place] and textOf(shown[place]) or ""
        view:SetText(path .. place, text)
        view:Part(path .. place, "Label").colour = text == "0" and FAINT or Look.ink
    end
end

function Result:AddSide(name, look)
    local lines = self.answer[name .. "_data"]
    if not self.hasBoxScore then lines = {lines[1]} end -- in storm modes, a second player only throws the balls
    local score = #lines == 1 and self.answer[name .. "_score"]
    for _, line in ipairs(lines) do self:AddLine(line, score, look) end
end

function Result:AddLine(line, score, side)
    local row = self:Add("Board/Lines", "Hall/ScoreLine")
    local board = self:Part("Board", "Sprite")
    board.height = board.height + self:Part("Board/Lines", "Grid").cellHeight
    local name, icon = Look.Person(line.role_id)
    -- Shows a person's name, except in the career, where he plays all roles of his team. Computer players have level 0.
    local isPerson = line.level > 0 and self.answer.league_type ~= LeagueType.LT_CAREER
    row:SetText("Name", isPerson and line.name or name)
    row:SetShown("Best", line.mvp == 1)
    row:Part(".", "Sprite").colour, row:Part("Portrait", "Sprite").colour = side.ground, side.tile
    Look.Portrait(row, "Portrait", icon)
    self:FillColumns(row, "Figures/", function(column) return tostring(column[2](line, score)) end)
end

-- Shares a screenshot, without the buttons. The screenshot contains only widgets and not the court, so the box score
-- gets a background.
function Result:Share()
    local function pose(isPosing)
        for _, name in ipairs{"Share", "Continue"} do self:SetShown(name, not isPosing) end
        self:SetShown("Ground", isPosing)
    end
    pose(true)
    require("Custom/Common/Services").ShareScreen(function()
        if IsAlive(self.gameObject) then pose(false) end
    end)
end

function Result:Continue()
    TopPanelManager:Open("UIMatchResult"):Show(self.answer)
    self:Close()
end

return Result
