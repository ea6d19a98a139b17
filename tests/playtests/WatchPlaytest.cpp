// Watches a match with all its views frame by frame. The views must show what the engine plays, and must not change it.
#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <map>
#include <set>
#include <vector>

#include "client/app/MatchPresenter.h"
#include "client/common/GlobalConst.h"
#include "client/resources/pools/ObjectPoolManager.h"
#include "client/session/Client.h"
#include "client/session/match/GameMsgSender.h"
#include "client/session/match/MatchReplayer.h"
#include "client/ui/SceneManager.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/cameras/UCamZoomMgr.h"
#include "client/views/court/BallClaim.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/actions/Block.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "schema/msg/MatchData.h"
#include "stage/objects/World.h"
#include "stage/play/ClipPlayer.h"
#include "stage/render/Camera.h"
#include "stage/render/MeshRenderer.h"
#include "tests/rig/GoalShows.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

constexpr float kMoment = 0.4f;  // seconds in which the shown ball reaches a new holder from up to 4 m away
constexpr float kFastestBall = 35;

// The largest value of a measurement, and when it occurred.
struct Worst {
    float value = 0;
    std::string when;

    void Note(float now, const GameMatch& match, const Player* player = nullptr) {
        if (now <= value) return;
        value = now;
        when = Format("{0:F2} in turn {1}, ball {2}, player {3}", now, match.curTurnID,
                      match.mCurScene->mBall()->m_ballState(),
                      player ? player->m_StateMachine->curStateType() : PlayerStateType{});
    }
};

// Measures the speed of the ball on the screen while nobody carries it. A leap counts as a very high speed. A player
// carries the ball once he has had it for kMoment seconds.
class BallWatcher {
public:
    explicit BallWatcher(const GameMatch& match) : m_match(match) {}

    Vector3 place() const {
        return MatchView::Current()->sceneView()->GetBallViewOwner()->sceneObject()->transform.position();
    }
    void Look() {
        const Vector3 before = std::exchange(m_place, place());
        const float seconds = World::Instance().time().seconds();
        const UBasketball& ball = *m_match.mCurScene->mBall();
        const bool isSame = std::exchange(m_holder, ball.m_owner()) == ball.m_owner();
        m_claim = FindClaim(ball, m_claim);
        m_seconds = isSame && (m_holder || !m_claim) ? m_seconds + seconds : 0;
        const bool wasInPlay = std::exchange(m_isInPlay, m_match.curState() == MatchStateType::ePlaying);
        if (m_isInPlay && wasInPlay && !isCarried()) speed.Note(Distance(before, m_place) / seconds, m_match);
    }
    bool isCarried() const { return m_holder && m_seconds >= kMoment; }
    bool isFree() const { return !m_holder && m_seconds >= kMoment; }
    // Returns true if somebody is about to block the ball while it is still in the shooter's hand.
    bool isAboutToBeBlocked() const {
        constexpr float kSoon = 0.17f;
        return m_holder && m_claim && m_claim->isOneHanded && m_claim->seconds < kSoon;
    }

    Worst speed;

private:
    const GameMatch& m_match;
    Vector3 m_place;
    const Player* m_holder = nullptr;
    std::optional<BallClaim> m_claim;
    float m_seconds = 0;  // seconds since the ball's holder changed; 0 while somebody is about to get a free ball
    bool m_isInPlay = false;
};

// Compares the screen with the engine in every frame of play. Takes a screenshot when a state occurs for the first
// time.
class Spectator {
public:
    Spectator(TestClient& client, GameMatch& match)
        : m_client(client), m_match(match), m_view(*MatchView::Current()), m_ball(*match.mCurScene->mBall()) {
        m_onRim = m_ball.onRimCollision.Add([this](UBasketball*) { m_hasHitRim = true; });
        m_onBlock = m_ball.onBlock.Add([this](UBasketball*) {
            m_framesSinceBlock = 0;
            m_isBlocked = true;
        });
    }

    void Look() {
        m_ballWatcher.Look();
        const MatchStateType state = m_match.curState();
        m_framesInState = std::exchange(m_state, state) == state ? m_framesInState + 1 : 0;
        if (m_framesInState == 0) m_ways.clear();  // players may have been turned during a camera cut
        if (state == MatchStateType::ePlaying && m_framesInState > 0) {
            MeasurePlayers();
            MeasureBall();
            MeasureFraming();
            PhotographPlay();
        }
        CountVanished();
        m_ballBefore = ballPlace();
        m_ballStateBefore = m_ball.m_ballState();
        PhotographShows();
    }

    const Worst& ballSpeed() const { return m_ballWatcher.speed; }
    Worst lag, turn, tilt, outOfHand, leap, offRim, ballLag, offBlock, offCatch;
    int frames = 0, withoutMe = 0, withoutBall = 0, withoutBasket = 0, shots = 0, rimHits = 0, blocks = 0, catches = 0;
    int framesOfDefence = 0, turnsBack = 0, vanished = 0;
    float sumOffCatch = 0;
    std::set<std::string> seen;

private:
    Vector3 ballPlace() const { return m_ballWatcher.place(); }

    void MeasurePlayers() {
        for (const Player* player : *m_match.playerMgr) {
            const PlayerView& view = *m_view.GetPlayerView(player->index);
            if (view.isPosing() || player->m_StateMachine->IsIn(PlayerStateType::eNone)) continue;
            constexpr float kTwoTurns = 0.1f;
            const float behind = Distance(view.transform()->position(), ToStage(player->position()));
            if (!IsCrowded(*player)) lag.Note(behind - kTwoTurns * ToFloat(player->velocity), m_match, player);

            const Vector3 way = view.transform()->forward();
            const Vector3 wayBefore = std::exchange(m_ways[player], way);
            if (wayBefore != Vector3::zero) turn.Note(Angle(wayBefore, way), m_match, player);

            const PlayerStateMachine& states = *player->m_StateMachine;
            const bool isOnHisFeet = states.IsIn(PlayerStateType::eRun) || states.IsIn(PlayerStateType::eStand);
            const Vector3 spine = view.model->head()->transform.position() - view.model->pelvis()->transform.position();
            if (isOnHisFeet) tilt.Note(Angle(spine, Vector3::up), m_match, player);
            MeasureDefender(*player, view.transform()->position());
        }
    }

    // Returns whether another player is less than a metre away. The shown player may then stand beside his position in
    // the engine. The engine lets players overlap, for example during a layup, a dunk or a rebound, but the views move
    // the shown players apart.
    bool IsCrowded(const Player& player) const {
        return std::ranges::any_of(*m_match.playerMgr, [&](const Player* other) {
            return other != &player && player.GetDistToOther(other) < IM::Number::one;
        });
    }

    // Counts players who vanish from one frame to the next after a goal. Players who make way for the scorer must fade
    // out, unless the camera cuts.
    void CountVanished() {
        for (const Player* player : *m_match.playerMgr) {
            const Renderer& skin =
                *m_view.GetPlayerView(player->index)->sceneObject()->Find("Skin")->GetComponent<Renderer>();
            const float left = skin.isOn() ? 1 - skin.material->value(Name("_Faded")).x : 0;
            const float before = std::exchange(m_left[player], left);
            vanished += m_state == MatchStateType::eGoal && left == 0 && before > 0.5f;
        }
    }

    // Counts the frames in which a defender is seen to reverse his direction. In the engine, a defender who is led by a
    // computer does this ten times a second as soon as he has reached his place. The views must not show it.
    void MeasureDefender(const Player& player, const Vector3& place) {
        Walk& walk = m_walks[&player];
        const Vector3 step = place - std::exchange(walk.place, place);
        if (player.m_StateMachine->IsIn(PlayerStateType::eDefense)) {
            ++framesOfDefence;
            turnsBack += Dot(step, walk.step) < 0;
        }
        if (step != Vector3::zero) walk.step = step;
    }

    void MeasureBall() {
        const Player* const owner = m_ball.m_owner();
        if (owner && m_ballWatcher.isCarried()) {
            const PlayerModel& model = *m_view.GetPlayerView(owner->index)->model;
            const auto distanceTo = [&](const SceneObject* bone) {
                return Distance(bone->transform.position(), ballPlace());
            };
            outOfHand.Note(std::min(distanceTo(model.ball()), distanceTo(model.catchBall())), m_match, owner);
        } else if (!owner && m_ballWatcher.isFree()) {
            // Only the distance over the floor counts, because the heights may differ. The shown ball leaves a hand at
            // the height of that hand, and a pass that nobody takes is shown on the ground.
            ballLag.Note(GameUtils::HorizonalDistance(ballPlace(), ToStage(m_ball.position())), m_match);
        }
        if (m_ball.m_shootSolution() && !m_ball.m_owner() && m_ballStateBefore == BallState::eUseBall) {
            ++shots;
            leap.Note(Distance(ballPlace(), m_ballBefore), m_match, m_ball.m_actor);
        }
        if (std::exchange(m_isBlocked, false)) MeasureBlock();
        if (std::exchange(m_owner, owner) != owner && owner) MeasureCatch(*owner);
        if (std::exchange(m_hasHitRim, false)) {
            ++rimHits;
            const Vector3 ring = ToStage(m_match.mCurScene->mBasket->m_rim.center);
            offRim.Note(Distance(ballPlace(), ring) - Distance(ToStage(m_ball.position()), ring), m_match);
        }
    }

    // Measures how far the shown ball is from the hand that blocks it. The engine's ball may be farther away. A block
    // out of a dunker's hand doesn't count, because that ball is out of reach.
    void MeasureBlock() {
        if (m_owner) return;
        for (const Player* player : *m_match.playerMgr) {
            const auto* const block = dynamic_cast<const PlayerState_Block*>(player->m_StateMachine->m_curState());
            if (!block || !block->m_success) continue;
            ++blocks;
            offBlock.Note(DistanceToHand(*player, "R Hand"), m_match, player);
        }
    }

    // Measures how far the shown ball is from the hands of a player who catches a rebound or picks up the ball. The
    // engine's ball may be farther away.
    void MeasureCatch(const Player& owner) {
        const PlayerStateType state = owner.m_StateMachine->curStateType();
        if (state != PlayerStateType::eRebound && state != PlayerStateType::ePickup) return;
        ++catches;
        const float distance = std::min(DistanceToHand(owner, "R Hand"), DistanceToHand(owner, "L Hand"));
        offCatch.Note(distance, m_match, &owner);
        sumOffCatch += distance;
    }

    float DistanceToHand(const Player& player, const char* hand) const {
        const PlayerModel& model = *m_view.GetPlayerView(player.index)->model;
        return Distance(ballPlace(), model.GetBone(hand)->transform.position());
    }

    void MeasureFraming() {
        // After a zoom or a change of the person's player, the camera has a second to reach its new position.
        const bool isAway =
            std::exchange(m_me, m_view.mainRole()) != m_view.mainRole() || m_view.m_cam->m_Zoom->m_bZoomState();
        m_framesSinceZoom = isAway ? 0 : m_framesSinceZoom + 1;
        if (m_framesSinceZoom < 30) return;
        const auto isOutside = [&](const Vector3& point) {
            const Vector3 at = m_view.m_cam->camera()->WorldToViewport(point);
            return at.z <= 0 || at.x < 0 || at.x > 1 || at.y < 0 || at.y > 1;
        };
        ++frames;
        withoutMe += isOutside(ToStage(m_view.mainRole()->position()) + Vector3::up);
        // A ball further away than this doesn't count, because the player couldn't reach it soon.
        constexpr float kNear = 7;
        withoutBall += Distance(ballPlace(), ToStage(m_view.mainRole()->position())) < kNear && isOutside(ballPlace());
        withoutBasket += isOutside(ToStage(m_match.mCurScene->mBasket->m_rim.center));
    }

    void PhotographPlay() {
        const BallState state = m_ball.m_ballState();
        const Player* const owner = m_ball.m_owner();
        m_framesInFlight = state == m_ballStateBefore ? m_framesInFlight + 1 : 0;
        if (state == BallState::eUseBall_Pass && m_framesInFlight == 7) Photograph("pass");
        if (state == BallState::eUseBall_Shoot && m_ball.m_pt == CoreConst::PT_3 && m_framesInFlight == 18)
            Photograph("three");
        if (state == BallState::eRebound && m_framesInFlight == 10) Photograph("rebound");
        if (owner && owner->m_StateMachine->IsIn(PlayerStateType::eDunk) && ballPlace().y > 3) Photograph("dunk");
        if (owner && owner == m_view.mainRole()->m_defenseTarget && m_framesInFlight == 25) Photograph("defence");
        if (owner && owner == m_view.mainRole() && m_framesInFlight == 25) Photograph("dribble");
        if (m_framesSinceBlock >= 0 && ++m_framesSinceBlock == 4) Photograph("block");
    }

    void PhotographShows() {
        const auto isPosing = [&](const Player* player) { return m_view.GetPlayerView(player->index)->isPosing(); };
        m_framesOfShow = std::ranges::any_of(*m_match.playerMgr, isPosing) ? m_framesOfShow + 1 : 0;
        if (m_framesOfShow == 45) Photograph("show_" + EnumText(m_state));
        if (m_framesInState == 40 && m_state != MatchStateType::ePlaying && m_framesOfShow == 0)
            Photograph(EnumText(m_state));
    }

    void Photograph(const std::string& moment) {
        if (seen.insert(moment).second) m_client.Picture("watch_" + moment);
    }

    TestClient& m_client;
    GameMatch& m_match;
    MatchView& m_view;
    UBasketball& m_ball;
    Subscription m_onRim, m_onBlock;
    MatchStateType m_state = MatchStateType::eNone;
    BallState m_ballStateBefore = BallState::eNone;
    BallWatcher m_ballWatcher{m_match};
    Vector3 m_ballBefore;
    int m_framesInState = 0, m_framesInFlight = 0, m_framesSinceZoom = 0, m_framesSinceBlock = -1;
    int m_framesOfShow = 0;
    const Player* m_me = nullptr;
    const Player* m_owner = nullptr;
    bool m_hasHitRim = false, m_isBlocked = false;
    struct Walk {
        Vector3 place, step;
    };
    std::map<const Player*, Walk> m_walks;
    std::map<const Player*, Vector3> m_ways;
    std::map<const Player*, float> m_left;  // how visible each player was in the last frame, from 0 to 1
};

// Keeps at least 30 seconds on the clock, for tests that wait for something that not every match has.
void HoldClock(GameMatch& match) {
    constexpr IM::Number kSoon = IM::Number::FromInt(30);
    IM::Number& left = match.m_gameTime->remainingTime;
    left = IM::Math::Max(left, kSoon);
}

TEST(watch, AWholeMatchIsShownAsTheEnginePlaysIt) {
    TestClient client;
    SkipToHall(client);
    GameMatch& match = StartOfflineMatch(client, {.seed = 10, .change = GiveGoalShows});
    client.RunUntil([&] { return match.mCurScene->mBall(); }, 1, "the ball");
    std::vector<Ref<SceneObject>> ofTheMatch;
    for (SceneObject* object : World::Instance().objects()) {
        if (!object->staysAcrossScenes) ofTheMatch.emplace_back(object);
    }
    ofTheMatch.emplace_back(MatchView::Current()->sceneView()->GetBallViewOwner()->sceneObject());

    {
        Spectator spectator(client, match);
        const auto watch = [&] {
            spectator.Look();
            LetComputerSteer(match);
            if (spectator.blocks == 0) HoldClock(match);
            return spectator.seen.contains("show_eOver");
        };
        client.RunUntil(watch, 3600, "the match's end");

        const auto expect = [&](const char* what, const Worst& worst, float limit) {
            client.Note(Format("{0}: {1}", what, worst.when));
            EXPECT_LT(worst.value, limit) << what << ": " << worst.when;
        };
        expect("metres further behind the engine than two turns", spectator.lag, 0.3f);
        expect("degrees that a body turns in a frame", spectator.turn, 75);
        expect("degrees from upright", spectator.tilt, 60);
        expect("metres out of the hand", spectator.outOfHand, 0.001f);
        expect("metres that a shot leaps", spectator.leap, 0.4f);
        expect("metres a second that the ball flies", spectator.ballSpeed(), kFastestBall);
        expect("metres further from the ring than the engine's ball at a hit", spectator.offRim, 0.6f);
        expect("metres of a free ball from the engine's", spectator.ballLag, 0.9f);
        // When a player blocks the ball or picks it up, the shown ball may be up to 0.5 m (block) or 0.4 m (pick-up)
        // from where the animation clip puts his hand (BallClaim::reach). Usually the hand moves to the ball, but
        // sometimes the arm is too short.
        constexpr float kWrist = 0.2f;
        expect("metres of the ball from the wrist that blocks it", spectator.offBlock, 0.5f + kWrist);
        expect("metres of the ball from the nearer wrist of who gets it", spectator.offCatch, 0.4f + kWrist);
        const float usual = spectator.sumOffCatch / spectator.catches;
        client.Note(Format("{0} catches, {1:F3} m from the wrist on average", spectator.catches, usual));
        EXPECT_LT(usual, kWrist);
        client.Note(Format(
            "{0} shots, {1} on the rim; of {2} frames {3} without me, {4} without the ball, {5} without the basket",
            spectator.shots, spectator.rimHits, spectator.frames, spectator.withoutMe, spectator.withoutBall,
            spectator.withoutBasket));
        const double turns = spectator.turnsBack * client.setup.framesPerSecond / spectator.framesOfDefence;
        client.Note(Format("a defender turns back {0:F1} times a second", turns));
        EXPECT_LT(turns, 1.5);
        EXPECT_EQ(spectator.vanished, 0);
        EXPECT_GT(spectator.rimHits, 0);
        EXPECT_GT(spectator.blocks, 0);
        EXPECT_GT(spectator.catches, 5);
        EXPECT_EQ(spectator.withoutMe, 0);
        EXPECT_LT(spectator.withoutBall, spectator.frames / 100);
        EXPECT_LT(spectator.withoutBasket, spectator.frames / 50);
    }

    Client::Current()->Reset();
    client.Run(3);
    EXPECT_EQ(ObjectPoolManager::Instance().TakenPaths(), std::vector<std::string>());
    SceneManager::Instance().ChangeScene(GlobalConst::SCENE_HALL);
    client.RunUntilScene(GlobalConst::SCENE_HALL);
    client.Run(0.1);
    for (const Ref<SceneObject>& object : ofTheMatch) EXPECT_FALSE(object) << object->path();
    for (const char* part : {"UIMatch(Clone)", "UIController(Clone)", "inGameInfoPanel", "circle(Clone)"}) {
        for (const SceneObject* top : World::Instance().objects()) EXPECT_FALSE(top->FindDeep(part)) << part;
    }
}

TEST(watch, BallNeverJumpsAtUnevenFrameRate) {
    for (const uint32_t seed : {5, 26}) {
        TestClient client;
        GameMatch& match = StartOfflineMatch(client, {.seconds = 60, .seed = seed});
        RunUntilPlaying(client);
        BallWatcher ball(match);
        float lowestPass = 1, lowestShot = 1;
        for (int frame = 0; match.curState() != MatchStateType::eOver; ++frame) {
            client.setup.framesPerSecond = frame % 20 == 0 ? 3.4 : frame % 3 == 0 ? 30 : 60;
            client.Frame();
            ball.Look();
            const UBasketball& flying = *match.mCurScene->mBall();
            const bool isPassed = flying.m_ballState() == BallState::eUseBall_Pass;
            const bool isShot = flying.m_ballState() == BallState::eUseBall_Shoot && !flying.m_owner();
            if (isPassed) lowestPass = std::min(lowestPass, ball.place().y);
            if (isShot) lowestShot = std::min(lowestShot, ball.place().y);
            LetComputerSteer(match);
        }
        client.Note("metres a second that the ball flies: " + ball.speed.when);
        client.Note(Format("a pass comes down to {0:F2} m, a shot begins at {1:F2} m", lowestPass, lowestShot));
        EXPECT_LT(ball.speed.value, kFastestBall) << ball.speed.when;
        EXPECT_GT(lowestPass, -0.1f);  // the shown ball may bounce a frame late
        EXPECT_GT(lowestShot, 0.5f);
    }
}

// In a normal match hours may pass until a shot is blocked in the shooter's hand. So this test plays a block storm, in
// which that happens several times a minute.
TEST(watch, BlockedBallDoesntJumpInLongFrame) {
    constexpr int kBlocks = 10, kFramesOfBlock = 20;
    constexpr float kFastestBlocked = 25;
    TestClient client({.framesPerSecond = 60});
    GameMatch& match = StartOfflineMatch(client, {.type = msg::MatchType::MT_BLOCK_STORM});
    BallWatcher ball(match);
    Worst speed;
    int blocks = 0, framesLeft = 0;
    const auto watch = [&] {
        ball.Look();
        // Only the frames around a block count. Between two shots the ball is moved elsewhere, which looks like a leap.
        const Worst now = std::exchange(ball.speed, {});
        if (framesLeft-- > 0 && now.value > speed.value) speed = now;
        const bool isLong = ball.isAboutToBeBlocked();
        if (isLong) framesLeft = kFramesOfBlock;
        blocks += isLong;
        client.setup.framesPerSecond = isLong ? 8 : 60;
        HoldClock(match);
        return blocks >= kBlocks && framesLeft <= 0;
    };
    ScriptedPerson(client).PlayUntil(watch, 3600, "so many blocks");
    client.Note("metres a second that the ball flies: " + speed.when);
    EXPECT_LT(speed.value, kFastestBlocked) << speed.when;
}

void ForEachObject(const std::function<void(const SceneObject&)>& look) {
    const auto lookBelow = [&look](const auto& self, const SceneObject& object) -> void {
        look(object);
        for (size_t i = 0; i < object.childCount(); ++i) self(self, object.child(i));
    };
    for (const SceneObject* top : World::Instance().objects()) lookBelow(lookBelow, *top);
}

bool IsFinite(const SceneObject& object) {
    const auto isFinite = [](const Vector3& v) { return std::isfinite(v.x + v.y + v.z); };
    const Matrix4& place = object.transform.localToWorld();
    const Renderer* const renderer = object.GetComponent<Renderer>();
    return isFinite(place.Column(0)) && isFinite(place.Column(1)) && isFinite(place.Column(2)) &&
           isFinite(place.Column(3)) &&
           (!renderer || !renderer->material ||
            std::ranges::all_of(renderer->material->values(), [](const auto& entry) {
                return std::isfinite(entry.value.x + entry.value.y + entry.value.z + entry.value.w);
            }));
}

// During a pause, a frame has a duration of 0. In this test such a frame follows each normal frame, at every moment of
// a match.
TEST(watch, FrameOfZeroDurationKeepsAllValuesFinite) {
    TestClient client;
    GameMatch& match = StartOfflineMatch(client, {.seconds = 60});
    RunUntilPlaying(client);
    while (match.curState() != MatchStateType::eOver && !HasFailure()) {
        LetComputerSteer(match);
        client.Frame();
        World::Instance().timeScale = 0;
        client.Frame();
        ASSERT_EQ(World::Instance().time().seconds(), 0);
        ForEachObject([&](const SceneObject& object) {
            EXPECT_TRUE(IsFinite(object)) << object.path() << " in turn " << match.curTurnID;
        });
    }
}

TEST(watch, APauseLeavesAllInItsPlace) {
    TestClient client;
    GameMatch& match = StartOfflineMatch(client, {.seconds = 60});
    RunUntilPlaying(client);
    std::map<const SceneObject*, Vector3> places;
    while (match.curState() != MatchStateType::eOver) {
        for (int frame = 0; frame < 7; ++frame) {
            LetComputerSteer(match);
            client.Frame();
        }
        Client::Current()->set_pause(true);
        client.Run(0.1);  // name plates follow the camera a frame later
        places.clear();
        ForEachObject([&](const SceneObject& object) { places[&object] = object.transform.position(); });
        client.Run(0.3);
        ForEachObject([&](const SceneObject& object) {
            EXPECT_LT(Distance(places[&object], object.transform.position()), 0.005f) << object.path();
        });
        Client::Current()->set_pause(false);
    }
}

// The first frame after a pause may be very long. Even then, nobody on the court may fade out to appear elsewhere.
TEST(watch, PlayersDontFadeOutAfterPause) {
    TestClient client;
    GameMatch& match = StartOfflineMatch(client, {.seconds = 60});
    RunUntilPlaying(client);
    const auto isGone = [](const Player* player) {
        const PlayerView& view = *MatchView::Current()->GetPlayerView(player->index);
        return view.model->faded() > 0 && !view.isFadedOut();
    };
    int pauses = 0, framesGone = 0;
    for (int frame = 0; match.curState() != MatchStateType::eOver; ++frame) {
        const bool isAfterPause = frame % 30 == 0 && match.curState() == MatchStateType::ePlaying;
        if (isAfterPause) {
            Client::Current()->set_pause(true);
            client.Run(0.1);
            Client::Current()->set_pause(false);
            ++pauses;
        }
        client.setup.framesPerSecond = isAfterPause ? 3.1 : 30;
        client.Frame();
        LetComputerSteer(match);
        framesGone += match.curState() == MatchStateType::ePlaying && std::ranges::any_of(*match.playerMgr, isGone);
    }
    EXPECT_GT(pauses, 20);
    EXPECT_EQ(framesGone, 0);
}

// After the end, the court is shown until the winners pose. Not every match ends with a ball in the air, so the test
// tries other seeds until one does.
TEST(watch, LastBallStaysVisibleUntilWinnersPose) {
    int framesFree = 0;
    for (uint32_t seed = 1; framesFree <= 30; ++seed) {
        ASSERT_LE(seed, 10u);
        TestClient client;
        GameMatch& match = StartOfflineMatch(client, {.seconds = 60, .seed = seed});
        const MatchView& view = *MatchView::Current();
        const auto isPosing = [&](const Player* player) { return view.GetPlayerView(player->index)->isPosing(); };
        int framesUnseen = 0;
        framesFree = 0;
        const auto watch = [&] {
            LetComputerSteer(match);
            if (match.curState() != MatchStateType::eOver) return false;
            if (std::ranges::any_of(*match.playerMgr, isPosing)) return true;
            framesFree += !match.mCurScene->mBall()->m_owner();
            framesUnseen += !view.sceneView()->GetBallViewOwner()->sceneObject()->activeInHierarchy();
            return false;
        };
        client.RunUntil(watch, 300, "the winners' poses");
        EXPECT_EQ(framesUnseen, 0);
    }
}

// The show at the end takes longer than the clips with which it begins.
TEST(watch, NobodyFreezesWhileTheWinnersPose) {
    TestClient client;
    GameMatch& match = StartOfflineMatch(client, {.seconds = 15});
    client.RunUntil([&] { return match.curState() == MatchStateType::eOver; }, 300, "the match's end");
    std::vector<const PlayerView*> posing;
    const auto isShowOn = [&] {
        for (const Player* player : *match.playerMgr) {
            const PlayerView* const view = MatchView::Current()->GetPlayerView(player->index);
            if (view->isPosing()) posing.push_back(view);
        }
        return !posing.empty();
    };
    client.RunUntil(isShowOn, 10, "the winners' poses");
    client.Run(3);
    for (const PlayerView* view : posing) EXPECT_TRUE(view->isPosing() && view->model->animation()->isPlaying());
}

// The relay can't be reached for a second. Afterwards the client plays the delayed turns at a higher speed, so the
// engine's players move faster than a player can run. The shown players must still keep up with them.
TEST(watch, ShownPlayersCatchUpAfterConnectionStalls) {
    TestClient client;
    LogIn(client);
    const GameMatch& match = AskForRankedMatch(client);
    RunUntilPlaying(client);
    ScriptedPerson person(client);
    float farthest = 0;
    for (int stalls = 0; stalls < 8; ++stalls) {
        person.PlayFor(3);
        client.servers().network().set_reach(standin::kRelayPort, MemoryNetwork::Reach::silent);
        person.PlayFor(1);
        client.servers().network().set_reach(standin::kRelayPort, MemoryNetwork::Reach::open);
        person.PlayFor(0.3);
        if (match.curState() != MatchStateType::ePlaying) continue;
        for (const Player* player : *match.playerMgr) {
            const PlayerView& view = *MatchView::Current()->GetPlayerView(player->index);
            farthest = std::max(farthest, Distance(view.transform()->position(), ToStage(player->position())));
        }
    }
    EXPECT_GT(farthest, 0);
    EXPECT_LT(farthest, 1);
}

// Plays a match without views, and then replays its record with views, at three frame rates.
TEST(watch, ViewsNeverChangeTheMatch) {
    using enum msg::MatchType;
    constexpr int32_t kTurns = 2000;
    for (const msg::MatchType type :
         {MT_NORMAL, MT_BULLFIGHT, MT_REBOUND_STORM, MT_BLOCK_STORM, MT_MASSBALL, MT_GRABPOINT, MT_GRABZONE}) {
        SCOPED_TRACE(EnumText(type));
        TestClient client;
        GameMatch& live = AnnounceOfflineMatch(client, {.type = type, .seconds = 40, .isSeen = false});
        MatchReplayer& replayer = MatchReplayer::Instance();
        replayer.Initialize(live, true);
        int frame = 0, framesOfPlay = 0;
        const auto play = [&] {
            framesOfPlay += live.curState() == MatchStateType::ePlaying;
            const bool isReading = live.curState() == MatchStateType::eShowRule;
            const Command command = isReading ? Command::EndShowRule : Command::Shoot;
            if (++frame % 20 == 0) {
                GameMsgSender::SendInput(InputDirection{frame * 7 % 24}, frame % 100 == 0 ? command : Command::None);
            }
            return live.over || live.curTurnID >= kTurns;
        };
        client.RunUntil(play, 900, "the match's end");
        const int32_t lastTurn = live.curTurnID;
        const uint64_t unseen = DigestOf(live);
        EXPECT_GT(framesOfPlay, 100);
        std::erase_if(replayer.replayData.frames,
                      [=](const msg::FrameInfo& turn) { return turn.frame_num > static_cast<uint32_t>(lastTurn); });
        replayer.Save();
        replayer.Close();
        replayer.Load();

        for (const double rate : {15, 30, 144}) {
            Client::Current()->Reset();
            Client::Current()->set_presenter(std::make_unique<MatchPresenter>());
            client.setup.framesPerSecond = rate;
            replayer.Replay();
            const GameMatch& seen = RunUntilBegun(client);
            client.RunUntil([&] { return seen.curTurnID == lastTurn; }, 900, "the last turn");
            EXPECT_EQ(DigestOf(seen), unseen) << rate;
            EXPECT_TRUE(MatchView::Current()->m_uiMatch);
        }
    }
}

TEST(watch, OvertimeStartsWithShowAndThenPlayContinues) {
    TestClient client;
    GameMatch& match = StartOfflineMatch(client);
    RunUntilPlaying(client);
    match.TryEnterOverTime();
    client.Run(2);
    client.Picture("watch_overtime");
    MatchView& view = *MatchView::Current();
    PlayerView& me = *view.GetPlayerView(view.mainRole()->index);
    EXPECT_TRUE(me.isPosing());
    EXPECT_FALSE(view.m_cam->enabled());

    RunUntilPlaying(client);
    EXPECT_FALSE(me.isPosing());
    EXPECT_TRUE(view.m_cam->enabled());
    me.SetCrownState(true);
    client.Run(0.2);
    client.Picture("watch_crown");
}

}  // namespace
}  // namespace hc
