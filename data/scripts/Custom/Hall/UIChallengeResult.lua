-- The box score. Native code makes this screen, and then sets `pack`, the platform's answer, and `hasBoxScore`: some
-- games count nothing but points.
local Result = Screen()

-- A basket is worth something else in each of the games for one, so there the points are the side's score.
local columns = {
    {"MATCH_STAT_POINTS", function(line, score) return score or 2 * line.two_score + 3 * line.three_score end},
    {"MATCH_STAT_REBOUNDS", function(line) return line.rebound end},
    {"MATCH_STAT_ASSISTS", function(line) return line.assist end},
    {"MATCH_STAT_BLOCKS", function(line) return line.block end},
    {"RESULT_STEALS", function(line) return line.steal end},
}
-- So many noughts would drown the numbers that count.
local FAINT = "#12384A50"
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
    -- In a block storm the rival's score is only what had to be passed.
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
    if not self.hasBoxScore then lines = {lines[1]} end -- a second one only throws the balls of a storm
    local score = #lines == 1 and self.answer[name .. "_score"]
    for _, line in ipairs(lines) do self:AddLine(line, score, look) end
end

function Result:AddLine(line, score, side)
    local row = self:Add("Board/Lines", "Hall/ScoreLine")
    local board = self:Part("Board", "Sprite")
    board.height = board.height + self:Part("Board/Lines", "Grid").cellHeight
    local name, icon = Look.Person(line.role_id)
    -- In a room every role has a person of its own.
    local isPerson = line.level > 0 and self.answer.league_type ~= LeagueType.LT_CAREER
    row:SetText("Name", isPerson and line.name or name)
    row:SetShown("Best", line.mvp == 1)
    row:Part(".", "Sprite").colour, row:Part("Portrait", "Sprite").colour = side.ground, side.tile
    Look.Portrait(row, "Portrait", icon)
    self:FillColumns(row, "Figures/", function(column) return tostring(column[2](line, score)) end)
end

-- Friends have no use for the buttons. And a picture holds no court, only widgets: so these get a ground of their own.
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
