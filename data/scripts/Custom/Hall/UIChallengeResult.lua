-- The box score after a match. Native code creates this screen, then sets these fields: `pack` is the body of the
-- platform's response. `hasBoxScore` is false in modes that count only points. The other fields come from the match,
-- because the response may lack the statistics and the score, and have the same result for winners and losers.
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
local FAINT = "#3C5A68" -- the colour of zeros, so that the other numbers stand out
local ours, theirs = {ground = "#CDE8DD", tile = Look.teal}, {ground = "#FBD9C6", tile = Look.coral}
local OWN_GROUND = "#9ADBC8" -- the player's own line
local GAP = 24 -- between the teams, because their colours are equally bright

-- Returns whether the platform sends the players' levels. If so, a player without one is a computer player.
local function HasLevels(answer)
    for _, lines in ipairs{answer.home_data, answer.away_data} do
        for _, line in ipairs(lines) do
            if line.level > 0 then return true end
        end
    end
    return false
end

function Result:GiveUp()
    jumpToUI(self.answer and self.answer.league_type)
end

function Result:Start()
    -- This counts the defeats in a row, which a draw ends, too. It comes first, because every result must count, even if
    -- this screen fails, or the player never taps "Continue".
    self.needsAdvice = NewRoleManager.Instance:CheckShowStrategyEffect(self.hasWon or self.isDraw)
    self.answer = protobuf.decode(MsgID.ExitGameRespID, self.pack)
    if self.answer.home_score + self.answer.away_score == 0 then
        self.answer.home_score, self.answer.away_score = self.homeScore or 0, self.awayScore or 0
    end
    local we, they = "home", "away"
    if self.isAway then we, they = they, we end
    self:SetText("Verdict", Text(self.hasWon and "RESULT_WON" or self.isDraw and "MATCH_DRAW" or "RESULT_LOST"))
    self:Part("Verdict", "Label").colour = self.hasWon and Look.sun or Look.cream
    -- In a block storm, only the player's score is shown. The other score is no rival's, but the target that the player
    -- had to beat.
    local hasRival = self.answer.match_type ~= MatchType.MT_BLOCK_STORM
    local score = tostring(self.answer[we .. "_score"])
    self:SetText("Score", hasRival and score .. " : " .. self.answer[they .. "_score"] or score)

    self.hasLevels = HasLevels(self.answer)
    self:SetShown("Board", #self.answer.home_data + #self.answer.away_data > 0)
    self:FillColumns(self, "Board/Heads/", function(column) return Text(column[1]) end)
    for place in ipairs(columns) do self:Part("Board/Heads/" .. place, "Label").fontSize = 28 end
    self:AddSide(we, ours)
    local rivals = hasRival and self:AddSide(they, theirs) or {}
    self:Part("Board/Lines", "Grid"):LayOut()
    self:MoveDown(rivals)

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

-- Returns the new rows.
function Result:AddSide(name, look)
    local lines = self.answer[name .. "_data"]
    if not self.hasBoxScore then lines = {lines[1]} end -- in storm modes, a second player only throws the balls
    local score = #lines == 1 and self.answer[name .. "_score"]
    local rows = {}
    for place, line in ipairs(lines) do rows[place] = self:AddLine(line, score, look) end
    return rows
end

function Result:MoveDown(rows)
    if #rows == 0 then return end
    local board = self:Part("Board", "Sprite")
    board.height = board.height + GAP
    for _, row in ipairs(rows) do
        local place = row.transform.position
        row.transform.position = Vector3(place.x, place.y - GAP)
    end
end

function Result:AddLine(line, score, side)
    local row = self:Add("Board/Lines", "Hall/ScoreLine")
    local board = self:Part("Board", "Sprite")
    board.height = board.height + self:Part("Board/Lines", "Grid").cellHeight
    local name, icon = Look.Person(line.role_id)
    -- Shows a person's name, except in the career, where he plays all roles of his team.
    local isPerson = line.level > 0 or not self.hasLevels and line.name ~= ""
    local isNamed = isPerson and self.answer.league_type ~= LeagueType.LT_CAREER
    local isOwn = isNamed and line.acc_id == MainPlayer.Instance.AccountID
    row:SetText("Name", isNamed and Look.Name(line.name) or name)
    row:SetShown("Best", line.mvp == 1)
    row:Part(".", "Sprite").colour = isOwn and OWN_GROUND or side.ground
    row:Part("Portrait", "Sprite").colour = side.tile
    Look.Portrait(row, "Portrait", icon)
    self:FillColumns(row, "Figures/", function(column) return tostring(column[2](line, score)) end)
    return row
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
    TopPanelManager:Open("UIMatchResult"):Show(self.answer, self.hasWon, self.isDraw, self.needsAdvice)
    self:Close()
end

return Result
