// Tests each event that a tutorial step can wait for, and each action that it can give to computer players. Each of
// them has a short scene in a match with the test's own table.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "base/Text.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/match/PractiseBehaviour.h"
#include "client/practice/tutorial/PractiseStepConfig.h"
#include "client/practice/tutorial/RuleStates.h"
#include "matchcore/config/ConfigManager.h"
#include "tests/rig/Login.h"
#include "tests/rig/Pupil.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Makes a table from rows such as "column=value column=value".
std::string TableOf(const std::vector<std::string>& rows) {
    std::vector<std::map<std::string, std::string>> cells;
    std::set<std::string> columns;
    for (const std::string& row : rows) {
        cells.emplace_back();
        for (const std::string_view cell : Split(row, ' ')) {
            const auto parts = Split(cell, '=');
            if (parts.size() == 2) cells.back()[*columns.emplace(parts[0]).first] = ReplaceAll(parts[1], "|", "\\n");
        }
    }
    std::string text = "ID\tnext\tfail_next";
    for (const std::string& column : columns) text += '\t' + column;
    for (size_t i = 0; i < cells.size(); ++i) {
        text += Format("\r\n{0}\t{1}\t{1}", i + 1, i + 1 < cells.size() ? i + 2 : 0);
        for (const std::string& column : columns) text += '\t' + cells[i][column];
    }
    return text;
}

// The pupil is player 0, and has the ball at the free throw line. Player 1 is his team-mate. Player 2 is his opponent,
// far away.
const std::string kBegin = "game_begin=1 oppo=0-2|1";
const std::string kCourt = "end_cond=Wait:0.4 ball_owner=0 position=0:0,0,8|1:-4,0,8|2:6,0,5 orientation=0:Ring ";

class steps : public testing::Test {
protected:
    void Play(const std::vector<std::string>& rows) {
        LogIn(client);
        RunScript("jumpToFristMatch()");
        PractiseStepConfig::Steps& table = ConfigManager::GetConfig<PractiseStepConfig>()->steps;
        client.RunUntil([&] { return !table.empty(); }, 30, "the table");
        table.Clear();
        PractiseStepConfig::Read(TableOf(rows), table);
    }

    void RunUntilStep(size_t id) {
        client.RunUntil([id] { return Pupil::Step() && Pupil::Step()->ID >= id; }, 30, Format("the step {0}", id));
    }

    TestClient client;
};

TEST_F(steps, EachKindOfConditionHoldsWhenItShould) {
    using Act = std::function<void()>;
    const auto hold = [this](Key key, double seconds) -> Act {
        return [=, this] {
            client.SetKey(key, true);
            client.Run(seconds);
            client.SetKey(key, false);
        };
    };
    const Act tapCorner = [this] { client.Drag({20, 20}, {20, 20}, 0.1); };
    const Act feint = [&] { hold(Key::A, 0.4)(), client.Run(0.4), hold(Key::J, 0.04)(); };

    const std::string person = "behaviour=0:PlayerControl action=Move&Pass&Shoot ";
    const std::string loose = "ball_owner=-1 position=-1:-2,1,7 can_pick=1&2 ";
    const std::string shot = "behaviour=0:Shoot ";
    const std::string duel = "ball_owner=2 oppo=2-0|-1 position=0:0,0,8.9|2:0,0,7.9 orientation=0:Behind|2:Ring ";
    const std::string blockable = duel + "behaviour=2:Shoot end_cond=BlockTiming";
    const std::string rising = duel + "position=0:0,0,11.6|2:0,0,10.6 behaviour=2:Layup end_cond=EnterState:2,eLayup";
    const std::string block = "behaviour=0:Block|2:None must_block=true,Away";
    const std::string miss =
        "ball_owner=2 oppo=2-0|-1 position=0:-1,0,12|2:3.2,0,9.4 behaviour=2:Shoot must_goal=false "
        "shoot_solution=22,3 ";
    const std::string falling = miss + "end_cond=ReboundTiming:0";
    const std::string jump = "behaviour=0:Rebound";
    const std::string cross = person + "action=CrossOver position=0:0,0,8|2:0,0,9.5 orientation=0:Ring|2:Behind ";
    const std::string beaten = "EnterState:2,eCrossed|EnterState:2,eCrossedDown";

    const struct {
        std::string condition;
        bool holds;
        std::string cells{};
        std::string before{};  // an earlier step, which prepares the condition
        Act act{};
    } cases[] = {
        {"None", false},
        {"Wait:1", true},
        {"Wait:9", false},
        {"Wait:1", false, "fail_cond=Wait:1"},
        {"OnGround:0", true},
        {"OnGround:0", false, shot + "fail_cond=Wait:0.1", shot + "end_cond=ShootBall:0"},

        {"GrabBall:1", true, loose + "behaviour=1:PickBall"},
        {"GrabBall:0", false, loose + "behaviour=1:PickBall"},
        {"GrabBall:1", false, loose + "behaviour=1:PickBall can_pick=0"},
        {"CatchBall:1", true, "behaviour=0:Pass|1:Face2Mate"},
        {"CatchBall:0", false, "behaviour=0:Pass"},
        {"ShootBall:0", true, shot},
        {"ShootBall:2", false, shot},
        {"Goal", true, shot + "must_goal=true"},
        {"Goal", false, shot + "must_goal=false"},
        {"Goal", true, person + "must_goal=true fail_cond=", "", hold(Key::J, 0.2)},
        {"Goal", true, "position=0:0,0,10.6 behaviour=0:Layup must_goal=true"},
        {"EnterState:0,eDunk", true, "position=0:0,0,10.6 behaviour=0:Dunk"},
        {"HitGround", true, shot + "must_goal=false"},
        {"HitGround", false},

        {"ButtonPress:Pass", true, person, "", hold(Key::L, 0.2)},
        {"ButtonPress:Shoot", false, person, "", hold(Key::L, 0.2)},
        {"CatchBall:1", false, person + "action=Pass&-Pass", "", hold(Key::L, 0.2)},
        {"CatchBall:1", true, person + "time_scale=0", "", hold(Key::L, 0.2)},
        {"ButtonPress:Block", false, person + "action=Block time_scale=0"},
        {"ButtonRelease:Pass", false, person, "", hold(Key::L, 0.2)},
        {"DoubleDribble:0", true, person, "", feint},
        {"DoubleDribble:0", false, person, "", hold(Key::J, 0.04)},
        {"ShootBall:0", true, person, "", hold(Key::J, 0.04)},
        {"Wait:2", true, person + "fail_cond=ShootBall:0", "", hold(Key::J, 0.04)},
        {"ClickScreen", true, "voiceover=TUTORIAL_MOVE time_scale=0", "", tapCorner},
        {"ClickScreen", false, "voiceover=TUTORIAL_MOVE"},
        {"ClickScreenEffect", true, "screen_effect=GuideTip_5", "", tapCorner},
        {"ClickScreenEffect", false, "screen_effect=GuideTip_5"},

        {"InDist:0,false,Ring,5,true", true, "camera_target=Ring visible=-1:false"},
        {"InDist:0,false,Ring,4,true", false, "visible=-1:true"},
        {"InDist:0,false,Ring,4,false", true},
        {"InDist:0,true,1,4.1,true", true},
        {"InDist:0,true,2,4.1,true", false},
        {"InDist:2,true,0,2.1,true", true, loose + "position=-1:6,1,6 behaviour=2:PickRun2Target"},
        {"EnterArea:0,eFar", true, person, "", hold(Key::S, 1.5)},
        {"EnterArea:0,eFar", false, person + "zone_constrain=2PT", "", hold(Key::S, 1.5)},
        {"EnterArea:0,eFar", false, person + "action=Pass", "", hold(Key::S, 1.5)},
        {"EnterRow:0,0,1", true, "behaviour=0:Run2Basket"},
        {"EnterState:0,eStand", true, "behaviour=0:Run2Basket",
         "behaviour=0:Run2Basket end_cond=InDist:0,false,Ring,2,true"},
        {"EnterRow:0,0,1", false},
        {"ArriveAtPoint:2", true, "behaviour=2:Run2WayPoint(1)"},
        {"ArriveAtPoint:2", false, "behaviour=2:None fail_cond=Wait:0.5",
         "behaviour=2:Run2WayPoint(1) end_cond=Wait:0.2"},
        {"EnterState:1,eRequireBall", true, "behaviour=0:None|1:RequireBall"},
        {"EnterState:0,eRequireBall", false, "behaviour=0:None|1:RequireBall"},
        {beaten, true, cross + "must_cross=true", "", hold(Key::I, 0.2)},
        {beaten, false, cross, "", hold(Key::I, 0.2)},
        {"Defended:0", true, "position=0:0,0,8|2:5,0,9.5 behaviour=2:Defense"},
        {"Defended:0", false},
        {"Undefended:0", true},
        {"Undefended:2", false, "", duel + "end_cond=Wait:0.3"},

        {"BlockTiming", true, duel + "behaviour=2:Shoot"},
        {"BlockTiming", false, duel},
        {"BlockInArea:0,true", true, duel},
        {"BlockInArea:0,true", false},
        {"BlockInArea:0,false", true},
        {"Blocked:0,true", true, block, blockable},
        {"Blocked:0,true", false, "behaviour=0:Block|2:None", blockable},
        {"Blocked:0,false", true, "behaviour=0:Block|2:None", blockable},
        {"BlockTooLate:0,false", true, block, rising},
        {"BlockTooLate:0,true", false, block + " fail_cond=Wait:0.5", rising},
        {"BlockTooLate:0,true", true, block, duel + "behaviour=2:Shoot end_cond=Wait:1.3"},

        {"ReboundTiming:0", true, miss},
        {"ReboundTiming:1", false, miss},
        {"ReboundInArea:0,true", true, miss},
        {"ReboundInArea:1,true", false, miss},
        {"Rebound:0,true", true, "behaviour=0:PlayerControl action=Rebound time_scale=0", falling, hold(Key::J, 0.1)},
        {"Rebound:0,false", true, jump, falling},
        {"GrabBall:0", false, jump, falling},
        {"ReboundTooLate:0,false", true, jump, falling},
        {"ReboundTooLate:0,true", false, jump + " fail_cond=Wait:0.3", falling},

        {"EnterMatchState:eGoal", false, shot + "must_goal=true"},
        {"EnterMatchState:eGoal", true, shot + "must_goal=true goal_state=1"},
    };

    std::vector<std::string> rows;
    std::set<PractiseStepCondition> kinds;
    for (const auto& c : cases) {
        rows.insert(rows.end(), {kBegin, kCourt, "fail_cond=Wait:5 end_cond=Wait:0 " + c.before,
                                 Format("fail_cond=Wait:{0} end_cond={1} {2}", c.holds ? 8 : 4, c.condition, c.cells)});
        kinds.insert(StepCondition::Read(Split(c.condition, '|').front()).kind);
    }
    EXPECT_EQ(kinds.size(), EnumTable(PractiseStepCondition()).size());
    rows.push_back("end_cond=None");
    Play(rows);

    size_t id = 0;
    for (const auto& c : cases) {
        RunUntilStep(id += 4);
        if (c.act) client.Run(0.1), c.act();
        RunUntilStep(id + 1);
        EXPECT_EQ(client.log().Count(Format("End step:{0} Success:True", id)), c.holds)
            << c.condition << ' ' << c.cells;
    }
}

TEST_F(steps, InvalidTableCellIsReadAsFarAsPossible) {
    LogIn(client);
    for (const char* column : {"end_cond", "position", "objective"})
        client.log().ExpectError(Format("ID:1, Illegal format: {0}", column));
    client.log().ExpectError("Step key duplicated:1");
    PractiseStepConfig::Steps table;
    const std::string row =
        "end_cond=Wait:2|Bogus:1|Goal position=0:1,2|1:0.5,0,3 objective=X time_scale=fast ball_owner=me";
    PractiseStepConfig::Read(TableOf({row}) + "\r\n1\t7", table);

    ASSERT_EQ(table.size(), 1u);
    const PractiseStep& step = *table.Find(1u);
    EXPECT_EQ(step.next, 0u);
    EXPECT_EQ(step.endCondition.size(), 1u);
    EXPECT_FALSE(step.position.Contains(0));
    EXPECT_EQ(step.position.Find(1)->x, IM::Number::half);
    EXPECT_EQ(step.timeScale, 1);
    EXPECT_EQ(step.ballOwner, PractiseStep::kAsItIs);
}

TEST_F(steps, FailedStepWithoutNextStepEndsTutorial) {
    Play({kBegin, "fail_cond=Wait:1"});
    client.RunUntil([this] { return !client.servers().Heard(msg::MsgID::CreateStepInID).empty(); }, 30, "the end");
    client.RunUntilScene("Hall", 30);
}

TEST_F(steps, ShotClockStaysStoppedInStepsWithoutClocks) {
    // The second step lasts until the match has begun. In the last one, a shot touches the ring, and the opponent wins
    // the ball.
    Play({kBegin, "timing=1 end_cond=Wait:20", "ball_owner=1 end_cond=Wait:0.4", kCourt,
          "behaviour=0:Shoot|2:PickBall can_pick=2 must_goal=false end_cond=None"});
    RunUntilStep(3);
    const GameMatch& match = *Pupil::Lesson()->match;
    const GameTime& time = *match.m_gameTime;
    IM::Number least = time.MAX_COUNT24_TIME;
    bool hasTouchedRing = false;
    UBasketball& ball = *match.mCurScene->mBall();
    const Subscription touch = ball.onRimCollision.Add([&](UBasketball*) { hasTouchedRing = true; });
    const auto hasChangedHands = [&] {
        least = IM::Math::Min(least, time.m_count24Time());
        return hasTouchedRing && ball.m_owner() == match.playerMgr->GetPlayerByIndex(2);
    };
    client.RunUntil(hasChangedHands, 10, "the opponent's ball");
    client.Run(0.1);
    EXPECT_EQ(match.curState(), MatchStateType::ePlaying);
    EXPECT_EQ(IM::Math::Min(least, time.m_count24Time()), time.MAX_COUNT24_TIME);
}

TEST_F(steps, SparringPartnerShootsAndFetchesMissedBall) {
    using enum AIStateType;
    struct Brain : AISystem {
        using AISystem::AISystem;
        void _BuildAIState() override {
            _AddState(std::make_unique<AI_PractiseRule_Shoot>(*this));
            _AddState(std::make_unique<AI_PractiseRule_TraceBall>(*this));
            for (const auto type : {ePractiseRule_Idle, ePractiseRule_CheckBall})
                _AddState(std::make_unique<AIState>(*this, type));
        }
    };
    Play({kBegin, kCourt, "behaviour=0:None can_pick=0 must_goal=false end_cond=None"});
    RunUntilStep(3);
    GameMatch& match = *Pupil::Lesson()->match;
    Player& partner = *match.playerMgr->GetPlayerByIndex(0);
    partner.m_aiMgr = std::make_unique<Brain>(match, partner, ePractiseRule_Idle, 0);
    partner.m_aiMgr->Init();
    const auto reaches = [&](AIStateType state) {
        client.RunUntil([&] { return partner.m_aiMgr->m_curState()->m_eType == state; }, 15, EnumText(state));
    };
    partner.m_aiMgr->SetTransaction(ePractiseRule_Shoot);
    reaches(ePractiseRule_Shoot);
    reaches(ePractiseRule_Idle);
    EXPECT_FALSE(partner.m_bWithBall());
    partner.m_aiMgr->SetTransaction(ePractiseRule_TraceBall);
    reaches(ePractiseRule_CheckBall);
    EXPECT_TRUE(partner.m_bWithBall());
}

}  // namespace
}  // namespace hc
