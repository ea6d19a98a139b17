-- The box score. Native code makes this screen, and then sets `pack`: the platform's answer.
local Result = Screen()

local columns = {
    {"MATCH_STAT_POINTS", function(line) return 2 * line.two_score + 3 * line.three_score end},
    {"MATCH_STAT_REBOUNDS", function(line) return line.rebound end},
    {"MATCH_STAT_ASSISTS", function(line) return line.assist end},
    {"MATCH_STAT_BLOCKS", function(line) return line.block end},
    {"RESULT_STEALS", function(line) return line.steal end},
}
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
    self:SetText("Score", self.answer[we .. "_score"] .. " : " .. self.answer[they .. "_score"])

    for place, column in ipairs(columns) do
        self:Part("Board/Heads/" .. place, "Label").fontSize = 28
        self:SetText("Board/Heads/" .. place, Text(column[1]))
    end
    for _, line in ipairs(self.answer[we .. "_data"]) do self:AddLine(line, ours) end
    for _, line in ipairs(self.answer[they .. "_data"]) do self:AddLine(line, theirs) end
    self:Part("Board/Lines", "Grid"):LayOut()

    self:OnClick("Share", function() require("Custom/Common/Services").ShareScreen() end)
    self:OnClick("Continue", self.Continue)
end

function Result:AddLine(line, side)
    local row = self:Add("Board/Lines", "Hall/ScoreLine")
    local name, icon = Look.Person(line.role_id)
    -- In a room every role has a person of its own.
    local isPerson = line.level > 0 and self.answer.league_type ~= LeagueType.LT_CAREER
    row:SetText("Name", isPerson and line.name or name)
    row:SetShown("Best", line.mvp == 1)
    row:Part(".", "Sprite").colour, row:Part("Portrait", "Sprite").colour = side.ground, side.tile
    Look.Portrait(row, "Portrait", icon)
    for place, column in ipairs(columns) do row:SetText("Figures/" .. place, tostring(column[2](line))) end
end

function Result:Continue()
    TopPanelManager:Open("UIMatchResult"):Show(self.answer)
    self:Close()
end

return Result
