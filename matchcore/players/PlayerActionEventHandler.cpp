/*
 * Fills a table from event names to triggers, once, in the constructor, and hands out a trigger by
 * name for the caller to run with the event's data. A trigger changes the player or his current
 * state, tells the listeners, or does both. Triggers meant for one class of state test the current
 * state when the event fires, not when the clip starts, so a late event doesn't touch a state of
 * another class. The triggers hold references to the player and to this handler, so both must
 * outlive them and stay at their address.
 */
#include "matchcore/players/PlayerActionEventHandler.h"

#include "base/ParseNumber.h"
#include "matchcore/actions/BackToBack.h"
#include "matchcore/actions/Block.h"
#include "matchcore/actions/PrepareToShoot.h"
#include "matchcore/actions/Shoot.h"
#include "matchcore/actions/Steal.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/ReactionStates.h"

namespace hc {

namespace {

// Derives the turning speed from the angle in radians and the key frame's length in seconds. With
// 90 degrees to turn and 15 frames at 30 frames per second, that is 1.57 / 0.5 = 3.14. Nothing
// turns here: PlayerState::UpdateRotation() does that later, and reads the speed only for the
// smooth rotation type.
void RotateToBasket(Player& player, const AnimEventData& event) {
    const auto* frame = dynamic_cast<const KeyFrame_RotateToBasket*>(event.objParameter);
    PlayerState* state = player.m_StateMachine->m_curState();
    // The cast gives null if the event carries no key frame or one of another class.
    if (!frame || !state) return;
    const IM::Number duration = IM::Number::FromInt(frame->duration) / frame->frameRate;
    const IM::Number angle = IM::Vector3::Angle(player.forward(), player.dirToBasket);
    state->m_turningSpeed = IM::Math::Deg2Rad(angle) / duration;
    state->m_rotateTo = PlayerState::RotateTo::eBasket;
    state->m_rotateType = static_cast<PlayerState::RotateType>(frame->rot_type);
}

// Takes the ball from its owner, if it has one, before the player gets it. During a block, this
// happens only if the block has succeeded; other states have no such condition.
void GrabBall(Player& player) {
    const auto* block = dynamic_cast<const PlayerState_Block*>(player.m_StateMachine->m_curState());
    UBasketball* ball = player.match->mCurScene->mBall();
    if (!ball || (block && !block->m_success)) return;
    if (ball->m_owner()) ball->m_owner()->DropBall();
    player.GrabBall(ball, false);
}

}  // namespace

PlayerActionEventHandler::PlayerActionEventHandler(Player& player) : m_player(player) {
    const auto on = [this](std::string_view name, Trigger trigger) {
        m_triggers.InsertUnique(Name(name), std::move(trigger));
    };
    // Returns a trigger that calls `act` with the player's current state, if that state has the class State.
    const auto inState = [&player]<class State>(void (*act)(State&, const AnimEventData&)) {
        return [&player, act](const AnimEventData& event) {
            if (auto* state = dynamic_cast<State*>(player.m_StateMachine->m_curState())) act(*state, event);
        };
    };
    // The trigger runs long after this lambda has returned, so it keeps its own copy of `event`.
    const auto raise = [this](AnimEvent event) {
        return [this, event](const AnimEventData&) { NotifyAllListeners(event); };
    };

    on("OnStep", raise(AnimEvent::eStep));
    on("OnCatchBall", raise(AnimEvent::eCatch));
    // The plus sign turns the lambda into a plain function pointer. Without it, the compiler
    // couldn't deduce the class State from the argument.
    on("OnKnockedRecover",
       inState(+[](PlayerState_Knocked& state, const AnimEventData&) { state.m_bKnockedRecover = true; }));
    // The event's text holds the number of frames. Text that isn't a number leaves the state as it
    // is.
    on("OnBeginShoot", inState(+[](PlayerState_Shoot& state, const AnimEventData& event) {
           if (const auto frames = ParseNumber<uint32_t>(event.stringParameter)) state.BeginShoot(*frames);
       }));
    on("OnPrepareToShoot",
       inState(+[](PlayerState_PrepareToShoot& state, const AnimEventData&) { state.OnPrepareToShoot(); }));
    on("OnSteal", inState(+[](PlayerState_Steal& state, const AnimEventData&) { state.OnSteal(); }));
    // The listeners are told in every state; a PlayerState_BackTurnRun also reacts itself, before
    // them.
    on("OnBallGrounded", [this, &player](const AnimEventData&) {
        if (auto* state = dynamic_cast<PlayerState_BackTurnRun*>(player.m_StateMachine->m_curState())) {
            state->OnBallGrounded();
        }
        NotifyAllListeners(AnimEvent::eBallGround);
    });
    on("OnLeaveGround", [this, &player](const AnimEventData&) {
        player.m_bOnGround = false;
        NotifyAllListeners(AnimEvent::eLeaveGround);
    });
    // The flag changes first, so that both the state and the listeners already find the player on
    // the ground.
    on("OnGround", [this, &player](const AnimEventData&) {
        player.m_bOnGround = true;
        if (PlayerState* state = player.m_StateMachine->m_curState()) state->OnGround();
        NotifyAllListeners(AnimEvent::ePlayerGround);
    });
    // Outside PlayerState_FallLostBall the whole event is dropped, so the listeners don't hear of
    // it either.
    on("OnHipGrounded", [this, &player](const AnimEventData&) {
        auto* state = dynamic_cast<PlayerState_FallLostBall*>(player.m_StateMachine->m_curState());
        if (!state) return;
        state->m_step = PlayerState_FallLostBall::Step::eHipGrounded;
        NotifyAllListeners(AnimEvent::eHitGround);
    });
    on("SwitchHand", [&player](const AnimEventData&) {
        using enum PlayerHandWithBall;
        PlayerHandWithBall& hand = player.m_eHandWithBall;
        // Swaps left and right. A player with the ball in neither hand stays at eNone.
        hand = hand == eLeft ? eRight : hand == eRight ? eLeft : eNone;
    });
    // During a steal, the state of the robbed player handles the loss; otherwise the player does
    // so himself.
    on("OnLostBall", [&player](const AnimEventData&) {
        if (auto* state = dynamic_cast<PlayerState_Stolen*>(player.m_StateMachine->m_curState())) {
            state->OnLostBall();
        } else {
            player.OnLostBall();
        }
    });
    on("RotateToBasket", [&player](const AnimEventData& event) { RotateToBasket(player, event); });
    on("GrabBall", [&player](const AnimEventData&) { GrabBall(player); });

    // Events that clips contain, but that have no effect.
    for (const char* name :
         {"OnShoot", "OnLayupShot", "OnRebound", "OnFoot", "OnPickUp", "OnDunk", "OnLoseBall", "OnBlock", "OnPassBall",
          "OnRequireBall", "OnFaceToBasket", "BeginMove", "EndMove", "EndRotateToBasket", "BeginRotate", "EndRotate"}) {
        // The empty trigger matters: GetEventTrigger() returns nullptr for names that aren't in
        // the table, so a caller can tell these known events from unknown ones.
        on(name, [](const AnimEventData&) {});
    }
}

// The pointer leads into the table, which doesn't change after the constructor, so it stays valid
// as long as the handler does.
const PlayerActionEventHandler::Trigger* PlayerActionEventHandler::GetEventTrigger(Name eventName) const {
    return m_triggers.Find(eventName);
}

void PlayerActionEventHandler::NotifyAllListeners(AnimEvent animEvent, const AnimEventContext& context) {
    m_listeners.Notify(&IListener::OnEvent, animEvent, &m_player, context);
}

}  // namespace hc
