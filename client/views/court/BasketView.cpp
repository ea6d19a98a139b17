/*
 * Turns the engine's reports about the basket into clips of the stand, gamepad shakes, a spark and
 * queued effects. The stand is looked up by tag, and while there is none, clips and sparks are
 * skipped. A skill can replace the clips for dunks and rim hits through its current action.
 * Effects from SetEffect wait in a queue until the shot ends in OnGoal or OnNoGoal, and RunEffects
 * then empties the queue. A rim hit leaves the queue alone, because the shot is still undecided.
 */
#include "client/views/court/BasketView.h"

#include "client/common/TagDef.h"
#include "client/hud/input/InputManager.h"
#include "client/views/ViewPaths.h"
#include "client/views/ViewSpace.h"
#include "client/views/effects/UEffectSelfDestroy.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/objects/World.h"
#include "stage/play/ClipPlayer.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

namespace {

// The skill stored in the ball comes first. Without one, the skill is read from the state that the
// ball's actor is in now, so the answer can change once he leaves that state. The result is
// nullptr if there is no actor or if he is in a state other than a skill.
const SkillInstance* SkillOfShot(const UBasketball& ball) {
    if (ball.m_castedSkill || !ball.m_actor) return ball.m_castedSkill;
    const auto* const state = dynamic_cast<const PlayerState_Skill*>(ball.m_actor->m_StateMachine->m_curState());
    return state ? state->m_curExecSkill : nullptr;
}

// Returns the clip that the shot's skill action names in `column`, or else `usual`.
std::string ClipFor(const UBasketball& ball, std::string SkillAction::*column, const char* usual) {
    // `column` is a pointer to a member, so goals and rim hits share this lookup. The usual clip
    // is played if there is no skill, if the skill has no current action, or if the action's field
    // is empty.
    const SkillInstance* const skill = SkillOfShot(ball);
    const SkillAction* const action = skill ? skill->curAction() : nullptr;
    return action && !(action->*column).empty() ? action->*column : usual;
}

}  // namespace

// Each call overwrites m_stand, even with nullptr. OnEnable may run before the court is loaded, so
// OnLoadingCompleteImpl searches again.
SceneObject* BasketView::FindStand() {
    m_stand = World::Instance().FindByTag(TagDef::basketStand);
    return m_stand.get();
}

void BasketView::OnLoadingCompleteImpl() {
    if (!FindStand()) return;
    // Everybody looks at the basket, so its edges are smoothed like those of the players.
    for (Renderer* renderer : m_stand->GetComponentsBelow<Renderer>()) {
        // Renderers without a material and those with a blended one are left as they are.
        const bool isOpaque = renderer->material && !renderer->material->isBlended;
        if (isOpaque) renderer->OwnMaterial().SetValue(Name("_Smooth"), {1, 0, 0, 0});
    }
}

void BasketView::RegisterListeners() {
    _basket.AddListener(this, 0);
}

void BasketView::UnregisterListeners() {
    _basket.RemoveListener(this);
}

void BasketView::InitPreloadList(PreloadList& list) {
    // One spark is enough, because ShowSpark reuses the same object for each hit.
    list.InsertUnique(ViewPaths::kRimSpark, 1);
}

void BasketView::OnDestroy() {
    ReturnToPool(m_collisionSpark, ViewPaths::kRimSpark);
}

void BasketView::OnGoal(UBasket* basket, UBasketball* ball) {
    // A dunk restarts its clip and shakes the gamepad. Any other goal uses a fixed clip, which no
    // skill replaces, and does not shake the gamepad.
    if (ball->m_isDunk) {
        PlayClip(ClipFor(*ball, &SkillAction::basketAnimGoal, "grabDunk"), true);
        InputManager::Instance().SetGamepadShake();
    } else {
        PlayClip("shootGoal", false);
    }
    RunEffects();
}

void BasketView::OnNoGoal(UBasket* basket, UBasketball* ball) {
    RunEffects();
    InputManager::Instance().SetGamepadShake();
}

void BasketView::OnRimCollision(UBasket* basket, UBasketball* ball) {
    // The clip starts over at each hit, so a second bounce on the rim shows as a new one.
    PlayClip(ClipFor(*ball, &SkillAction::basketAnimNoGoal, "shootNoGoal"), true);
    InputManager::Instance().SetGamepadShake();
    ShowSpark(*ball);
}

void BasketView::PlayClip(const std::string& clip, bool isFromStart) {
    ClipPlayer* const clips = m_stand ? m_stand->GetComponent<ClipPlayer>() : nullptr;
    if (clips) isFromStart ? clips->PlayFromStart(clip) : clips->Play(clip);
}

void BasketView::ShowSpark(const UBasketball& ball) {
    if (!m_stand) return;
    // The spark is taken from the pool at the first hit and kept until OnDestroy. If the pool
    // gives none, the next hit tries again.
    if (!m_collisionSpark) m_collisionSpark = TakeFromPool(ViewPaths::kRimSpark, m_stand.get());
    if (!m_collisionSpark) return;

    IM::Vector3 outwards = (ball.position() - _basket.m_rim.center).normalized();
    // Without its vertical part, the offset keeps the spark at the height of the rim's centre,
    // wherever the ball is above or below it.
    outwards.y = IM::Number::zero;
    m_collisionSpark->transform.set_position(ToStage(_basket.m_rim.center + outwards * _basket.m_rim.radius));
    // Switching the effect off and on restarts it.
    m_collisionSpark->SetActive(false);
    m_collisionSpark->SetActive(true);
}

void BasketView::SetEffect(BasketState targetState, SceneObject* effect, const std::string& path) {
    // Effects add up here, and a later call does not replace an earlier one. `path` matters even
    // if `effect` is given, because RunEffects uses it to return the object to its pool.
    m_stateEffects.push_back({targetState, effect, path});
}

void BasketView::RunEffects() {
    const BasketState state = _basket.m_state;
    const bool isMiss = state == BasketState::eDunkNoGoal || state == BasketState::eShootNoGoal;
    // The exchange empties the queue before the loop runs. Each effect thus serves one shot only,
    // and one that is added during the loop waits for the next shot.
    for (BasketStateEffect& effect : std::exchange(m_stateEffects, {})) {
        // After a miss, each effect is dropped, even one whose target is that very state: with
        // eShootNoGoal as both target and state, isMiss is already true.
        if (isMiss || effect.targetState != state) {
            ReturnToPool(effect.m_goEffect, effect.m_strEffect);
            continue;
        }
        SceneObject* const object = effect.m_goEffect ? effect.m_goEffect.get() : TryGetObject(effect.m_strEffect);
        if (!object) continue;
        // The parent must be set first, because the local placement that follows is relative to it
        // and puts the effect at the origin of "ballRoot".
        object->SetParent(m_stand ? m_stand->FindDeep("ballRoot") : nullptr);
        object->transform.set_local({}, Quaternion::identity, Vector3::one);
        if (auto* const particles = object->GetComponent<ParticleSystem>()) particles->loops = false;
        // The queue no longer holds this effect, so its object is handed over here together with
        // the path of its pool.
        UEffectSelfDestroy::AddTo(*object, effect.m_strEffect);
        object->SetActive(true);
    }
}

}  // namespace hc
