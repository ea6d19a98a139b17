// Tests the hints "Hold Shoot!", "Hold Guard!" and "Hold Chase!", which explain that a tap isn't enough.
#include <gtest/gtest.h>

#include "client/account/AccountHelpers.h"
#include "client/account/MainPlayer.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/views/MatchView.h"
#include "client/views/readouts/AssistTipView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/Stamina.h"
#include "tests/rig/Matches.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using msg::MatchType;

class HoldHints : public testing::Test {
protected:
    HoldHints() {
        SkipToHall(client);
        ShortenWayToHall(client);
    }

    // Starts the next match, and plays until he can shoot.
    void Begin(MatchType type) {
        if (CurrentMatch()) MatchMsgCenter::Instance().OptionExitMatch();
        client.RunUntilScene("Hall");
        const GameMatch& match = StartOfflineMatch(client, {.type = type, .seconds = 600});
        if (type != MatchType::MT_BULLFIGHT) return TakeBall();
        const auto throws = [&] { return match.curState() == MatchStateType::eFreeThrowStart && me().m_bWithBall(); };
        ScriptedPerson(client).PlayUntil(throws, 60, "the free throw");
        client.Run(0.1);  // until the button is shown
    }

    static Player& me() { return *MatchView::Current()->mainRole(); }

    // Gives him the ball, in front of the basket. Nobody else moves.
    void TakeBall() {
        const GameMatch& match = *CurrentMatch();
        ScriptedPerson(client).PlayUntil([&] { return match.curState() == MatchStateType::ePlaying; }, 60, "play");
        for (Player* player : *match.playerMgr) {
            if (player != &me()) player->set_operMode(PlayerOperMode::None);
        }
        UBasketball& ball = *match.mCurScene->mBall();
        if (ball.m_owner()) ball.m_owner()->DropBall();
        me().m_team->m_role = MatchRole::eOffense;
        me().rivalTeam()->m_role = MatchRole::eDefense;
        me().GrabBall(&ball, false);
        match.m_ruler->set_m_toCheckBallTeam(nullptr);
        me().set_position(IM::Vector3::forward * IM::Number::FromInt(7));
        me().m_bMovedWithBall = false;
        me().m_StateMachine->SetState(PlayerStateType::eHold, true);
        client.Run(0.1);  // until the button is shown
    }

    // Returns whether the hint appears.
    bool Press(Key key, double seconds, std::string_view hint) {
        client.SetKey(key, true);
        client.Run(seconds);
        client.SetKey(key, false);
        client.Run(0.4);
        const bool isShown = client.IsShown(hint);
        client.Run(1.2);
        EXPECT_FALSE(client.IsShown(hint));
        return isShown;
    }
    bool Shoot(double seconds) { return Press(Key::J, seconds, "Hold Shoot!"); }
    bool Guard(double seconds) { return Press(Key::K, seconds, "Hold Guard!"); }
    // Throws the ball away first.
    bool Chase() {
        me().DropBall();
        CurrentMatch()->mCurScene->mBall()->set_initPos({IM::Number::FromInt(-7), IM::Number::one, IM::Number::one});
        client.Run(0.1);
        return Press(Key::L, 0.1, "Hold Chase!");
    }

    // Gives the ball to a rival.
    void LoseBall() {
        (*me().rivalTeam()->begin())->GrabBall(CurrentMatch()->mCurScene->mBall(), false);
        me().m_team->m_role = MatchRole::eDefense;
        me().rivalTeam()->m_role = MatchRole::eOffense;
        client.Run(0.1);
    }

    TestClient client;
};

// Each match begins anew, also for somebody who has held Shoot in the match before.
TEST_F(HoldHints, ShootIsExplainedFromSecondTapUntilItIsHeld) {
    for (const MatchType type : {MatchType::MT_NORMAL, MatchType::MT_BULLFIGHT, MatchType::MT_MASSBALL,
                                 MatchType::MT_GRABZONE, MatchType::MT_NORMAL}) {
        Begin(type);
        MainPlayer::Instance().set_Level(20);
        std::vector<bool> isTold;
        for (int tap = 0; tap < 3; ++tap) isTold.push_back(Shoot(0.1));
        EXPECT_EQ(isTold, (std::vector{false, true, true})) << static_cast<int>(type);
        EXPECT_FALSE(Shoot(0.7));
    }
    for (int feint = 0; feint < 3; ++feint) {
        TakeBall();
        EXPECT_FALSE(Shoot(0.1));
    }
}

TEST_F(HoldHints, LayupCountsOnlyIfShootIsHeld) {
    for (const double seconds : {0.1, 0.4}) {
        Begin(MatchType::MT_NORMAL);
        EXPECT_FALSE(Shoot(0.1));
        me().m_inputDispatcher->DisableCommand(Command::Shoot);  // otherwise, chance decides between a shot and a layup
        me().m_bMovedWithBall = false;
        client.SetKey(Key::W, true);
        client.RunUntil([] { return me().position().z > IM::Number::FromInt(10); }, 2, "the basket");
        EXPECT_FALSE(Shoot(seconds));
        EXPECT_FALSE(me().m_bWithBall());
        client.SetKey(Key::W, false);
        me().m_inputDispatcher->CancelDisableCommand(Command::Shoot);
        client.Run(2);
        TakeBall();
        EXPECT_EQ(Shoot(0.1), seconds < 0.3);
    }
}

// A slow tap may just outlast the wind-up. The ball leaves his hands much too early.
TEST_F(HoldHints, TapThatBecomesShotIsNoHold) {
    Begin(MatchType::MT_NORMAL);
    EXPECT_FALSE(Shoot(0.1));
    EXPECT_FALSE(Shoot(0.2));
    EXPECT_FALSE(me().m_bWithBall());
    TakeBall();
    EXPECT_TRUE(Shoot(0.1));
}

// He may be too tired, or must first take the ball behind the three-point line.
TEST_F(HoldHints, HoldingShootInVainDoesntCount) {
    for (const bool isTired : {false, true}) {
        Begin(MatchType::MT_NORMAL);
        if (isTired) {
            me().m_stamina->m_curStamina = IM::Number::zero;
        } else {
            CurrentMatch()->m_ruler->set_m_toCheckBallTeam(me().m_team);
        }
        EXPECT_FALSE(Shoot(0.7));
        EXPECT_TRUE(me().m_bWithBall());
        me().m_stamina->ResetStamina();
        me().set_position(IM::Vector3::forward);  // behind the line
        client.Run(0.1);
        TakeBall();
        EXPECT_FALSE(Shoot(0.1));
        EXPECT_TRUE(Shoot(0.1)) << isTired;
    }
}

// Beginners are told each time that they tap Guard or Chase. While the stick rests, a tap on Guard is enough.
TEST_F(HoldHints, GuardIsExplainedToEverybodyButChaseOnlyToBeginners) {
    for (const uint32_t level : {20, 1, 20}) {
        Begin(MatchType::MT_NORMAL);
        MainPlayer::Instance().set_Level(level);
        const bool isBeginner = level == 1;
        EXPECT_EQ(Chase(), isBeginner);
        LoseBall();
        EXPECT_EQ(Guard(0.1), isBeginner);
        client.SetKey(Key::S, true);
        EXPECT_TRUE(Guard(0.1));
        EXPECT_TRUE(Guard(0.1));
        EXPECT_FALSE(Guard(0.5));
        EXPECT_EQ(Guard(0.1), isBeginner);
        client.SetKey(Key::S, false);
    }
}

TEST_F(HoldHints, PlayerCanDisableThem) {
    CommonFunction::PreferSetInt(AssistTipView::PREF_NAME, 1);
    Begin(MatchType::MT_NORMAL);
    for (int tap = 0; tap < 3; ++tap) EXPECT_FALSE(Shoot(0.1));
    EXPECT_FALSE(Chase());
    LoseBall();
    EXPECT_FALSE(Guard(0.1));
}

// Both texts have the same place.
TEST_F(HoldHints, HintAndWarningDontOverlap) {
    Begin(MatchType::MT_NORMAL);
    Shoot(0.1);
    const auto tire = [] { me().Notify(&IPlayerListener::OnInsufficientStamina); };
    const auto isTired = [&] { return client.IsShown("Too tired!"); };
    tire();
    EXPECT_TRUE(isTired());
    client.SetKey(Key::J, true);
    client.Run(0.1);
    client.SetKey(Key::J, false);
    client.RunUntilShown("Hold Shoot!", 0.5);
    EXPECT_FALSE(isTired());
    tire();
    EXPECT_FALSE(isTired());
    client.RunUntilGone("Hold Shoot!", 1.5);
    tire();
    EXPECT_TRUE(isTired());
}

// The words "Shoot or pass!" pulse in the same place after a feint. Without team-mates, they are only "Shoot!".
TEST_F(HoldHints, HintHidesPulsingWordsMeanwhile) {
    for (const MatchType type : {MatchType::MT_NORMAL, MatchType::MT_MASSBALL}) {
        const char* const words =
            type == MatchType::MT_NORMAL ? "TipgameInterface_text_lock" : "TipgameInterface_text_shoot";
        Begin(type);
        me().m_bMovedWithBall = true;
        Shoot(0.1);
        EXPECT_TRUE(client.IsShown(words));
        client.SetKey(Key::J, true);
        client.Run(0.1);
        client.SetKey(Key::J, false);
        client.RunUntilShown("Hold Shoot!", 0.5);
        const auto isOver = [&] {
            EXPECT_FALSE(client.IsShown("Hold Shoot!") && client.IsShown(words));
            return !client.IsShown("Hold Shoot!");
        };
        client.RunUntil(isOver, 1.5);
        client.RunUntilShown(words, 0.1);
    }
}

// The last word of the count-down stays for a moment after play has begun, in the same place.
TEST_F(HoldHints, HintAndPulsingWordsHideLastWordOfCountDown) {
    const std::string kCountDown = "UIBeginCounter(Clone)/Counter";
    Begin(MatchType::MT_NORMAL);
    for (const bool isGuarding : {true, false, true}) {
        LoseBall();
        CurrentMatch()->m_stateMachine->SetState(MatchStateType::eBegin);
        client.RunUntilShown(kCountDown + "/Number", 10);
        RunUntilPlaying(client);
        client.Run(0.1);
        EXPECT_TRUE(client.IsShown(kCountDown + "/Begin"));
        if (isGuarding) {
            client.SetKey(Key::K, true);
            client.Run(0.1);
            client.SetKey(Key::K, false);
            client.RunUntilShown("Hold Guard!", 0.1);
        } else {
            TakeBall();
            me().m_bMovedWithBall = true;
            me().m_StateMachine->SetState(PlayerStateType::eHold, true);
            client.RunUntilShown("TipgameInterface_text_lock", 0.1);
        }
        EXPECT_FALSE(client.IsShown(kCountDown));
        client.Run(2);
    }
}

}  // namespace
}  // namespace hc
