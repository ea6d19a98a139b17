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
        { "next", true, function() return grades:GetNextGrade(score).score > score end },
        { "before the first", NONE, function() return grades:GetPrevGrade(0) end },
        { "the grade before", true, function() return grades:GetNextGrade(grades:GetPrevGrade(grades.MaxScore).score).score == grades.MaxScore end },
        { "next sub-section", true, function() return grades:GetNextSubSection(score).sub_section ~= mine.sub_section end },
        { "all between", true, function()
            local up, down = size(grades:GetGradeBetweenScores(0, grades.MaxScore)), size(grades:GetGradeBetweenScores(grades.MaxScore, 0))
            return up == down and up == size(grades.grades)
        end },
        { "by sub-section", true, function() return num(grades:GetGradeBySubSection(mine.sub_section).sub_section) == num(mine.sub_section) end },
        { "its award", mine.award_id, function() return grades:GetAwardIdBySubSec(mine.sub_section).award_id end },
        { "first of the section", mine.section, function() return grades:GetFirstGrade(mine.section).section end },
        { "first of the sub-section", mine.sub_section, function() return grades:GetFirstSubGrade(mine.sub_section).sub_section end },
        { "no section", NONE, function() return grades:GetFirstGrade(987654) end },
        { "stars", function(n) return num(n) > 0 end, function() return grades:GetMaxStarNum(mine.section) end },
        { "season", 1, function() return grades:GetSeason(1).season end },
        { "who may be invited", grades.inviteRange[mine.sub_section], function() return grades:GetInviteLimit(mine.sub_section) end },
        { "scream", true, function()
            local own = mine.sub_section
            return grades:GetProtectScreamScore(own + 1) > 0 and grades:GetAddStarScreamScore(own) > 0 and type(grades:GetShareBg(own)) == "string"
        end },
        { "score of bronze", function(n) return num(n) ~= nil end, function() return grades.MinBloodBronzeScore end },
        { "tour", true, function()
            local second = tour.grades[2]
            return tour:GetGrade(second.score).score == second.score and tour:GetPrevGrade(second.score).score == tour.grades[1].score
                and tour:GetNextGrade(second.score).score > second.score
        end },
        { "tour, a section", tour.grades[1].score, function() return tour:getGradeConfigByGrade(tour.grades[1].section).score end },
        { "tour, stars", 0, function() return tour:GetMaxStarNum(1) end, "no file fills them" },
        { "tour, season", 1, function() return tour:GetSeason(1).season end },
        { "tour, no section", NONE, function() return tour:getGradeConfigByGrade(-1) end },
        { "ladder", true, function()
            local level = ladder:GetLevelByScore(num(me.pvpLadderScore))
            return level.score_start <= me.pvpLadderScore and me.pvpLadderScore <= level.score_end and ladder:GetSeason(1).season == 1
        end },
        { "no such season", NONE, function() return ladder:GetSeason(987654) end },
        { "rewards of the ladder", NONE, function() return ladder:GetReward(1) end, "no file fills them" },
        { "a board's description", SOME, function() return game.RankConfig:GetConfig(zarn.proto.msg.RankType.RT_QUALIFYING_NEW, 0) end },
        { "asked last", 12345, function() me:SetRankDataLastTimeByType("mine", 12345) return me:GetRankDataLastTimeByType("mine") end },
        { "never asked", -1, function() return me:GetRankDataLastTimeByType("never") end },
        { "ask", ANY, function() Wire.ask("UIRank", 2320, 2321, { { 1, 1 } }, function(answer) return answer[2][1] == 1 end) end },
        { "grade awards", { 4, 5 }, function()
            me:ResetQualifyingNewGrades({ 4, 5 })
            me:ResetQualifyingNewGrades(nil)
            return me.qualifying_new.grade_awards
        end, "none changes nothing" },
        { "a week's level", true, function()
            local id, level = first(game.WeekAwardConfigData:getWeekAwardLevelCfg())
            return game.WeekAwardConfigData:GetWeekAwardLevelByID(id).award == level.award
        end },
        { "runs of the race", { 2, 3 }, function()
            me.PvpRunTimes, me.PvpPointBuyTimes = 2, 3
            assert(me.RaceInfo.run_times == 2 and me.RaceInfo.reset_times == 3)
            return { me.PvpRunTimes, me.PvpPointBuyTimes }
        end },
        { "level's limits", true, function()
            local team = game.TeamLevelConfigData
            local level, row = first(team.TeamLevelDatas)
            return team:GetMaxExp(level) == row.exp and (team:GetUnLockdata(level) ~= nil) == (#row.unlock_icon > 0)
                and (team:GetTeamLevelDataWithReward(level) ~= nil) == (row.award_id ~= 0)
        end },
        { "clubs", true, function()
            local crest, grade = game.CorpsIconInfoConfig.CorpsIconInfos[1], game.CorpsGradeConfig.CorpsGradeInfos[1]
            local awards = game.CorpsGradeConfig
            return game.CorpsIconInfoConfig:GetCorpsIconInfoByID(crest.id).icon == crest.icon
                and size(awards:GetCorpsTaskAwardsByGrade(grade.grade)) == size(grade.task_awards_num)
                and size(awards:GetCorpsPartyAwardsByGrade(grade.grade)) == size(grade.party_awards_num)
                and size(awards:GetCorpsSignAwardsByGrade(grade.grade)) == size(grade.sign_awards_num)
        end },
    })
end

return Rank
