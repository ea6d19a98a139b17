// The lessons of the practice court, each from its card in the hall and back there.
#include <gtest/gtest.h>

#include "base/Format.h"
#include "client/account/MainPlayer.h"
#include "client/halltables/PractiseConfig.h"
#include "client/practice/match/Engine.h"
#include "client/practice/match/PractiseBehaviour.h"
#include "client/session/Client.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/play/Scenes.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Pupil.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

constexpr uint32_t kMove = 10001, kPass = 10002, kRules = 10003, kShoot = 10004, kLayup = 10008, kBlock = 10009,
                   kRebound = 10010, kSkill = 20002;

class drills : public testing::Test {
protected:
    drills() {
        LogIn(client);
        OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    }

    static bool IsInHall() { return Scenes::Instance().active() == "Hall"; }

    void Begin(uint32_t id) {
        client.RunUntilGone(In("UISwitchLoading"));
        client.Tap(Format("Drills/Drill{0}/Widget", id));
        client.RunUntil(Pupil::Lesson, 30, "the lesson");
    }

    void LearnToTheResult() {
        pupil.LearnUntil([this] { return client.IsShown(In("GoodsAcquirePopup")) || IsInHall(); }, 180, "the result");
    }

    void AwaitCourt() {
        client.RunUntilScene("Hall", 30);
        client.RunUntilShown(In("UIPracticeCourt"));
    }

    // One without objectives has none.
    void CloseResult(uint32_t id, const std::string& verdict) {
        client.RunUntilGone(In("UISwitchLoading"));
        const bool hasObjectives = ConfigManager::GetConfig<PractiseConfig>()->GetConfig(id)->num_total > 0;
        ASSERT_EQ(client.IsShown(In("PractiseResult")), hasObjectives);
        if (!hasObjectives) return;
        client.Picture(Format("drill_{0}_{1}", id, verdict.substr(0, 3)));
        EXPECT_EQ(client.TextOf(In("PractiseResult", "Window/Result")), verdict);
        client.Tap(In("PractiseResult", "Window/OK"));
    }

    void Pass(uint32_t id) {
        const uint32_t gold = MainPlayer::Instance().Gold();
        Begin(id);
        client.Run(2);
        client.Picture(Format("drill_{0}", id));
        LearnToTheResult();
        client.Run(1);
        client.Picture(Format("drill_{0}_award", id));
        client.Tap(In("GoodsAcquirePopup", "Window/OK"));
        AwaitCourt();
        CloseResult(id, "Passed!");
        EXPECT_TRUE(MainPlayer::Instance().IsPractiseCompleted(id));
        EXPECT_GT(MainPlayer::Instance().Gold(), gold);
    }

    // He listens well, and then does only this.
    void Fail(uint32_t id, const std::function<void()>& mistake) {
        const uint32_t gold = MainPlayer::Instance().Gold();
        Begin(id);
        pupil.LearnUntil([] { return !Pupil::Lesson()->in_tutorial(); }, 60, "the end of the explanation");
        client.RunUntil([&] { return IsInHall() || (mistake(), false); }, 180, "the result");
        pupil.thumbs().LetGo();
        AwaitCourt();
        CloseResult(id, "Not yet");
        EXPECT_FALSE(MainPlayer::Instance().IsPractiseCompleted(id));
        EXPECT_EQ(MainPlayer::Instance().Gold(), gold);
    }

    void LeaveByButton(uint32_t id) {
        Begin(id);
        client.Run(3);
        client.Tap(In("ButtonPause"));
        client.Tap(In("UIPause", "Window/Out"));
        AwaitCourt();
    }

    void FailPassAndLeave(uint32_t id, const std::function<void()>& mistake) {
        Fail(id, mistake);
        Pass(id);
        LeaveByButton(id);
    }

    // From where he stands, and far too long.
    void ShootLate() {
        const Player* const holder = Pupil::Lesson() ? Pupil::Lesson()->match->mCurScene->mBall()->m_owner() : nullptr;
        pupil.thumbs().Hold(holder && holder->index == 0 ? Command::Shoot : Command::None);
        if (holder && holder->index != 0) pupil.thumbs().Hold(Command::RequireBall);
    }

    TestClient client;
    Pupil pupil{client};
};

TEST_F(drills, Moving) {
    Pass(kMove);
    LeaveByButton(kMove);
}

TEST_F(drills, Passing) {
    FailPassAndLeave(kPass, [this] { ShootLate(); });
}

TEST_F(drills, Shooting) {
    FailPassAndLeave(kShoot, [this] { ShootLate(); });
}

TEST_F(drills, LayupsAndDunks) {
    FailPassAndLeave(kLayup, [this] { ShootLate(); });
}

TEST_F(drills, Blocking) {
    FailPassAndLeave(kBlock, [] {});
}

TEST_F(drills, Rebounding) {
    FailPassAndLeave(kRebound, [] {});
}

TEST_F(drills, TheRules) {
    Pass(kRules);
}

TEST_F(drills, TheSkill) {
    Begin(kSkill);
    client.Tap(In("UIGuide", "Button"));
    pupil.LearnUntil([this] { return client.IsShown("Window/goout_btn"); }, 60, "the praise");
    client.Picture("drill_skill");
    client.Tap("Window/goout_btn");
    client.RunUntilScene("Hall");
}

TEST_F(drills, TheGuidedOneOnOne) {
    client.Tap(In("UIPracticeCourt", "Duel"));
    RunUntilBegun(client);
    pupil.LearnUntil([] { return Client::Current()->mCurMatch()->curState() == MatchStateType::eOver; }, 400,
                     "the end");
    client.RunUntil([this] { return IsInHall() || client.IsShown(In("UIChallengeResult")); }, 30, "the way on");
}

TEST_F(drills, FreePractice) {
    client.Tap(In("UIPracticeCourt", "Free"));
    RunUntilPlaying(client);
    ScriptedPerson(client).PlayFor(20);
    client.Tap(In("ButtonPause"));
    client.Tap(In("UIPause", "Window/Out"));
    AwaitCourt();
}

}  // namespace
}  // namespace hc
