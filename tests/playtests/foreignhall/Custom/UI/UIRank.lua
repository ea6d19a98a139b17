-- Grades, ladder, leaderboards, the week's awards.
local Rank = screen("UIRank")

function Rank:Show()
    local me, game = MainPlayer.Instance, GameSystem.Instance
    local grades, tour, ladder = game.qualifyingNewerConfig, game.qualifyingNewConfig, game.ladderConfig
    local score = num(me.QualifyingNewerScore)
    local mine = grades:GetGrade(score)
    run("Ranked", {
        { "my grade", SOME, function() return mine.title end },
        { "a score below all gives the first", true, function() return num(grades:GetGrade(0).sub_section) == num(grades.grades[1].sub_section) end },
        { "the highest", true, function() return num(grades:GetMRTGrade().sub_section) == num(grades.MaxSubSection) end },
        { "the lowest", true, function() return num(grades.MinSubSection) == num(grades.grades[1].sub_section) end },
        { "next", SOME, function() return grades:GetNextGrade(score) end },
        { "before the first", NONE, function() return grades:GetPrevGrade(0) end },
        { "the grade before", ANY, function() return grades:GetPrevGrade(grades.MaxScore) end },
        { "next section", SOME, function() return grades:GetNextSubSection(score) end },
        { "all between", true, function()
            local up, down = size(grades:GetGradeBetweenScores(0, grades.MaxScore)), size(grades:GetGradeBetweenScores(grades.MaxScore, 0))
            return up == down and up == size(grades.grades)
        end },
        { "by sub-section", true, function() return num(grades:GetGradeBySubSection(mine.sub_section).sub_section) == num(mine.sub_section) end },
        { "its award", SOME, function() return grades:GetAwardIdBySubSec(mine.sub_section) end },
        { "first of the section", SOME, function() return grades:GetFirstGrade(mine.section) end },
        { "first of the sub-section", SOME, function() return grades:GetFirstSubGrade(mine.sub_section) end },
        { "no section", NONE, function() return grades:GetFirstGrade(987654) end },
        { "stars", function(n) return num(n) > 0 end, function() return grades:GetMaxStarNum(mine.section) end },
        { "season", ANY, function() return grades:GetSeason(1) end },
        { "who may be invited", ANY, function() return grades:GetInviteLimit(mine.sub_section) end },
        { "scream", ANY, function() return { num(grades:GetProtectScreamScore(mine.sub_section)), num(grades:GetAddStarScreamScore(mine.sub_section)), grades:GetShareBg(mine.sub_section) } end },
        { "score of bronze", function(n) return num(n) ~= nil end, function() return grades.MinBloodBronzeScore end },
        { "tour", ANY, function() return { tour:GetGrade(100) ~= nil, tour:GetPrevGrade(100) ~= nil, tour:GetNextGrade(100) ~= nil, tour:GetSeason(1) ~= nil } end },
        { "tour, no section", NONE, function() return tour:getGradeConfigByGrade(-1) end },
        { "ladder", ANY, function() return { ladder:GetLevelByScore(num(me.pvpLadderScore)) ~= nil, ladder:GetSeason(1) ~= nil } end },
        { "no such season", NONE, function() return ladder:GetSeason(987654) end },
        { "a board's description", ANY, function() return game.RankConfig:GetConfig(zarn.proto.msg.RankType.RT_QUALIFYING_NEW, 0) end },
        { "asked last", 12345, function() me:SetRankDataLastTimeByType("mine", 12345) return me:GetRankDataLastTimeByType("mine") end },
        { "never asked", -1, function() return me:GetRankDataLastTimeByType("never") end },
        { "ask", ANY, function() Wire.ask("UIRank", 2320, 2321, { { 1, 1 } }, function(answer) Rank.result = answer[1] end) end },
        { "grade awards", ANY, function() me:ResetQualifyingNewGrades(nil) end },
        { "week's levels", function(n) return n >= 0 end, function() return size(game.WeekAwardConfigData:getWeekAwardLevelCfg()) end },
        { "a week's level", ANY, function() return game.WeekAwardConfigData:GetWeekAwardLevelByID(1) end },
        { "points of the matches", ANY, function() return { num(me.PvpRunTimes), num(me.PvpPointBuyTimes) } end },
        { "points set", ANY, function() me.PvpRunTimes = me.PvpRunTimes me.PvpPointBuyTimes = me.PvpPointBuyTimes end },
        { "level's limits", ANY, function()
            local team = game.TeamLevelConfigData
            return { num(team:GetMaxExp(1)), team:GetUnLockdata(1) ~= nil, team:GetTeamLevelDataWithReward(1) ~= nil }
        end },
        { "clubs", ANY, function() return { game.CorpsIconInfoConfig:GetCorpsIconInfoByID(1) ~= nil, game.CorpsGradeConfig:GetCorpsTaskAwardsByGrade(1) ~= nil } end },
    })
end

return Rank
