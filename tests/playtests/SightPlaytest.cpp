// Measures what a person can see of a match, by where its widgets and players are on the screen.
#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <map>
#include <optional>
#include <set>
#include <span>

#include "client/hud/input/UController.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/cameras/UCamZoomMgr.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/players/PlayerInfoVisualizer.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AlleyoopBuff.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/SkillBuffSystem.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"
#include "stage/render/MeshRenderer.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Sprite.h"
#include "stage/widgets/TextureWidget.h"
#include "tests/rig/Contrast.h"
#include "tests/rig/GreyBackend.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Matches.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum MatchStateType;

struct Piece {
    const Widget* widget;
    Rect place;  // on the screen
};

// Returns the part of a widget that its panel doesn't clip. For a left-aligned text, only the width of its words
// counts.
Rect OnScreen(const Widget& widget, const Camera& camera) {
    Rect own = widget.rect();
    const auto* const words = dynamic_cast<const Label*>(&widget);
    if (words && words->pivot() == Pivot::Left) {
        own.right = std::min(own.right, words->PlaceOf(words->text().size()).x);
        own.bottom += own.height() / 6, own.top -= own.height() / 6;
    }
    const std::optional<Rect> clip = widget.panel() ? widget.panel()->finalClip() : std::nullopt;
    if (clip) own = own.Intersection(MapRect(*clip, widget.panel()->transform(), &widget.transform()));
    const Vector3 low = camera.WorldToScreen(widget.transform().ToWorld({own.left, own.bottom, 0}));
    const Vector3 high = camera.WorldToScreen(widget.transform().ToWorld({own.right, own.top, 0}));
    return {std::min(low.x, high.x), std::min(low.y, high.y), std::max(low.x, high.x), std::max(low.y, high.y)};
}

float AreaOf(const Rect& rect) {
    return rect.width() * rect.height();
}

bool IsDrawnOver(const Widget& upper, const Widget& lower) {
    return upper.panel() && lower.panel() && upper.panel()->OrderOf(&upper) > lower.panel()->OrderOf(&lower);
}

// Returns whether `other` overlaps at least a tenth of `piece`.
bool Meets(const Piece& other, const Piece& piece) {
    return AreaOf(other.place.Intersection(piece.place)) > AreaOf(piece.place) / 10;
}

bool Covers(const Piece& upper, const Piece& lower) {
    return Meets(upper, lower) && IsDrawnOver(*upper.widget, *lower.widget);
}

class sight : public testing::Test {
protected:
    GreyBackend screen;  // needed for the screenshots with which the match covers camera cuts, as after a basket
    TestClient client;
    ScriptedPerson person{client};

    struct Share {
        int frames = 0, all = 0;
        void Count(bool isSo) { frames += isSo, ++all; }
        double value() const { return all == 0 ? 0 : static_cast<double>(frames) / all; }
    };
    Share myPlateCovered, anyPlateCovered, holderBelowControls, ballOutside, boardCovered, scorerNotAlone, meHidden;
    Share longShotHidden, scorerCrowded, highBallHidden, playCovered, shotCovered;

    static bool IsSeen(const Widget& widget) { return widget.isOn() && widget.finalAlpha() > 0.3f; }

    static std::vector<Piece> PlateOf(const PlayerView& player, const Camera& camera) {
        std::vector<Piece> pieces;
        const SceneObject* const plate = player.infoVisualizer()->goPlayerInfo();
        if (!plate || !plate->activeInHierarchy()) return pieces;
        for (const Widget* widget : plate->GetComponentsBelow<Widget>()) {
            if (IsSeen(*widget)) pieces.push_back({widget, OnScreen(*widget, camera)});
        }
        return pieces;
    }

    void MeasurePlates(const MatchView& view, const Camera& camera) {
        std::array<std::vector<Piece>, GameMatch::MAX_PLAYERS> plates;
        for (const Player* player : *view.match()->playerMgr) {
            const auto index = static_cast<size_t>(player->index);
            plates[index] = PlateOf(*view.GetPlayerView(player->index), camera);
        }
        bool isMineCovered = false, isAnyCovered = false;
        for (size_t lower = 0; lower < plates.size(); ++lower) {
            for (size_t upper = 0; upper < plates.size(); ++upper) {
                const bool isCovered = upper != lower && std::ranges::any_of(plates[lower], [&](const Piece& piece) {
                                           return std::ranges::any_of(
                                               plates[upper], [&](const Piece& over) { return Covers(over, piece); });
                                       });
                isAnyCovered |= isCovered;
                isMineCovered |= isCovered && static_cast<int>(lower) == view.mainRole()->index;
            }
        }
        myPlateCovered.Count(isMineCovered);
        anyPlateCovered.Count(isAnyCovered);
    }

    // Counts how often the controls hide the feet, the hips or the head of the player with the ball.
    void MeasureHolder(const MatchView& view, const Camera& camera) {
        const UBasketball* const ball = view.match()->mCurScene->mBall();
        const Player* const holder = ball ? ball->m_owner() : nullptr;
        if (!holder || !view.m_uiController) return;
        const Vector3 feet = view.GetPlayerView(holder->index)->transform()->position();
        const auto covers = [&](const Widget& round) {
            const Rect rect = OnScreen(round, *Camera::Of(Layer("GUI")));
            return std::ranges::any_of(std::array{0.0f, 0.9f, 1.6f}, [&](float height) {
                const Vector3 place = camera.WorldToScreen(feet + Vector3::up * height);
                return Distance(rect.centre(), Vector2{place.x, place.y}) < rect.width() / 2;
            });
        };
        bool isBelow = covers(*view.m_uiController->joystick->Find("JoyStickBase")->GetComponent<Widget>());
        for (const UController::Button& button : view.m_uiController->m_btns) {
            const Widget& round = *button.btn->object().GetComponent<Widget>();
            isBelow |= button.cmd != Command::None && round.isOn() && covers(round);
        }
        holderBelowControls.Count(isBelow);
    }

    void MeasureBall(const MatchView& view, const Camera& camera) {
        // A ball further away than this doesn't count, because the player couldn't reach it soon.
        constexpr float kNear = 7;
        const Vector3 ball = view.sceneView()->GetBallViewOwner()->sceneObject()->transform.position();
        if (Distance(ball, ToStage(view.mainRole()->position())) > kNear) return;
        const Vector3 place = camera.WorldToViewport(ball);
        ballOutside.Count(place.x < 0 || place.x > 1 || place.y < 0 || place.y > 1);
    }

    // Counts how often a name plate hides a ball above the players' heads. Everybody looks there at a dunk, a block or
    // a rebound.
    void MeasureHighBall(const MatchView& view, const Camera& camera) {
        constexpr float kOverHeads = 2.1f;
        const Vector3 ball = view.sceneView()->GetBallViewOwner()->sceneObject()->transform.position();
        if (ball.y < kOverHeads) return;
        const Vector3 place = camera.WorldToScreen(ball);
        highBallHidden.Count(std::ranges::any_of(*view.match()->playerMgr, [&](const Player* player) {
            return std::ranges::any_of(PlateOf(*view.GetPlayerView(player->index), camera), [&](const Piece& piece) {
                return piece.place.Contains({place.x, place.y});
            });
        }));
    }

    // Counts how often the scoreboard hides a three-point shot, which rises high.
    void CountHiddenLongShots(const MatchView& view, const Camera& camera) {
        const UBasketball* const ball = view.match()->mCurScene->mBall();
        if (!ball || !ball->m_shootSolution() || ball->m_owner() || ball->m_pt != CoreConst::PT_3) return;
        const Widget& board = *World::Instance().Find("UIMatch(Clone)/Top/Bg")->GetComponent<Widget>();
        const Rect covered = OnScreen(board, *Camera::Of(Layer("GUI")));
        const Vector3 place = camera.WorldToScreen(ToStage(ball->position()));
        longShotHidden.Count(place.x > covered.left && place.x < covered.right && place.y > covered.bottom);
    }

    // Counts how often something makes the scoreboard's numbers hard to read: a texture that is drawn over them, or a
    // text or sprite that overlaps them. For texts and sprites it doesn't matter which is on top.
    void MeasureBoard() {
        const SceneObject* const board = World::Instance().Find("UIMatch(Clone)/Top");
        if (!board || !board->activeInHierarchy()) return;
        const Camera& camera = *Camera::Of(Layer("GUI"));
        const std::array parts = {board->Find("TimerNode"), board->Find("LeftScore"), board->Find("RightScore"),
                                  board->Find("Bg")};
        std::vector<Piece> numbers;
        for (const SceneObject* part : std::span(parts).first(3)) {
            for (const Widget* widget : part->GetComponentsBelow<Widget>()) {
                if (IsSeen(*widget)) numbers.push_back({widget, OnScreen(*widget, camera)});
            }
        }
        const Widget* culprit = nullptr;
        for (const Widget* widget : World::Instance().FindComponents<Widget>()) {
            const bool isPicture = dynamic_cast<const TextureWidget*>(widget) != nullptr;
            const bool isWord = dynamic_cast<const Sprite*>(widget) || dynamic_cast<const Label*>(widget);
            if (!(isPicture || isWord) || !IsSeen(*widget) || widget->object().layer != Layer("GUI")) continue;
            const auto holds = [widget](const SceneObject* part) { return widget->object().IsBelow(*part); };
            const bool isOfBoard = std::ranges::any_of(parts, holds);
            const Piece piece = {widget, OnScreen(*widget, camera)};
            const auto isCovered = [&](const Piece& number) {
                return isPicture ? Covers(piece, number) : Meets(piece, number);
            };
            if (!isOfBoard && std::ranges::any_of(numbers, isCovered)) culprit = widget;
        }
        if (culprit && !std::exchange(m_wasBoardCovered, true))
            client.Note("over the board: " + culprit->object().path());
        if (!culprit) m_wasBoardCovered = false;
        boardCovered.Count(culprit);
    }

    // Counts how often the HUD, such as its words or the scoreboard, hides the rim, the backboard, or the hips or the
    // head of the local player, and how often it hides a free ball near the basket. The controls don't count (see
    // MeasureHolder), nor do the marks that follow a player. For the backboard, the centre of its upper half counts.
    void MeasureWords(const MatchView& view, const Camera& camera) {
        const auto placeOf = [&](const Vector3& point) {
            const Vector3 place = camera.WorldToScreen(point);
            return Vector2{place.x, place.y};
        };
        constexpr float kNearBasket = 1.5f;
        const Vector3 feet = view.GetPlayerView(view.mainRole()->index)->transform()->position();
        const UBasket& basket = *view.match()->mCurScene->mBasket;
        const Vector3 rim = ToStage(basket.m_vShootTarget());
        const Vector3 board = ToStage(basket.m_backboard.center) + Vector3::up * ToFloat(basket.m_backboard.height) / 4;
        const std::array seen = {placeOf(rim), placeOf(board), placeOf(feet + Vector3::up * 0.9f),
                                 placeOf(feet + Vector3::up * 1.6f)};
        const UBasketball* const free = view.match()->mCurScene->mBall();
        const Vector3 ball = view.sceneView()->GetBallViewOwner()->sceneObject()->transform.position();
        const bool isShot = free && !free->m_owner() && GameUtils::HorizonalDistance(ball, rim) < kNearBasket;
        bool isBallCovered = false;
        const Widget* culprit = nullptr;
        for (const Widget* widget : World::Instance().FindComponents<Widget>()) {
            const bool isWord = dynamic_cast<const Sprite*>(widget) || dynamic_cast<const Label*>(widget);
            if (!isWord || !IsSeen(*widget) || widget->panel()->object().layer != Layer("GUI")) continue;
            const SceneObject& object = widget->object();
            if (object.IsBelow(view.m_uiController->object()) || object.IsBelow(view.m_uiInGamePanel->object()))
                continue;
            const Rect place = OnScreen(*widget, *Camera::Of(Layer("GUI")));
            if (std::ranges::any_of(seen, [&](Vector2 point) { return place.Contains(point); })) culprit = widget;
            isBallCovered |= isShot && place.Contains(placeOf(ball));
        }
        if (isShot) shotCovered.Count(isBallCovered);
        if (culprit && m_culprits.insert(culprit->object().path()).second)
            client.Note("over the play: " + culprit->object().path());
        playCovered.Count(culprit);
    }

    // Counts how often the scorer's close-up also shows another player's name plate, or a circle or an arc on the
    // floor.
    void MeasureScorer(const MatchView& view, const Camera& camera) {
        const Player* const scorer = view.m_cam->star();
        bool isAlone = scorer != nullptr;
        for (const Player* player : *view.match()->playerMgr) {
            const PlayerView& other = *view.GetPlayerView(player->index);
            const SceneObject& circle = *other.infoVisualizer()->circleGo();
            isAlone &= player == scorer || PlateOf(other, camera).empty();
            isAlone &= !circle.activeInHierarchy() || circle.GetComponent<Panel>()->alpha() == 0;
        }
        scorerNotAlone.Count(!isAlone);
        if (scorer) MeasureCrowd(view, *scorer, camera);
    }

    // Counts how often another player is in the scorer's close-up, once the camera has come near. Players far behind
    // the scorer count only if they are also behind his head.
    void MeasureCrowd(const MatchView& view, const Player& scorer, const Camera& camera) {
        constexpr float kClose = 6, kFarBehind = 4, kHalfHead = 0.3f;
        const auto placeOf = [&](const Player& player, float aside = 0) {
            const Vector3& feet = view.GetPlayerView(player.index)->transform()->position();
            return camera.WorldToViewport(feet + camera.transform().right() * aside);
        };
        const Vector3 star = placeOf(scorer);
        const float distance = star.z, halfHead = placeOf(scorer, kHalfHead).x - star.x;
        if (distance > kClose) return;
        scorerCrowded.Count(std::ranges::any_of(*view.match()->playerMgr, [&](const Player* player) {
            const Vector3 place = placeOf(*player);
            const bool isNear = place.z < distance + kFarBehind || std::abs(place.x - star.x) < halfHead;
            const bool isInPicture = place.z > 0 && isNear && place.x > 0 && place.x < 1;
            const SceneObject& body = *view.GetPlayerView(player->index)->sceneObject();
            return player != &scorer && isInPicture && body.GetComponentBelow<Renderer>()->isOn();
        }));
    }

    // Counts how often somebody hides the person's own player as play begins.
    void MeasureMe(const MatchView& view, const Camera& camera) {
        constexpr float kWidth = 0.5f;
        const Player& me = *view.mainRole();
        const auto placeOf = [&](const Player& player, float aside = 0) {
            return camera.WorldToScreen(ToStage(player.position()) + Vector3{aside, 1, 0});
        };
        const Vector3 mine = placeOf(me);
        const float width = placeOf(me, kWidth).x - mine.x;
        meHidden.Count(std::ranges::any_of(*view.match()->playerMgr, [&](const Player* player) {
            const Vector3 place = placeOf(*player);
            return player != &me && place.z < mine.z && Length(Vector2{place.x - mine.x, place.y - mine.y}) < width;
        }));
    }

    void Look() {
        const MatchView& view = *MatchView::Current();
        const Camera* const camera = Camera::Main();
        const MatchStateType phase = view.match()->curState();
        if (!camera || !view.mainRole()) return;
        if (phase == ePlaying) {
            MeasurePlates(view, *camera);
            MeasureHolder(view, *camera);
            MeasureBall(view, *camera);
            MeasureHighBall(view, *camera);
            MeasureWords(view, *camera);
            CountHiddenLongShots(view, *camera);
        } else if (phase == eGoal || phase == eGoalSpecial || phase == eBegin) {
            MeasureBoard();
        }
        if (phase == eBegin) MeasureMe(view, *camera);
        if (phase == eGoal && view.m_cam->m_Zoom->m_bZoomState()) MeasureScorer(view, *camera);
    }

private:
    bool m_wasBoardCovered = false;
    std::set<std::string> m_culprits;
};

TEST_F(sight, PlayersBallAndScoreboardStayVisibleInTenMatches) {
    constexpr int kMatches = 10, kEvery = 10;
    constexpr Vector2 kUsual = {1280, 720}, kWidePhone = {1600, 720};
    SkipToHall(client);
    ShortenWayToHall(client);
    World::Instance().drawBackend = &screen;
    for (uint32_t seed = 1; seed <= kMatches; ++seed) {
        client.Resize(seed % 2 == 0 ? kUsual : kWidePhone);
        StartOfflineMatch(client, {.league = msg::LeagueType::LT_PRACTISE, .seed = seed});
        int frame = 0;
        const auto isOver = [&] {
            if (++frame % kEvery == 0) Look();
            return MatchView::Current()->match()->curState() == eOver;
        };
        person.PlayUntil(isOver, 900, "the match's end");
        client.RunUntilScene("Hall", 30);
        client.Run(1);
    }
    client.Note(
        Format("my plate covered {0:P1}, any {1:P1}; the ball's holder below the controls {2:P2}; the ball "
               "outside {3:P1}; the board covered {4:P1}; the scorer not alone {5:P1}; me hidden at a restart {6:P1}; "
               "a long shot behind the score {7:P1}; somebody beside the scorer {8:P1}; a name over a high ball "
               "{9:P1}; the HUD over the play {10:P1}, over a ball near the basket {11:P1}",
               myPlateCovered.value(), anyPlateCovered.value(), holderBelowControls.value(), ballOutside.value(),
               boardCovered.value(), scorerNotAlone.value(), meHidden.value(), longShotHidden.value(),
               scorerCrowded.value(), highBallHidden.value(), playCovered.value(), shotCovered.value()));
    EXPECT_LT(myPlateCovered.value(), 0.02);
    EXPECT_LT(anyPlateCovered.value(), 0.1);
    EXPECT_LT(holderBelowControls.value(), 0.015);  // 0.007 was measured over forty matches
    EXPECT_LT(ballOutside.value(), 0.005);
    EXPECT_EQ(boardCovered.frames, 0);
    EXPECT_EQ(meHidden.frames, 0);
    EXPECT_LT(playCovered.value(), 0.005);  // 0.002 was measured: a ball on the scoreboard hides the rim for 0.1 s
    EXPECT_GT(shotCovered.all, 0);
    EXPECT_LT(shotCovered.value(), 0.02);
    EXPECT_GT(highBallHidden.all, 0);
    EXPECT_LT(highBallHidden.value(), 0.04);
    EXPECT_GT(longShotHidden.all, 0);
    EXPECT_LT(longShotHidden.value(), 0.05);  // 0.001 was measured, and 0.2 if the camera doesn't rise with the ball
    EXPECT_GT(scorerCrowded.all, 0);
    EXPECT_EQ(scorerCrowded.frames, 0);
    EXPECT_GT(scorerNotAlone.all, 0);
    EXPECT_LT(scorerNotAlone.value(), 0.02);  // the others are still fading out as the close-up begins
}

// Who is with whom must be clear to a player who sees no colours. In the second match, he plays for the away team, and
// the name plates are reused from the first match.
TEST_F(sight, BadgesOfBothTeamsDifferWithoutTheirColours) {
    EnterHall(client);
    World::Instance().drawBackend = &screen;
    for (const bool isAway : {false, true}) {
        OpenFromHall(client, "Room", "UIRoom");
        if (isAway) client.Tap(In("UIRoom", "Swap"));
        client.RunUntilShown(isAway ? "Away/Seat1/Portrait" : "Home/Seat1/Portrait");
        client.Tap(In("UIRoom", "Start"));
        client.Tap("Ready");
        const GameMatch& match = RunUntilBegun(client);
        std::array<const Sprite*, 2> badges = {};  // of a mate and of a rival
        const auto areSeen = [&] {
            const MatchView& view = *MatchView::Current();
            badges = {};
            for (const Player* player : *match.playerMgr) {
                const bool isRival = player->m_team != view.mainRole()->m_team;
                const SceneObject* const plate = view.GetPlayerView(player->index)->infoVisualizer()->goPlayerInfo();
                const SceneObject* const badge = plate->Find(isRival ? "Plate/Position/Theirs" : "Plate/Position/Ours");
                const auto* const sprite = badge ? badge->GetComponent<Sprite>() : nullptr;
                if (sprite && sprite->isVisible() && sprite->finalAlpha() == 1) badges[isRival] = sprite;
            }
            return match.curState() == ePlaying && badges[0] && badges[1];
        };
        person.PlayUntil(areSeen, 60, "both badges");
        client.Picture(isAway ? "away" : "home");
        EXPECT_EQ(MatchView::Current()->mainRole()->m_team == match.m_awayTeam.get(), isAway);
        EXPECT_GE(GreyDifference(*badges[0], *badges[1]), 0.2f);
        person.PlayToEnd();
        LeaveResults(client);
    }
}

// Each opening has places for three a side. One on one, both players must be in the picture all the time, also on a
// narrow screen.
TEST_F(sight, OpeningsShowBothPlayersOfOneOnOne) {
    size_t count = 1;
    for (size_t show = 0; show < count; ++show) {
        client.Restart();
        client.Resize({1024, 768});
        GameMatch& match = AnnounceOfflineMatch(client, {.roles = {1009}, .rivals = {1010}});
        match.openingShowIndex = static_cast<int32_t>(show);
        count = match.sceneInfo->openingShows.size();
        client.RunUntil([&] { return match.curState() == eOpening; }, 60, "the opening");
        int frames = 0;
        for (client.Frame(); match.curState() == eOpening; client.Frame()) {
            ++frames;
            for (const Player* player : *match.playerMgr) {
                const Vector3 feet = MatchView::Current()->GetPlayerView(player->index)->transform()->position();
                const float x = Camera::Of(Layer("Player"))->WorldToViewport(feet).x;
                ASSERT_TRUE(x > 0.05f && x < 0.95f) << "player " << player->index << " in frame " << frames << " of "
                                                    << match.sceneInfo->openingShows[show].id;
            }
        }
        EXPECT_GT(frames, 60);
    }
}

// If a match ends while a basket is celebrated, the camera stays close to the scorer for two more seconds, and the ring
// at his feet stays hidden.
TEST_F(sight, CameraStaysOnScorerAfterLastBasket) {
    // The match must end while the last basket is still celebrated. The engine ends the match two seconds after the
    // ball has come down. If a new round begins before that, the test tries another seed.
    const GameMatch* match = nullptr;
    MatchStateType last = eNone;
    for (uint32_t seed = 1; last != eGoal; ++seed) {
        ASSERT_LE(seed, 10u);
        if (match) client.Restart();
        match = &StartOfflineMatch(client, {.type = msg::MatchType::MT_BULLFIGHT, .seed = seed});
        person.PlayUntil([&] { return match->curState() == ePlaying; }, 60, "play");
        const auto isOver = [&] {
            if (match->curState() == eOver) return true;
            last = match->curState();
            return false;
        };
        client.RunUntil(isOver, 900, "his defeat");
    }
    client.Run(1);
    client.Picture("last_basket");
    EXPECT_FALSE(client.IsShown("circle_2(Clone)"));
    // The engine no longer moves the players, but they must still breathe.
    for (const Player* player : *match->playerMgr) {
        const Transform& hand = MatchView::Current()->GetPlayerView(player->index)->model->hand()->transform;
        const Vector3 before = hand.position();
        client.Run(0.2);
        EXPECT_GT(Distance(before, hand.position()), 0.0001f) << player->index;
    }
}

// A call for a lob also counts while the ball isn't in play, and each player keeps his opponent. Their markers would
// hang in the scenes of overtime and the end, and in the scorer's close-up.
TEST_F(sight, LobAndOpponentAreMarkedOnlyDuringPlay) {
    GameMatch& match = StartOfflineMatch(client, {.seconds = 60});
    World::Instance().drawBackend = &screen;
    RunUntilPlaying(client);
    std::map<std::string_view, std::set<MatchStateType>> phases;  // in which a marker was seen
    const auto callAndLook = [&] {
        for (const char* marker : {"AlleyoopTip(Clone)", "circle_2(Clone)"}) {
            if (client.IsShown(marker)) phases[marker].insert(match.curState());
        }
        for (Player* mate : *MatchView::Current()->mainRole()->m_team) {
            SkillBuff* const lob = mate->m_buffSystem->GetSkillBuff(BuffName::Alleyoop);
            if (lob && IsInsidePosition(*mate)) lob->SetState(BuffState::Active, IM::Number::FromInt(2));
        }
    };
    const auto playUntil = [&](MatchStateType phase) {
        const auto hasBegun = [&] {
            callAndLook();
            return match.curState() == phase;
        };
        person.PlayUntil(hasBegun, 300, EnumName(phase));
    };
    playUntil(eGoal);
    playUntil(ePlaying);
    match.TryEnterOverTime();
    client.Frame();
    playUntil(ePlaying);
    playUntil(eOver);
    for (int frame = 0; frame < 120; ++frame) {
        callAndLook();
        client.Frame();
    }
    for (const auto& [marker, seen] : phases) {
        EXPECT_TRUE(seen.contains(ePlaying)) << marker;
        for (const MatchStateType phase : {eGoal, eGoalSpecial, eOverTime, eOver}) {
            EXPECT_FALSE(seen.contains(phase)) << marker << " in " << EnumName(phase);
        }
    }
    EXPECT_EQ(phases.size(), 2u);
}

}  // namespace
}  // namespace hc
