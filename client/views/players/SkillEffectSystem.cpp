/*
 * Turns table rows into particle effects at a player's bones, at the basket or at a ball.
 * GenerateEffects() only creates waiting SkillEffect objects: one list for the current action, and
 * a map with a list for each active buff. In ViewUpdate(), TrySpawn() shows those whose frame or
 * state has come, and the visible ones then follow their tag point. Actions and buffs share one
 * clock and one frame rate, which a new action sets. Dropping an effect from the action's list
 * leaves its visible part alone, whereas a buff's effects are ended through End().
 */
#include "client/views/players/SkillEffectSystem.h"

#include "base/ParseNumber.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "client/views/court/BallView.h"
#include "client/views/court/BasketView.h"
#include "client/views/court/SceneView.h"
#include "client/views/effects/UEffectSelfDestroy.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/config/TalentConfig.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/SkillBuff.h"
#include "matchcore/players/SkillSystem.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

// Values of `tagPointOwner` in the table: the type of object at which an effect appears.
constexpr uint32_t kBone = 1, kBasket = 2, kBall = 3;

// Returns the state of basket or ball for which an effect waits.
template <class State>
State StateOf(const SkillEffectData& data) {
    // Only the first tag point counts here, read as a number with -1 as the fallback. Callers must
    // rule out an empty list first, as front() needs an element.
    return static_cast<State>(ParseOr<int32_t>(data.tagPoints.front(), -1));
}

// Keeps the order of `ids`, and an id listed twice gives two rows. `complaint` is a format string
// that takes the missing id and then `owner`. SkillEffect stores a reference to its row, so the
// rows must outlive the effects.
std::vector<const SkillEffectData*> FindRows(const std::vector<uint32_t>& ids, std::string_view complaint,
                                             uint32_t owner) {
    std::vector<const SkillEffectData*> rows;
    for (const uint32_t id : ids) {
        if (const SkillEffectData* const row = ConfigManager::GetConfig<SkillConfig>()->skillEffectItems.Find(id)) {
            rows.push_back(row);
        } else {
            Debug::LogErrorFormat(complaint, id, owner);
        }
    }
    return rows;
}

}  // namespace

// ---- one effect

std::string SkillEffect::PathOf(const SkillEffectData& data) {
    return "prefab/effect/" + data.effectRes;
}

// Looks up the player's ball now, because he may have let go of it by the time the awaited state
// comes. The scene view must already exist.
SkillEffect::SkillEffect(const SkillEffectData& row, PlayerView& playerView, bool isOfBuff)
    : data(row)
    , ballView(playerView.matchView()->sceneView()->GetBallViewByOwner(playerView.player()))
    , isApplyToBuff(isOfBuff) {}

bool SkillEffect::waitsForResult() const {
    if (data.tagPointOwner != kBasket || data.tagPoints.empty()) return false;
    const auto state = StateOf<BasketState>(data);
    return state == BasketState::eShootGoal || state == BasketState::eShootNoGoal;
}

void SkillEffect::TrySpawn(const PlayerView& playerView, float frames) {
    if (spawned || data.tagPoints.empty()) return;
    // At 30 frames per second and 0.05 s per update, `frames` grows by 1.5. With a `startFrame` of
    // 10, the effect is still waiting at 9 after six updates and appears at 10.5 after the
    // seventh.
    if (data.tagPointOwner == kBone && frames > static_cast<float>(data.startFrame)) SpawnAtBones(playerView);
    if (data.tagPointOwner == kBasket) SpawnAtBasket(playerView);
    if (data.tagPointOwner == kBall) SpawnAtBall(playerView);
}

void SkillEffect::SpawnAtBones(const PlayerView& playerView) {
    const Vector3 toBasket = ToStage(playerView.player()->dirToBasket);
    for (const std::string& bone : data.tagPoints) {
        const UEffectSelfDestroy* const shown = AddEffect(playerView.sceneObject()->FindDeep(bone));
        // The direction is set once, when the effect appears. A zero vector has no direction, so
        // the effect then keeps the rotation it was shown with.
        if (shown && data.moveWithTagPoint && toBasket != Vector3::zero) shown->transform().set_forward(toBasket);
    }
}

void SkillEffect::SpawnAtBasket(const PlayerView& playerView) {
    const BasketView& basket = *playerView.matchView()->sceneView()->basketView();
    // Returning before AddEffect() leaves `spawned` false, so the state is compared again in the
    // next update.
    if (basket.basket()->m_state != StateOf<BasketState>(data)) return;
    const UEffectSelfDestroy* const shown = AddEffect(basket.sceneObject());
    if (shown && data.moveWithTagPoint) shown->transform().set_rotation(basket.sceneObject()->transform.rotation());
}

void SkillEffect::SpawnAtBall(const PlayerView& playerView) {
    const auto state = StateOf<BallState>(data);
    const SceneView& scene = *playerView.matchView()->sceneView();
    // A rebound asks the scene for the ball at this moment. The other states use the ball
    // remembered by the constructor, so without one the effect doesn't appear.
    const BallView* const view = state == BallState::eRebound ? scene.GetBallViewOwner() : ballView.get();
    if (!view || !view->enabled() || view->ball()->m_ballState() != state) return;

    UEffectSelfDestroy* const shown = AddEffect(view->sceneObject());
    if (!shown) return;
    shown->WatchBall(*view);
    // shared_from_this() needs an owning shared_ptr, which is why GenerateEffects() uses
    // std::make_shared.
    shown->skillEffect = shared_from_this();
}

// Shows the effect at `tagPoint`. Marks the effect as spawned even if it can't be shown. Otherwise TrySpawn() would try
// again in every frame.
UEffectSelfDestroy* SkillEffect::AddEffect(SceneObject* tagPoint) {
    spawned = true;
    if (!tagPoint) {
        Debug::LogErrorFormat("No tag point for effect: {0}", PathOf(data));
        return nullptr;
    }
    UEffectSelfDestroy* const shown =
        UEffectSelfDestroy::Show(PathOf(data), tagPoint->transform.position(), isApplyToBuff);
    if (shown) m_shown.push_back({shown, tagPoint});
    return shown;
}

void SkillEffect::ViewUpdate() {
    if (data.moveWithTagPoint) return;
    for (const auto& [life, tagPoint] : m_shown) {
        if (life && tagPoint) life->transform().set_position(tagPoint->transform.position());
    }
}

void SkillEffect::End() {
    // The list is emptied before the effects end, so a second call finds nothing left to do.
    for (const Shown& shown : std::exchange(m_shown, {})) {
        if (shown.life) shown.life->DoDestory();
    }
}

// ---- all effects of a player

std::vector<const SkillEffectData*> SkillEffectSystem::RowsOf(const SkillAction& action) {
    return FindRows(action.skillEffects, "Can not find skill effect: {0} in skill: {1}", action.id);
}

void SkillEffectSystem::GenerateEffects(const SkillInstance* skill, Name clip) {
    // Without a skill, an action or a clip, the previous effects and the clock stay as they are.
    if (!skill || !skill->curAction() || clip.empty()) return;
    m_actionFramerate = ToFloat(m_playerView.player()->animMgr->GetFrameRate(clip));
    m_time = 0;

    const Command command = skill->skill->command();
    // A new shot also drops effects that still wait for the previous result, or they would react
    // to this one. Other actions keep them, since the ball may still be on its way.
    ClearEffects(command == Command::Shoot || command == Command::Layup || command == Command::Dunk);
    for (const SkillEffectData* row : RowsOf(*skill->curAction())) {
        m_skillEffects.push_back(std::make_shared<SkillEffect>(*row, m_playerView, false));
    }
}

void SkillEffectSystem::GenerateEffects(const SkillBuff& buff) {
    if (buff.m_state() != BuffState::Active) return ClearBuffEffects(buff.m_name);
    const auto id = static_cast<uint32_t>(buff.m_name);
    const TalentItem* const talent = ConfigManager::GetConfig<TalentConfig>()->TalentItems.Find(id);
    // A buff that reports itself active again keeps its present effects instead of getting a
    // second set.
    if (!talent || m_buffEffects.contains(buff.m_name)) return;

    Effects& effects = m_buffEffects[buff.m_name];
    for (const SkillEffectData* row : FindRows(talent->effects_id, "Can not find buff effect: {0} in buff: {1}", id)) {
        effects.push_back(std::make_shared<SkillEffect>(*row, m_playerView, true));
    }
}

void SkillEffectSystem::ClearEffects(bool clearAll) {
    std::erase_if(m_skillEffects, [clearAll](const auto& effect) { return clearAll || !effect->waitsForResult(); });
}

void SkillEffectSystem::ClearBuffEffects(BuffName buff) {
    // Takes the entry out of the map before its effects end. A buff without an entry gives an
    // empty handle.
    const auto ended = m_buffEffects.extract(buff);
    if (!ended) return;
    for (const auto& effect : ended.mapped()) effect->End();
}

void SkillEffectSystem::ClearAll() {
    ClearEffects(true);
    while (!m_buffEffects.empty()) ClearBuffEffects(m_buffEffects.begin()->first);
}

void SkillEffectSystem::ViewUpdate(float deltaTime) {
    m_time += deltaTime;
    const auto update = [this](const Effects& effects) {
        for (const auto& effect : effects) {
            // Spawning comes first, so a new effect is already placed at its tag point in the same
            // update.
            effect->TrySpawn(m_playerView, m_time * m_actionFramerate);
            effect->ViewUpdate();
        }
    };
    update(m_skillEffects);
    for (const auto& [buff, effects] : m_buffEffects) update(effects);
}

}  // namespace hc
