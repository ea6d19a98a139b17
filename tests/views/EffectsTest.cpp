// Tests small components that templates may use, and effects that wait for a state of the ball or the basket.
#include <gtest/gtest.h>

#include "base/ClassInfo.h"
#include "client/common/Geometry.h"
#include "client/views/MatchView.h"
#include "client/views/court/BallView.h"
#include "client/views/court/BasketView.h"
#include "client/views/court/SceneView.h"
#include "client/views/effects/AnimationEvents.h"
#include "client/views/effects/SpecialEffectManager.h"
#include "client/views/modes/MatchView_BullFight.h"
#include "client/views/players/PlaneShadow.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/actions/Rebound.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "stage/draw/DrawList.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"
#include "stage/play/Animator.h"
#include "stage/render/Light.h"
#include "stage/render/MeshRenderer.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// The client member is built before the constructor's body runs, so SkipToHall already has a
// running client. Tests derived from this fixture therefore begin in the hall, past the start-up
// scene.
struct Effects : testing::Test {
    Effects() { SkipToHall(client); }

    TestClient client{{.firstScene = "Startup"}};
};

TEST_F(Effects, AnimationEventReachesOnlyRegisteredCallbacks) {
    SceneObject &first = SceneObject::Create("first"), &second = SceneObject::Create("second");
    auto& relay = first.AddComponent<AnimationResp>();
    std::string heard;
    // The object passed as second argument is the key by which RemoveResp finds the callback
    // again. Both callbacks hear "a", which gives "1a2a". After the key `first` is removed, "b"
    // reaches just the second one, which adds "2b". The order of the digits also shows that
    // callbacks run in the order of registration.
    relay.AddResp([&](const std::string& text) { heard += "1" + text; }, &first);
    relay.AddResp([&](const std::string& text) { heard += "2" + text; }, &second);
    relay.OnResp("a");
    relay.RemoveResp(&first);
    relay.OnResp("b");
    EXPECT_EQ(heard, "1a2a2b");
}

TEST_F(Effects, AnimatorIsDisabledAfterClipUntilNeededAgain) {
    AddTemplate("Test/pane", R"(<object name="pane"><Animator plan="Prefab/GUI/Guide/pane"/>
        <AnimatorAutoDisable/><AnimatorContrl mAnimator="." mParamName="Close" mType="Trigger"/></object>)");
    SceneObject& pane = *Instantiate("Test/pane");
    const Animator& animator = *pane.GetComponent<Animator>();
    // Sends the message for the end of the clip by hand, so the test needn't wait for a real clip
    // to end. The short run afterwards gives the component time to disable the animator.
    const auto finish = [&] {
        pane.CallAll("OnFinish");
        client.Run(0.1);
        EXPECT_FALSE(animator.enabled());
    };
    finish();
    pane.SetActive(false);
    // Activating the object again must wake the animator. Otherwise a pane that is shown a second
    // time would stay frozen in its last pose.
    pane.SetActive(true);
    EXPECT_TRUE(animator.enabled());
    finish();
    // The animator is disabled at this moment. Reaching "Closed" thus proves that the call both
    // sets the trigger and enables the animator, since a trigger alone wouldn't move a disabled
    // one.
    pane.CallAll("操作");
    client.Run(0.1);
    EXPECT_EQ(animator.stateName(), "Closed");
}

TEST_F(Effects, UnpooledEffectIsDestroyedAfterItsDelay) {
    AddTemplate("Prefabs_Effects/puff", R"(<object name="puff"><AutoDel m_fDelDelay="0.5"/></object>)");
    SceneObject& holder = SceneObject::Create("holder");
    // The Ref turns false once its object is destroyed, so it can still be tested afterwards, when
    // a plain pointer would dangle. With a delay of 0.5, the effect must exist after 0.4 seconds
    // and be gone after 0.6.
    const Ref<SceneObject> puff = SpecialEffectManager::Instance().ShowSpecialEffect("puff", &holder, {1, 2, 3});
    client.Run(0.4);
    ASSERT_TRUE(puff);
    EXPECT_EQ(puff->transform.position(), (Vector3{1, 2, 3}));
    client.Run(0.2);
    EXPECT_FALSE(puff);

    const Ref<SceneObject> other = SpecialEffectManager::Instance().ShowSpecialEffect("puff", &holder);
    // Closing by hand doesn't wait for the delay of 0.5 seconds: the effect must be gone after a
    // single frame.
    SpecialEffectManager::Instance().CloseSpecialEffect(other.get());
    client.Frame();
    EXPECT_FALSE(other);
}

// The arrow's length must not depend on the player's size.
TEST_F(Effects, AnArrowLeadsFromAPlayerToTheBall) {
    StartOfflineMatch(client);
    const MatchView& view = *MatchView::Current();
    SceneObject& player = *view.GetPlayerView(view.mainRole()->index)->sceneObject();
    client.Run(1);
    player.transform.set_localScale(Vector3::one * 1.2f);
    const SceneObject& arrow = *Instantiate("Prefab/Indicator/PlayerArrowLineEffect", &player);
    client.Run(0.5);
    const auto& strip = *arrow.GetComponentBelow<MeshRenderer>();
    // The strip runs along its own z axis, and its last vertex lies at the far end. Taking x = 0
    // gives the middle of that edge. ToWorld includes the player's scale of 1.2, so without
    // compensation an arrow to a ball five units away would end at six, far outside the tolerance.
    const Vector3 end = strip.transform().ToWorld({0, 0, strip.mesh->vertices.back().position.z});
    const Vector3 ball = view.sceneView()->GetBallViewOwner()->sceneObject()->transform.position();
    // Height is left out of the comparison because the ball may be above the floor on which the
    // arrow lies.
    EXPECT_LT(GameUtils::HorizonalDistance(end, ball), 0.05f);
}

TEST_F(Effects, ModelTagPointIsNamedAfterItsBone) {
    AddTemplate("Test/hand", R"(<object name="figure"><object name="Bip01 Hand"><ModelTagPoint/></object></object>)");
    EXPECT_EQ(Instantiate("Test/hand")->GetComponentBelow<ModelTagPoint>()->sName, "Hand");
}

TEST_F(Effects, BallAndBasketEffectsWaitForTheirState) {
    constexpr const char* kEffect = "prefab/effect/Hit_1";
    StartOfflineMatch(client);
    const SceneView& court = *MatchView::Current()->sceneView();
    BallView& ball = *court.GetBallViewOwner();
    // Compares the full name, and looks at the object's own active flag, not at those of its
    // parents. An effect that exists but is switched off doesn't count as shown.
    const auto isShownIn = [&](const std::vector<SceneObject*>& objects) {
        return std::ranges::any_of(objects, [&](auto* each) { return each->name == kEffect && each->activeSelf(); });
    };
    ball.SetEffect(BallState::eUseBall, kEffect);
    client.Run(1);
    EXPECT_FALSE(isShownIn(World::Instance().objects()));
    // The effect is tied to eUseBall, so it may not appear before somebody holds the ball. The
    // frame after this wait lets the view react to the new owner before the test looks.
    client.RunUntil([&] { return ball.ball()->m_owner() != nullptr; }, 30, "a holder");
    client.Frame();
    EXPECT_TRUE(isShownIn(World::Instance().objects()));

    BasketView& basket = *court.basketView();
    basket.SetEffect(BasketState::eShootGoal, nullptr, kEffect);
    // The state is set by hand and OnGoal is called directly, so no real shot is needed. The state
    // comes first, so that the call finds the basket in the state for which the effect was set.
    basket.basket()->m_state = BasketState::eShootGoal;
    basket.OnGoal(basket.basket(), ball.ball());
    EXPECT_TRUE(isShownIn(basket.sceneObject()->FindDeep("ballRoot")->children()));
}

// Takes the name without its folder: "FootDust" is looked up as "prefab/effect/FootDust". The
// search covers just the world's own list of objects and doesn't descend to their children.
bool IsEffectShown(std::string_view name) {
    return std::ranges::any_of(World::Instance().objects(), [name](const SceneObject* each) {
        return each->name == "prefab/effect/" + std::string(name) && each->activeSelf();
    });
}

// Running raises no dust. A sprint does if the player has a sprint skill, as role 1006 has.
TEST(SprintEffects, RaiseDust) {
    TestClient client;
    const GameMatch& match = StartOfflineMatch(client, {.roles = {1006}, .rivals = {1009}});
    RunUntilPlaying(client);
    Player& me = *MatchView::Current()->mainRole();
    Player& rival = *me.m_defenseTarget;
    // The rival must hold the ball without acting by himself. The player thus stays a defender
    // with somebody to chase for the whole test.
    rival.set_operMode(PlayerOperMode::None);
    rival.GrabBall(match.mCurScene->mBall(), false);
    client.SetKey(Key::A, true);
    client.Run(2);
    EXPECT_FALSE(IsEffectShown("FootDust"));
    client.SetKey(Key::L, true);
    client.Run(0.5);
    // The state is asserted before the dust, so that a sprint which never began isn't mistaken for
    // a missing effect.
    ASSERT_TRUE(me.m_StateMachine->IsIn(PlayerStateType::eRush));
    EXPECT_TRUE(IsEffectShown("FootDust"));
}

// Dust appears where a rebounder lands, but only if he has caught the ball.
TEST(ReboundEffects, AppearOnlyAfterSuccess) {
    for (const bool isCaught : {true, false}) {
        TestClient client;
        const GameMatch& match = StartOfflineMatch(client);
        RunUntilPlaying(client);
        for (Player* player : *match.playerMgr) player->set_operMode(PlayerOperMode::None);
        client.Run(1);  // until those who jumped at the tip-off have landed
        Player& me = *MatchView::Current()->mainRole();
        auto& rebound = *me.m_StateMachine->GetState<PlayerState_Rebound>(PlayerStateType::eRebound);
        // These steps must precede SetState: the ball has to be in its rebound state, the skill
        // has to be chosen, and the outcome has to be forced. The outcome is settled on entering
        // the state, as m_success is checked directly afterwards without a frame in between.
        match.mCurScene->mBall()->set_m_ballState(BallState::eRebound);
        me.m_toSkillInstance = me.m_skillSystem->GetSkillList(Command::Rebound).front();
        (isCaught ? rebound.m_forceToWin : rebound.m_forceToLose) = true;
        me.m_StateMachine->SetState(&rebound);
        ASSERT_EQ(rebound.m_success, isCaught);
        bool isDusty = false;
        // The dust is visible for a limited time and the moment of landing isn't known exactly, so
        // each frame is inspected and one sighting is enough. In the failing case, the same loop
        // proves that no frame shows dust.
        for (int frame = 0; frame < 60; ++frame) {
            client.Frame();
            isDusty |= IsEffectShown("GroundDown");
        }
        EXPECT_EQ(isDusty, isCaught);
    }
}

TEST_F(Effects, ParticlesCanShowAWordOfThePlayersLanguage) {
    AddTemplate("Test/word", R"(<object name="word"><ParticleSystem material="Prefab/Effect/look/star"/>
        <SetShaderReplace TextureName="gameInterface_tip_a-start"/></object>)");
    const ParticleSystem& particles = *Instantiate("Test/word")->GetComponent<ParticleSystem>();
    const Texture& word = *particles.material->texture(Name("_MainTex"));
    // A word is wider than it is high, so the particle must take over the proportions of the
    // texture instead of staying square.
    EXPECT_GT(particles.aspect, 1);
    // Counts bytes of all channels, not pixels. The threshold merely tells a picture with content
    // from an empty one.
    EXPECT_GT(std::ranges::count(word.pixels(), 255), 1000);
}

TEST_F(Effects, OneOnOneHasHiddenSlotMachineWithFourItems) {
    StartOfflineMatch(client, {.type = msg::MatchType::MT_BULLFIGHT});
    // The cast to a reference throws if the match has another kind of view, which fails the test
    // at once.
    auto& view = dynamic_cast<MatchView_BullFight&>(*MatchView::Current());
    view.CreateSlotMachine();
    ASSERT_TRUE(view.slotMachine);
    EXPECT_FALSE(view.slotMachine->activeSelf());
    const auto [info, reel] = view.slotMachine->GetDescribed("SlotMachine");
    EXPECT_EQ(info->GetText(reel, "itemCount"), "4");
}

TEST_F(Effects, AllShadowsOnTheCourtHaveTheSameHue) {
    StartOfflineMatch(client);
    RunUntilPlaying(client);
    DrawList list;
    World::Instance().CollectDrawCalls(list);
    list.Finish();
    // Without this minimum, the loop below would also pass if no shadow were drawn at all.
    EXPECT_GE(list.shadows().size(), 2u) << "that of the basket, and that of players and ball";
    const Colour wanted = World::Instance().FindComponent<Light>()->shadowColour;
    for (const GroundShadow& shadow : list.shadows()) {
        // Opacity is left out on purpose: shadows may differ in strength, but not in hue.
        const auto& [r, g, b, _] = shadow.colour;
        EXPECT_EQ((Vector3{r, g, b}), (Vector3{wanted.r, wanted.g, wanted.b}));
    }

    // A model may bring its own colour.
    PlaneShadow& own = SceneObject::Create("Own").AddComponent<PlaneShadow>();
    // The colour is set before AddTo is called, which must then leave it alone.
    own.m_color = {1, 0, 0, 0.5f};
    PlaneShadow::AddTo(own.object(), {});
    EXPECT_EQ(own.m_color, (Colour{1, 0, 0, 0.5f}));
}

TEST_F(Effects, SoftShadowsLieOnTheFloor) {
    StartOfflineMatch(client);
    RunUntilPlaying(client);
    size_t shadows = 0;
    for (const SceneObject* root : World::Instance().objects()) {
        for (const MeshRenderer* part : root->GetComponentsBelow<MeshRenderer>()) {
            if (part->object().name != "shadow(Clone)") continue;
            ++shadows;
            // The up axis of a flat shadow is vertical. The absolute value accepts both
            // directions, and 0.99 allows a tilt of about eight degrees.
            EXPECT_GT(std::abs(part->transform().up().y), 0.99f) << part->object().path();
        }
    }
    EXPECT_GT(shadows, 2u);
}

}  // namespace
}  // namespace hc
